/*
 * Plays through moments when an answer comes late, fails or never comes, or when a reload or an
 * ended session cuts in. The tests share one pattern: requests are held, aborted or left pending,
 * the user goes on tapping, and the assertions look at what he then sees. A route catches only
 * requests made after it is set, so its place among the steps matters.
 */
import type { Page } from '@playwright/test'
import {
  asOperator,
  control,
  demoPhones,
  expect,
  hold,
  openUserCentre,
  signedOut,
  signInByHand,
  test,
} from './journey'
import { button, onTop, pause, pauseAndReload, title } from './screen'

const spinner = (page: Page) => page.getByRole('status').filter({ has: page.locator('.spinner') })

/**
 * The handler neither fulfils, continues nor aborts the route, so a matching request stays
 * pending. That differs from an error, which would let the app stop waiting.
 */
const silence = (page: Page) => page.route('**/sandbox/**', () => {})

test('the machine that was started last is the one that is checked', async ({ page }) => {
  await page.goto('/#/pages/index/pending/index?typeId=3')
  const start = (machine: string) =>
    page.locator('.card-frame', { hasText: machine }).getByRole('button', { name: '开始执行' }).tap()
  const question = '**/execute/check?**'
  const answer = await hold(page, question)
  await start('数控车床 1号')
  await start('数控车床 2号')
  await page.getByRole('radio', { name: '收工点检' }).tap()
  // Set up before answer() and not awaited yet: awaiting it here would block, as the reply is
  // still held. finished() then waits for the whole body, so the confirmation really comes after
  // the late answer.
  const late = page.waitForResponse(question)
  answer()
  await (await late).finished()
  await button(page, '确认').tap()
  await expect(page.getByText('截止时间')).toBeVisible()
  await expect(page.locator('.page:visible')).toContainText('数控车床 2号')
})

asOperator('a type chosen after a reload reaches the form that asked for it', async ({ page }) => {
  await page.goto('/#/pages/admin/user/mine/mine')
  await button(page, '维保费用测算').tap()
  await page.getByLabel('设备数量').fill('3')
  await page.getByText('请选择设备类型').tap()
  await expect(title(page)).toHaveText('选择设备类型')
  // The reload falls between asking for a type and choosing it, so the form's script state is
  // gone. Both the way back to the form and the quantity 3 have to survive it.
  await pauseAndReload(page)
  await button(page, '数控车床').tap()
  await expect(page.getByText('数控车床')).toBeVisible()
  await expect(page.getByLabel('设备数量')).toHaveValue('3')
})

test('a silent server locks neither the way back nor the page below', async ({ page }) => {
  await page.goto('/#/pages/user/mine/mine')
  await button(page, '意见反馈').tap()
  await page.getByRole('textbox').fill('夜班没有提醒')
  // Only now, since the page and the form had to load with a server that answers.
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
  // Serialising localStorage covers keys as well as values, and the i flag also finds a key such
  // as accessToken.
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
    const text = await openForm(demoPhones.company)
    await text.fill('夜班没有提醒')
    await pause(page)
    await control(page, 'sessions/expire', { phone: demoPhones.company })
    await button(page, '提交').tap()
    await expect(page.getByText('欢迎登录')).toBeVisible()

    // Another number on the same phone gets an empty form. This person then signs out, because
    // openForm begins with a sign-in.
    await expect(await openForm('13800000101')).toHaveValue('')
    await button(page, '返回').tap()
    await button(page, '设置').tap()
    await button(page, '退出登录').tap()
    await button(page, '确定').tap()
    await expect(page.getByText('欢迎登录')).toBeVisible()

    await expect(await openForm(demoPhones.company)).toHaveValue('夜班没有提醒')
  },
)

test('a bad line neither forbids a repair nor takes the address away', async ({ page }) => {
  const rights = '**/menuResource/**'
  await page.route(rights, route => route.abort())
  await page.goto('/')
  await expect(button(page, '外部报修')).toBeVisible()
  // Later requests for the rights go through again; only the first load had to do without them.
  await page.unroute(rights)
  const answer = await hold(page, '**/destination/query/list?**')
  await button(page, '外部报修').tap()
  await button(page, '继续报修').tap()
  const address = page.locator('.address-card')
  await expect(address).toHaveText('加载中...')
  answer()
  await expect(address).toContainText('江苏省')
})

test('the device of an address does not come late in place of the one that was chosen', async ({ page }) => {
  await page.goto('/#/pages/repair/index?assetId=5001')
  await button(page, '继续报修').tap()
  await button(page, /从已有设备选择/).tap()
  await page.getByText('数控车床 2号').tap()
  const device = onTop(page).locator('.device-choose')
  await expect(device).toContainText('数控车床 2号')
  await page.route('**/repServType?*', route => route.abort())
  const question = '**/serviceId/5001?*'
  const answer = await hold(page, question)
  await pauseAndReload(page)
  await pause(page)
  // The reply for 5001, the device in the address, arrives after the reload. Waiting for its body
  // keeps the last check from passing merely because the answer is still outstanding.
  const late = page.waitForResponse(question)
  answer()
  await (await late).finished()
  await pause(page)
  await expect(device).toContainText('数控车床 2号')
})
