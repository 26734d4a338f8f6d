/*
 * Follows a worker through chats and notices and checks after each step that the tab and the app
 * icon show the same number of unread messages. The number is read once, after the two chats have
 * been opened, and each later expectation is worked out from it, so the steps depend on their
 * order. A second test opens an announcement and its documents. The swipe is built from raw touch
 * events, as Playwright's touchscreen offers only a tap.
 */
import type { Locator, Page } from '@playwright/test'
import { openChat, openMessages } from './conversation'
import { expect, test } from './journey'
import { back, tab } from './screen'

const message = (page: Page, text: string) => page.locator('.page:visible .van-swipe-cell', { hasText: text })

/** Moves a card aside with a finger. */
async function swipe(page: Page, card: Locator) {
  // The list may still close the gap that another card has left.
  await card.tap({ trial: true })
  // boundingBox gives null for a card that is not visible; the trial tap above has already waited
  // until it is.
  const { x, y, width } = (await card.boundingBox())!
  // A CDP session exists only in Chromium, so the swipe ties this test to that browser.
  const session = await page.context().newCDPSession(page)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: { x: number; y: number }[]) =>
    session.send('Input.dispatchTouchEvent', { type, touchPoints })
  await touch('touchStart', { x: x + width - 40, y: y + 30 })
  // Seven moves of 20 pixels lead from 60 to 180 pixels off the right edge. As the finger went
  // down at 40, it travels 140 pixels to the left.
  for (let way = 60; way <= 180; way += 20) await touch('touchMove', { x: x + width - way, y: y + 30 })
  await touch('touchEnd')
}

test('a worker reads, deletes and marks messages; home, tab and app icon agree on their number', async ({
  page,
}) => {
  await page.addInitScript(() => {
    // Runs before the page's own scripts on every load. The count lands in data-badge on the html
    // element, where an assertion can read it.
    navigator.setAppBadge = async count => void (document.documentElement.dataset.badge = String(count))
  })
  const messageTab = page.getByRole('navigation').getByRole('button', { name: '消息中心' })
  // At zero the tab drops its number, whereas the badge is expected to be "0".
  async function expectUnread(count: number) {
    await expect(messageTab).toHaveText(count ? `${count} 消息中心` : '消息中心')
    await expect(page.locator('html')).toHaveAttribute('data-badge', String(count))
  }
  const markAll = async () => {
    await page.getByRole('button', { name: '全部已读' }).tap()
    await page.getByRole('button', { name: '确认' }).tap()
  }

  // The number counts unread chats, too.
  await openMessages(page)
  for (const name of ['戈向阳', '主轴大修协调群']) {
    await openChat(page, name)
    await back(page)
  }
  await expect(tab(page, /对话消息/)).toHaveText('对话消息')
  await tab(page, /业务通知/).tap()
  // parseInt stops at the label behind the digits. With no unread notices it would give NaN, and
  // the next check would fail.
  const count = parseInt(await messageTab.innerText())
  await expect(tab(page, /业务通知/)).toHaveText(`业务通知${count}`)

  await message(page, '开机后系统黑屏').tap()
  await expect(page).toHaveURL(/repairdetail/)
  await page.getByRole('button', { name: '返回' }).tap()
  await expect(message(page, '开机后系统黑屏')).toBeHidden()
  await expectUnread(count - 1)

  await swipe(page, message(page, '切割头气压报警'))
  await message(page, '切割头气压报警').getByRole('button', { name: '删除' }).tap()
  await expect(message(page, '切割头气压报警')).toBeHidden()
  await expectUnread(count - 2)

  // One category alone: the others stay unread.
  await tab(page, '巡检').tap()
  await expect(message(page, '巡检')).not.toHaveCount(0)
  await expect(message(page, '保养')).toHaveCount(0)
  // Counted before marking, since these cards leave the list of unread ones. If 12 were unread and
  // 4 of them are patrols, 12 - 2 - 4 = 6 remain.
  const patrols = await message(page, '巡检').count()
  await markAll()
  await expect(page.getByText('没有未读消息')).toBeVisible()
  await expectUnread(count - 2 - patrols)
  await tab(page, '全部').tap()
  await expect(message(page, '保养')).not.toHaveCount(0)
  await markAll()
  await expectUnread(0)

  await page.getByRole('button', { name: '筛选' }).tap()
  // The name matches as a substring, so 全部已读 fits as well; last() takes the filter's own button.
  await page.getByRole('button', { name: '已读' }).last().tap()
  await expect(message(page, '开机后系统黑屏')).toBeVisible()
  await page.getByRole('navigation').getByRole('button', { name: '首页' }).tap()
  await expectUnread(0)
})

test('an announcement has a picture, a table and documents', async ({ page, context }) => {
  await page.goto('/')
  await page.getByRole('button', { name: '更多' }).first().tap()
  await page.getByRole('heading', { name: '高温季节设备防护提醒' }).tap()
  const picture = page.getByRole('img', { name: '电气柜' })
  await expect
    .poll(() => picture.evaluate((image: HTMLImageElement) => image.naturalWidth))
    .toBeGreaterThan(0)
  await expect(page.getByRole('cell', { name: '45℃以下' })).toBeVisible()

  await page.getByRole('button', { name: '应急预案' }).tap()
  await expect(page.getByText('打开文件失败')).toBeVisible()
  // Starts waiting before the tap, or the new page could open unnoticed.
  const viewer = context.waitForEvent('page')
  await page.getByRole('button', { name: '电气柜高温巡查表' }).tap()
  expect((await viewer).url()).toMatch(/^blob:/)
})
