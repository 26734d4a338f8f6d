import type { Page } from '@playwright/test'
import { decodeQR } from 'qr/decode.js'
import sharp from 'sharp'
import {
  asOperator,
  demoPhones,
  expect,
  openUserCentre,
  readControlPage,
  signedOut,
  signInByHand,
  test,
} from './journey'

const tabs = (page: Page) => page.getByRole('navigation').filter({ hasText: '个人中心' })
const confirm = (page: Page) => page.getByRole('button', { name: '确定' }).click()

test('a user keeps the address book and sends feedback', async ({ page }) => {
  await page.goto('/')
  await openUserCentre(page)
  await page.getByRole('button', { name: '地址管理' }).click()
  await page.getByRole('button', { name: '新建报修地址' }).click()
  await page.getByLabel('联系人').fill('周启衡')
  await page.getByLabel('联系电话').fill(demoPhones.company)
  // It starts where the phone is.
  await expect(page.getByRole('button', { name: '详细地址' })).toContainText('澄湖路')
  await page.getByRole('button', { name: '保存并使用' }).click()
  await expect(page.getByText('新增成功')).toBeVisible()
  const book = page.getByRole('dialog').filter({ hasText: '选择报修地址' })
  await book.getByRole('button', { name: '关闭' }).click()

  const opinion = '希望增加夜班提醒'
  await page.getByRole('button', { name: '意见反馈' }).click()
  await page.getByRole('textbox').fill(opinion)
  await page.getByRole('button', { name: '提交' }).click()
  await expect(page.getByText('感谢反馈')).toBeVisible()
  await expect(page.getByRole('button', { name: '意见反馈' })).toBeVisible()
  expect(await readControlPage(page)).toContain(opinion)
})

test('the saved poster leads to a registration in the name of its promoter', async ({ page }) => {
  await page.goto('/#/pages/common/promote/index')
  await page.getByRole('button', { name: '维修师傅海报' }).click()
  await expect(page.getByRole('button', { name: '维修师傅海报' })).toHaveAttribute('aria-current', 'true')
  await expect(page.getByAltText('Tamsel维修师傅注册海报')).toBeVisible()
  const [download] = await Promise.all([
    page.waitForEvent('download'),
    page.getByRole('button', { name: '保存到本地' }).click(),
  ])
  const picture = sharp(await download.path()).removeAlpha()
  const { data, info } = await picture.raw().toBuffer({ resolveWithObject: true })
  const link = new URL(decodeQR({ data, width: info.width, height: info.height }))
  expect(link.hash).toBe(
    `#/repair-register?promoterId=1001&promoterName=${encodeURIComponent('周启衡')}&promoteTerminal=2`,
  )
})

test('customer service knows the user but not the app', async ({ page }) => {
  await page.goto('/#/pages/user/service-system/index')
  const chat = page.frameLocator('iframe')
  await expect(chat.getByText('周启衡，您好')).toBeVisible()
  const frame = page.frames().find(one => one.parentFrame())!
  expect(await frame.evaluate(() => window.origin)).toBe('null')
})

asOperator('an operator estimates what the maintenance of a device costs', async ({ page }) => {
  await page.goto('/')
  await openUserCentre(page)
  await page.getByRole('button', { name: '维保费用测算' }).click()
  await page.getByRole('button', { name: '请选择企业地区' }).click()
  await page.getByRole('button', { name: '确认' }).click()
  await page.getByText('请选择企业性质').click()
  await page.getByText('上市公司').click()

  await page.getByText('请选择设备类型').click()
  await page.getByRole('searchbox').fill('加工中心')
  await page.keyboard.press('Enter')
  await page.getByRole('button', { name: '五轴加工中心' }).click()
  await page.getByText('请选择设备产地').click()
  await page.getByText('日本').click()
  await page.getByLabel('单台设备原值').fill('1000000')
  await page.getByLabel('设备数量').fill('2')
  await page.getByRole('button', { name: '快速计算' }).click()

  await expect(page.getByText('五轴加工中心 * 2台')).toBeVisible()
  await expect(page.getByText('50,880元')).toBeVisible()
  await expect(page.getByText('101,760元').first()).toBeVisible()
})

signedOut('an account of both systems changes sides without signing in again', async ({ page }) => {
  await signInByHand(page, demoPhones.both)
  await page.getByRole('dialog').getByRole('button', { name: 'Tamsel系统' }).click()
  await openUserCentre(page)
  await expect(page.getByRole('button', { name: '备件申请' })).toBeVisible()

  await page.getByRole('button', { name: '切换端口' }).click()
  await expect(page.getByText('是否切换至Tamsel平台运营后台')).toBeVisible()
  await confirm(page)
  await expect(page.getByRole('button', { name: /审批中心/ })).toContainText(/\d/)
  await expect(tabs(page).getByText('异常跟单')).toBeVisible()

  await page.getByRole('button', { name: '切换端口' }).click()
  await confirm(page)
  await expect(page.getByRole('button', { name: '我的服务商' })).toBeVisible()

  await page.getByRole('button', { name: '设置' }).click()
  await page.getByRole('button', { name: '退出登录' }).click()
  await confirm(page)
  await expect(page).toHaveURL(/phone-login/)
  const stored = await page.evaluate(() => ({ ...localStorage }))
  expect(stored['tamsel.loginInfoList']).toContain(demoPhones.both)
  delete stored['tamsel.loginInfoList']
  expect(JSON.stringify(stored)).not.toMatch(/顾明川|13800000004|token/i)
})

signedOut('a cancelled account can not sign in again', async ({ page }) => {
  const phone = '13800000142'
  await signInByHand(page, phone)
  await openUserCentre(page)
  await page.getByRole('button', { name: '设置' }).click()
  await page.getByRole('button', { name: '账号注销' }).click()
  await page.getByRole('button', { name: '立刻注销' }).click()
  await expect(page).toHaveURL(/phone-login/)

  await signInByHand(page, phone)
  await expect(page.getByRole('alert').getByText('账号或密码错误')).toBeVisible()
})
