import { expect, type Page } from '@playwright/test'
import { demoPassword } from './journey'
import { button, card, openAddress, tap } from './screen'

/* What operators do who buy something: on the page of a purchase, and in the mall. */

export const openPurchase = (page: Page, id: number) =>
  openAddress(page, `/pages/admin/order/detail?id=${id}`)

/** Says how far the purchase is. */
export const header = (page: Page) => card(page, '基本信息')

/** Agrees to the approval that waits for the person: the question comes up by itself. */
export async function agree(page: Page) {
  await tap(button(page, '同意'), page.getByText('同意审批成功'))
  await expect(button(page, '同意')).toBeHidden()
}

const payPassword = '258036'

/** Without that password nobody orders in the mall. */
export async function setPayPassword(page: Page) {
  await openAddress(page, '/pages/admin/user/pay-password/index')
  await page.getByPlaceholder('请输入登录密码').fill(demoPassword)
  await page.getByPlaceholder('请输入支付密码').fill(payPassword)
  await page.getByPlaceholder('请输入确认支付密码').fill(payPassword)
  await button(page, '提交').tap()
  await expect(page).not.toHaveURL(/pay-password/)
}

export async function pay(page: Page, password = payPassword) {
  await page.getByPlaceholder('请输入支付密码').fill(password)
  await button(page, '确定').tap()
}

/** Puts so many of the goods in view into an order. */
export async function orderGoods(page: Page, count: number) {
  await button(page, '立即订购').tap()
  await page.getByRole('spinbutton').last().fill(String(count))
  await button(page, '确认订购').tap()
}

/** Says which spare of the purchase the ordered goods are. */
export async function linkGoods(page: Page, productModel: string) {
  await card(page, '关联备件').tap()
  await button(page, '关联').tap()
  await page.locator('.bottom-sheet .card-frame', { hasText: productModel }).getByRole('button').tap()
  await expect(button(page, '清空')).toBeVisible()
  await page.goBack()
  await expect(card(page, '已关联')).toBeVisible()
}
