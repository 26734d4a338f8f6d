import type { Page } from '@playwright/test'
import { asOperator, expect, signedOut, test } from './journey'
import { button, onTop, openAddress } from './screen'

/**
 * Taps twice on one place, as many people do by habit. The app's clock stands still meanwhile, so that the taps are as far
 * apart for it on any machine.
 */
async function tapTwice(page: Page, name: string | RegExp) {
  const target = button(page, name)
  // What comes up lies under the thumb at once, and what goes is gone.
  await page.addStyleTag({ content: '* { transition: none !important; animation: none !important }' })
  await target.tap({ trial: true })
  const { x, y, width, height } = (await target.boundingBox())!
  const tap = () => page.touchscreen.tap(x + width / 2, y + height / 2)
  await page.clock.pauseAt(await page.evaluate(() => Date.now() + 10_000))
  await tap()
  await page.clock.runFor(250)
  await tap()
  await page.clock.resume()
}

interface Case {
  address: string
  /** Leads to what is tapped. */
  before?: (page: Page) => Promise<unknown>
  tapped: string | RegExp
  /** What the first tap alone brings up, or back: it takes the next tap. */
  next: string
  phone?: typeof test
}

const cases: Record<string, Case> = {
  'lets nobody decide on a pause whose reason he has not read': {
    address: '/pages/index/outrepair/detail/index?id=8006',
    tapped: '挂起确认',
    next: '通过',
  },
  'sends no second order for a machine': {
    address: '/pages/repair/index?assetId=5020',
    async before(page) {
      await button(page, '继续报修').tap()
      await onTop(page).locator('.form-row', { hasText: '故障类别' }).getByRole('button').tap()
      for (const name of ['机械故障', '主轴异响']) await button(page, name).tap()
      await button(page, '确认').tap()
      await expect(onTop(page).locator('.address-card')).toContainText('江苏省')
    },
    tapped: '立刻发布',
    next: '查看维修单',
  },
  'leaves what was opened by mistake, and opens nothing below it': {
    phone: asOperator,
    address: '/pages/admin/home/index',
    before: page => button(page, '休息中').tap(),
    tapped: '取消',
    next: '休息中',
  },
  'leads to another way to sign in': {
    phone: signedOut,
    address: '/pages/phone-login/index',
    tapped: '验证码登录',
    next: '账号密码登录',
  },
  'opens a filter': { address: '/pages/index/device-watch/index', tapped: '筛选', next: '确定' },
  'unfolds a province': {
    phone: asOperator,
    address: '/pages/admin/service-asset-view/index',
    tapped: /^广东省/,
    next: '8',
  },
  'opens a dialog': {
    address: '/pages/common/spareparts/detail/index?id=6026',
    tapped: '拒绝',
    next: '确定',
  },
  'closes a hint, and opens no filter below it': {
    address: '/pages/notice/message/index',
    tapped: '关闭提示',
    next: '清空',
  },
  'takes one operation off the home page': {
    address: '/pages/index/home/set-common-oper',
    before: page => button(page, '管理').tap(),
    tapped: '移除 待审批',
    next: '移除 待点检',
  },
  'closes one page': {
    address: '/pages/user/setting/setting',
    before: page => openAddress(page, '/pages/user/feedback/index'),
    tapped: '返回',
    next: '账号注销',
  },
}

for (const [effect, { phone = test, address, before, tapped, next }] of Object.entries(cases))
  phone(`a double tap ${effect}`, async ({ page }) => {
    await page.clock.install()
    await page.goto('/')
    await openAddress(page, address)
    await before?.(page)
    await tapTwice(page, tapped)
    await button(page, next).tap({ trial: true })
  })
