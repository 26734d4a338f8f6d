/*
 * Leaves a page open for a day on a simulated clock and checks that it shows the current state
 * when the phone is taken up again. start installs the clock before the first load, which sleep
 * needs to move the time. expectNews then opens a page, changes its data from outside, sleeps and
 * compares; while the answers are held back the old content must stay, and once they are let go
 * the new must replace it. The last part of the customer's test checks the opposite for a form:
 * what was typed is kept though the page renews its data.
 */
import type { Page } from '@playwright/test'
import { asCustomer, asOperator, control, expect, test } from './journey'
import { button, onTop, openAddress } from './screen'

/* A phone lies aside until the next day, with a page open. Whoever takes it up again finds what is so now. */

async function start(page: Page) {
  await page.clock.install()
  await page.goto('/')
}

async function sleep(page: Page) {
  const turn = (isHidden: boolean) =>
    page.evaluate(hidden => {
      // An own property hides the getter of the prototype. It has to be configurable, or the
      // second call, for waking up, would throw.
      Object.defineProperty(document, 'hidden', { configurable: true, value: hidden })
      document.dispatchEvent(new Event('visibilitychange'))
    }, isHidden)
  // The day passes while the page counts as hidden, so timers that come due run as in the
  // background. The second event is what tells the page that it is seen again.
  await turn(true)
  await page.clock.fastForward('24:00:00')
  await turn(false)
}

/**
 * shows must be absent from the page afterwards, so it has to be a text that the move really
 * removes, as 3人报价 gives way to 4人报价.
 */
interface Left {
  address: string
  shows: string
  /** What somebody does meanwhile on the control page. */
  move: [action: string, fields: Record<string, string | number>]
  shownThen: string
}

async function expectNews(page: Page, { address, shows, move, shownThen }: Left) {
  await openAddress(page, address)
  await expect(onTop(page)).toContainText(shows)
  const signs = page.locator('.skeleton, .loading, .toast').filter({ visible: true })
  // Waits until the first load is over, so that what is seen later cannot come from it.
  await expect(signs).toHaveCount(0)
  await control(page, ...move)

  // The executor of a promise runs at once, so answer is the real resolve before the route can use
  // it. After it is called, held requests go on and later ones pass without delay.
  let answer = () => {}
  const isAnswered = new Promise<void>(resolve => (answer = resolve))
  await page.route('/sandbox/**', route => isAnswered.then(() => route.fallback()))
  await sleep(page)
  // On a slow line what was there stays, without a sign over it.
  await expect(onTop(page)).toContainText(shows)
  await expect(signs).toHaveCount(0)

  answer()
  await expect(onTop(page)).toContainText(shownThen)
  await expect(onTop(page)).not.toContainText(shows)
  // The next call sets its own route with a new promise, so this one must not stay.
  await page.unroute('/sandbox/**')
}

test('a worker finds his orders and documents as they are by now', async ({ page }) => {
  await start(page)
  await expectNews(page, {
    address: '/pages/index/outrepair/list/index?current=待接单',
    shows: '砂轮主轴轴承磨损',
    move: ['out-repairs/move', { id: 8004, move: 'take' }],
    shownThen: '测头触发不稳定',
  })
  await expectNews(page, {
    address: '/pages/index/outrepair/detail/index?id=8006',
    shows: '待维修',
    move: ['out-repairs/move', { id: 8006, move: 'start' }],
    shownThen: '维修中',
  })
  await expectNews(page, {
    address: '/pages/user/inventory-log/detail-stock-out?id=530028',
    shows: '待审批',
    move: ['warehouse/agree', { kind: 'out', id: 530028 }],
    shownThen: '待出库',
  })
})

asOperator('an operator is asked whether he is at work, and finds what is left to do', async ({ page }) => {
  await start(page)
  await expect(button(page, /休息中/)).toBeVisible()
  // The question appears on waking, not on the first load; the answer 工作中 then changes the state
  // shown on the home page.
  await sleep(page)
  await button(page, '工作中').tap()
  await expect(button(page, '休息中')).toBeHidden()
  await expect(button(page, /工作中/)).toBeVisible()

  await expectNews(page, {
    address: '/pages/admin/approve/index',
    shows: '配电柜接触器烧毁',
    move: ['warehouse/refuse', { kind: 'out', id: 530027 }],
    shownThen: '出入库(6)',
  })
  await expectNews(page, {
    address: '/pages/admin/order/detail?id=20031',
    shows: '待我审批',
    move: ['purchases/move', { id: 20031, move: 'refuse' }],
    shownThen: '价格高于历史采购价',
  })
  await expectNews(page, {
    address: '/pages/admin/out-repair/inner-detail/index?id=7001',
    shows: '维修中',
    move: ['repairs/move', { id: 7001, move: 'complete' }],
    shownThen: '待验收',
  })
})

asCustomer('a customer finds new offers, and his request as he has left it', async ({ page }) => {
  await start(page)
  await expectNews(page, {
    address: '/pages/orders/index',
    shows: '3人报价',
    move: ['out-repairs/move', { id: 8026, move: 'quote' }],
    shownThen: '4人报价',
  })

  await openAddress(page, '/pages/quickly-index/repair/new-repair/index')
  const model = page.getByPlaceholder('请输入型号(选填)')
  const words = page.getByPlaceholder(/故障现象/)
  const choice = onTop(page).getByRole('radio', { name: '否' })
  await model.fill('CK6140')
  await words.fill('主轴异响')
  await choice.tap()
  // Proves that the page did fetch anew on waking. Without it the fields could keep their values
  // simply because nothing had happened yet.
  const renewed = page.waitForResponse('**/destination/query/list?*')
  await sleep(page)
  await renewed
  await expect(model).toHaveValue('CK6140')
  await expect(words).toHaveValue('主轴异响')
  await expect(choice).toBeChecked()
})
