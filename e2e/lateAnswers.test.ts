import type { Page, Route } from '@playwright/test'
import { expect, openUserCentre, signedOut, signIn, signInByHand, test } from './journey'
import { button, pauseAndReload, title } from './screen'

const spinner = (page: Page) => page.getByRole('status').filter({ has: page.locator('.spinner') })

/** Keeps what is asked for at this address waiting until the returned function is called. */
async function hold(page: Page, address: string) {
  const waiting: Route[] = []
  await page.route(address, route => void waiting.push(route), { times: 1 })
  return () => Promise.all(waiting.map(route => route.continue()))
}

const silence = (page: Page) => page.route('**/sandbox/**', () => {})

test('the machine that was started last is the one that is checked', async ({ page }) => {
  await page.goto('/#/pages/index/pending/index?typeId=3')
  const start = (machine: string) =>
    page.locator('.card-frame', { hasText: machine }).getByRole('button', { name: '开始执行' }).tap()
  const answer = await hold(page, '**/execute/check?**')
  await start('数控车床 1号')
  await start('数控车床 2号')
  await page.getByRole('radio', { name: '收工点检' }).tap()
  await answer()
  await page.waitForTimeout(500)
  await button(page, '确认').tap()
  await expect(page.getByText('截止时间')).toBeVisible()
  await expect(page.locator('.page:visible')).toContainText('数控车床 2号')
})

signedOut('a type chosen after a reload reaches the form that asked for it', async ({ page }) => {
  await signIn(page, '13800000003')
  await page.goto('/#/pages/admin/user/mine/mine')
  await button(page, '维保费用测算').tap()
  await page.getByLabel('设备数量').fill('3')
  await page.getByText('请选择设备类型').tap()
  await expect(title(page)).toHaveText('选择设备类型')
  await pauseAndReload(page)
  await button(page, '数控车床').tap()
  await expect(page.getByText('数控车床')).toBeVisible()
  await expect(page.getByLabel('设备数量')).toHaveValue('3')
})

test('a silent server locks neither the way back nor the page below', async ({ page }) => {
  await page.goto('/#/pages/user/mine/mine')
  await button(page, '意见反馈').tap()
  await page.getByRole('textbox').fill('夜班没有提醒')
  await silence(page)
  await button(page, '提交').tap()
  await expect(spinner(page)).toBeVisible()
  await page.getByRole('button', { name: '返回' }).tap()
  await expect(spinner(page)).toHaveCount(0)
  await button(page, '设置').tap()
  await expect(title(page)).toHaveText('设置')
})

test('signing out needs no server', async ({ page }) => {
  await page.goto('/#/pages/user/setting/setting')
  await button(page, '退出登录').tap()
  await silence(page)
  await button(page, '确定').tap()
  await expect(page.getByText('欢迎登录')).toBeVisible()
  expect(await page.evaluate(() => JSON.stringify(localStorage))).not.toMatch(/token|13800000001/i)
})

signedOut(
  'what a person has entered waits for him, and nobody else on the phone sees it',
  async ({ page }) => {
    const openForm = async (phone: string) => {
      await signInByHand(page, phone)
      await openUserCentre(page)
      await button(page, '意见反馈').tap()
      return page.getByRole('textbox')
    }
    const text = await openForm('13800000001')
    await text.fill('夜班没有提醒')
    await page.waitForTimeout(1000)
    await page.request.get('/sandbox/control/sessions/expire?phone=13800000001')
    await button(page, '提交').tap()
    await expect(page.getByText('欢迎登录')).toBeVisible()

    await expect(await openForm('13800000101')).toHaveValue('')
    await button(page, '返回').tap()
    await button(page, '设置').tap()
    await button(page, '退出登录').tap()
    await button(page, '确定').tap()
    await expect(page.getByText('欢迎登录')).toBeVisible()

    await expect(await openForm('13800000001')).toHaveValue('夜班没有提醒')
  },
)
