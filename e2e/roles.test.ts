import type { Page } from '@playwright/test'
import { asCustomer, demoPhones, expect, openUserCentre, signedOut, signInByHand, test } from './journey'
import { back, button, card, onTop, openAddress, title } from './screen'

const ofOperators = [
  '/pages/admin/company/list/index',
  '/pages/admin/out-repair/list/index',
  '/pages/admin/park/history?userId=7001',
]

/** Whatever somebody types, he stays where he is. */
async function staysOut(page: Page, addresses: readonly string[]) {
  const here = page.url()
  for (const address of addresses) {
    await openAddress(page, address)
    await expect(page).toHaveURL(here)
  }
}

const ordersOf = (page: Page) => onTop(page).locator('.figure', { hasText: '接单量' })

test('a company sees where its repairman is, but neither where he was nor his other customers', async ({
  page,
}) => {
  await page.goto('/')
  await openUserCentre(page)
  await button(page, '我的服务商').tap()
  await onTop(page).getByText('规模').tap()
  await expect(onTop(page).locator('.map-marker').first()).toBeVisible()
  await button(page, '实时位置').tap()
  await expect(onTop(page).locator('.map-marker.chosen')).toBeVisible()
  await expect(button(page, '历史位置')).toHaveCount(0)

  await onTop(page).locator('.repairman-card img').first().tap()
  await expect(title(page)).toHaveText('维修员详情')
  await expect(ordersOf(page)).toContainText(/\d+单/)
  await expect(ordersOf(page).and(page.getByRole('button'))).toHaveCount(0)
  await staysOut(page, [...ofOperators, '/pages/quickly-index/devices/device-list/index'])
  await back(page)
  await expect(title(page)).toHaveText('我的服务商')
})

asCustomer('a customer looks at who offers to come, and at nothing of companies', async ({ page }) => {
  await page.goto(`/#${ofOperators[1]}`)
  await expect(page).toHaveURL(/quickly-index\/home/)
  await page.getByRole('navigation').getByText('我的订单').tap()
  await card(page, '人报价').tap()
  await onTop(page).locator('.repairman-card img').first().tap()
  await expect(ordersOf(page)).toContainText(/\d+单/)
  await ordersOf(page).tap()
  await expect(title(page)).toHaveText('维修员详情')
  await staysOut(page, [...ofOperators, '/pages/index/repair/repairlist/repair-list'])
})

signedOut(
  'whoever has two roles leaves the pages of one behind when he takes the other',
  async ({ page }) => {
    await signInByHand(page, demoPhones.both)
    await button(page, 'Tamsel系统').tap()
    await openUserCentre(page)
    await button(page, '我的任务').tap()
    await back(page)
    await button(page, '切换端口').tap()
    await button(page, '确定').tap()
    await expect(button(page, /审批中心/)).toBeVisible()
    await page.goForward()
    await staysOut(page, ['/pages/user/my-task/index'])
    await expect(button(page, /审批中心/)).toBeVisible()
  },
)
