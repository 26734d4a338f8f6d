import type { Page } from '@playwright/test'
import { demoPassword, expect, openUserCentre, readMessage, signedOut as test, signInByHand } from './journey'
import { button, cards, onTop, openAddress } from './screen'

const password = 'Lathe#2026'

const field = (page: Page, name: string) => page.getByRole('textbox', { name, exact: true })
/** Of somebody whom the sandbox doesn't know yet. */
const newPhone = '13900000001'

async function askForCode(page: Page, phone: string) {
  await field(page, '请输入手机号').fill(phone)
  await button(page, '获取验证码').click()
  await expect(page.getByRole('button', { name: /^\d+s重新获取$/ })).toBeDisabled()
  return readMessage(page, phone, '验证码')
}

async function fillAccount(page: Page, code: string) {
  await field(page, '请输入验证码').fill(code)
  await field(page, '请输入密码').fill(password)
  await field(page, '请再次输入密码').fill(password)
}

const choose = (page: Page, label: string) =>
  onTop(page).locator('.form-row', { hasText: label }).getByRole('button').first().click()

test('a person in charge registers, describes the company and orders its first repair', async ({ page }) => {
  await page.goto('/')
  await page.getByRole('button', { name: '立即注册快速报修' }).click()
  await button(page, '快速报修').click()
  const code = await askForCode(page, newPhone)
  await fillAccount(page, code === '111111' ? '222222' : '111111')
  await button(page, '立刻注册').click()
  await expect(page.getByText('请阅读并勾选用户协议和隐私协议')).toBeVisible()
  await page.getByRole('checkbox').check()
  await button(page, '立刻注册').click()
  await expect(page.getByText('验证码错误或已失效')).toBeVisible()
  await expect(field(page, '请再次输入密码')).toHaveValue(password)
  await field(page, '请输入验证码').fill(code)
  await button(page, '立刻注册').click()

  await field(page, '请输入公司名称').fill('恒远模具厂')
  await field(page, '请选择公司行业').click()
  await page.getByRole('button', { name: '制造业', exact: true }).click()
  await button(page, '确认').click()
  await expect(field(page, '请选择公司行业')).toHaveValue('制造业-农副食品加工业')
  await field(page, '请选择公司所属地区').click()
  await button(page, '确认').last().click()
  await expect(field(page, '请选择公司所属地区')).toHaveValue('北京市-市辖区-东城区')
  await button(page, '提交').click()
  await expect(page).toHaveURL(/quickly-index\/home\/index/)
  await page.goto('/#/pages/user/mine/mine')
  await expect(page.getByRole('main').getByText('恒远模具厂')).toBeVisible()

  await openAddress(page, '/pages/quickly-index/repair/new-repair/index')
  await choose(page, '维修设备')
  await onTop(page).getByText('数控车床', { exact: true }).click()
  await choose(page, '数控系统')
  for (const name of ['启衡数控', 'QH-20T']) await onTop(page).getByText(name).click()
  await button(page, '确认').click()
  await choose(page, '故障类别')
  for (const name of ['机械故障', '主轴异响']) await onTop(page).getByText(name).click()
  await button(page, '确认').click()
  await button(page, '立刻发布').click()
  // What is missing stands far below the first fields.
  const address = onTop(page).getByRole('button', { name: '请添加报修地址' })
  await expect(address).toBeInViewport()
  await address.click()
  await button(page, '新建报修地址').click()
  await page.getByLabel('公司名称').fill('恒远模具厂')
  await page.getByLabel('联系人').fill('沈清和')
  await expect(page.getByRole('button', { name: '详细地址' })).toContainText('澄湖路')
  await button(page, '保存并使用').click()
  await button(page, '立刻发布').click()
  await expect(onTop(page)).toContainText('等待接单')
  await openAddress(page, '/pages/quickly-index/devices/device-list/index')
  await expect(cards(page)).toHaveText(/数控车床/)
})

test('a company registers on trial, starts at its home and asks for its first spare', async ({ page }) => {
  await page.goto('/#/pages/newLogin/register/tip')
  await button(page, '立刻体验').click()
  await button(page, '立刻注册').click()
  for (const message of ['请输入企业名称', '请选择公司所属地区', '请输入姓名'])
    await expect(page.getByRole('alert').getByText(message)).toBeVisible()
  await field(page, '请输入企业名称').fill('远航机械')
  await field(page, '请选择公司所属地区').click()
  await button(page, '确认').click()
  await field(page, '请输入姓名').fill('沈清和')
  await fillAccount(page, await askForCode(page, newPhone))
  await page.getByRole('checkbox').check()
  await button(page, '立刻注册').click()
  await expect(page).toHaveURL(/pages\/index\/home\/index/)
  await expect(page.getByText('远航机械')).toBeVisible()

  await openAddress(page, '/pages/user/spare-part-purchase/list/index')
  await expect(onTop(page)).toContainText('暂无备件申请')
  await button(page, '申请备件').click()
  await choose(page, '申请部门')
  await page.locator('.van-popup--bottom:visible').getByText('远航机械').click()
  await button(page, '确定').click()
  await page.getByLabel('备件名称').fill('深沟球轴承')
  await page.getByLabel('规格型号').fill('6205-2RS')
  await button(page, '提交').click()
  await expect(cards(page, '深沟球轴承')).toContainText('待确认')
})

test('a forgotten password gives way to a temporary one, and that to a new one', async ({ page }) => {
  const phone = '13800000138'
  await page.goto('/')
  await button(page, '账号密码登录').click()
  await button(page, '忘记密码?').click()
  await field(page, '请输入验证码').fill(await askForCode(page, phone))
  await button(page, '确认').click()
  await expect(page.getByText('新密码已发送至您的手机')).toBeVisible()
  await button(page, '确定').click()
  await expect(page).toHaveURL(/phone-login/)
  // The page that was left, not a second one.
  await expect(button(page, '忘记密码?')).toBeVisible()

  await signInByHand(page, phone, await readMessage(page, phone, '您的新密码为'))
  await expect(page.getByText('138****138')).toBeVisible()
  // No restart leads past the change.
  await page.goto('/')
  await expect(page.getByText('138****138')).toBeVisible()
  await field(page, '设置登录密码').fill(password)
  await field(page, '再次输入密码').fill(password)
  await button(page, '确定修改').click()
  await expect(page).toHaveURL(/phone-login/)

  await signInByHand(page, phone, password)
  await expect(page).toHaveURL(/pages\/index\/home\/index/)
})

test('an operator sets a payment password, with the right sign-in password only', async ({ page }) => {
  await signInByHand(page, '13800000901')
  // Whoever signs in says first whether he is on duty.
  await page.getByRole('dialog').getByRole('button', { name: '休息中' }).click()
  await openUserCentre(page)
  await button(page, '支付密码').click()
  await field(page, '请输入登录密码').fill('wrong')
  await field(page, '请输入支付密码').fill('012345')
  await field(page, '请输入确认支付密码').fill('012345')
  await button(page, '提交').click()
  await expect(page.getByText('登录密码错误')).toBeVisible()
  await field(page, '请输入登录密码').fill(demoPassword)
  await button(page, '提交').click()
  await expect(page.getByText('支付密码设置成功')).toBeVisible()
  await expect(page).toHaveURL(/admin\/user\/mine/)
})
