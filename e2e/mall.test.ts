/*
 * Buys from the mall as an operator: from the search through cart and payment, again after an
 * answer is lost, and for an item of a purchase request while the session ends. Each test starts
 * on the home page with a payment password set, which the later calls of pay rely on. The locators
 * at the top narrow cards and cart lines by supplier or model, and since they are evaluated anew
 * at each use, they hold across reloads and page changes. Amounts are compared as exact text, so
 * they depend on the sandbox's prices and on the quantities tapped here.
 */
import type { Page } from '@playwright/test'
import { createWorld } from '../sandbox/world'
import { linkGoods, orderGoods, pay, setPayPassword } from './buying'
import { asOperator as test, control, demoPhones, expect, loseAnswer, signInByHand } from './journey'
import { back, button, card, cards, onTop, openAddress, tab, tap, title } from './screen'

test.beforeEach(async ({ page }) => {
  await page.goto('/')
  await setPayPassword(page)
})

/** What the foot of the page adds up to. */
const total = (page: Page) => onTop(page).locator('.sum-bar .amount')
/** The goods of a supplier, whose name is on his mark. */
const from = (page: Page, supplier: string) => cards(page).filter({ has: page.getByAltText(supplier) })
/**
 * The text may stand anywhere in the line, so a model number such as 6304-2RS is enough to find
 * it.
 */
const line = (page: Page, name: string) => onTop(page).locator('.goods-line', { hasText: name })

test('an operator finds a bearing, compares it, and orders from two suppliers', async ({ page }) => {
  await openAddress(page, '/pages/admin/product/index')
  await expect(cards(page).first()).toContainText('标准气缸')
  await onTop(page).locator('.mall-search').tap()
  await page.getByRole('searchbox').last().fill('6205-2RS')
  await page.keyboard.press('Enter')
  await expect(cards(page, '昆岭轴承').first()).toBeVisible()

  await button(page, '筛选').tap()
  for (const name of ['岱远精工', '震坤行']) await button(page, name).tap()
  await button(page, '确定').tap()
  await expect(cards(page)).toHaveCount(1)
  await expect(cards(page)).toContainText('16.38')
  await cards(page).tap()

  await expect(onTop(page)).toContainText('送达')
  await button(page, '加入购物车').tap()
  await expect(page.getByText('加入购物车成功')).toBeVisible()
  // The digit makes this the cart button with its count: "1 购物车" matches, "加入购物车" does not.
  await button(page, /\d\s*购物车$/).tap()

  // The phone may reload the page before the backend has heard of it.
  const more = line(page, '6205-2RS').getByRole('button', { name: '增加' })
  // With the one already added, two taps make three bearings, 3 × 16.38 = 49.14 of the total.
  await more.tap()
  await more.tap()
  await expect(total(page)).toHaveText('￥339.30')
  await page.reload()
  await expect(total(page)).toHaveText('￥339.30')

  // One article is no longer for sale.
  await button(page, /去结算/).tap()
  await expect(from(page, '鑫方盛')).toContainText('不可购买')
  await button(page, '预下单').tap()
  await expect(page.getByText('部分商品不可售，请重新选购')).toBeVisible()
  await expect(page.getByPlaceholder('请输入支付密码')).toBeHidden()
  await back(page)
  // Takes the mark off this line, so it is left out of the order; it is still in the cart at the
  // end, while the ordered bearing is gone.
  await line(page, '6304-2RS').getByRole('checkbox').tap()
  await tap(button(page, /去结算5件/), card(page, '采购信息'))
  await expect(from(page, '震坤行')).toContainText('8.50')
  // The three bearings cost 49.14; with the 8.50 on this supplier's card that makes 57.64, and the
  // other supplier's 270.00 brings it to 327.64. The two orders further down show the same two
  // parts.
  await expect(total(page)).toHaveText('￥327.64')

  await button(page, '预下单').tap()
  await pay(page, '000000')
  await expect(page.getByText('请输入正确的支付密码')).toBeVisible()
  await pay(page)
  await expect(onTop(page)).toContainText('请耐心等待审核')

  await button(page, '查看采购单').tap()
  await expect(title(page)).toHaveText('采购单详情')
  await tab(page, '线上订单').tap()
  // An array asks for exactly as many cards as it has patterns, in the same order: one order for
  // each supplier.
  await expect(cards(page, '采购价')).toHaveText([/57\.64/, /270\.00/])
  // Never back to what was sent.
  await page.goBack()
  await expect(title(page)).toHaveText('采购单列表')
  await openAddress(page, '/pages/admin/cart/index')
  await expect(line(page, '6304-2RS')).toBeVisible()
  await expect(line(page, '6205-2RS')).toHaveCount(0)
})

test('an order whose answer gets lost is not placed twice', async ({ page }) => {
  await openAddress(page, '/pages/admin/product/detail?extSkuId=40022496&channelId=4')
  await button(page, '立即订购').tap()
  await button(page, '确认订购').tap()
  // Has to be in place before the payment sends the order.
  await loseAnswer(page, '**/order/orderSubmit?*')
  await button(page, '预下单').tap()
  await pay(page)
  await expect(page.getByPlaceholder('请输入支付密码')).toBeHidden()
  await page.reload()

  await tap(button(page, '预下单'), page.getByPlaceholder('请输入支付密码'))
  await pay(page)
  // After the reload the app still knows of the first try and warns before sending again.
  await expect(page.getByText('可能已经提交成功')).toBeVisible()
  await button(page, '取消').tap()
  await openAddress(page, '/pages/admin/order/index')
  await page.getByRole('searchbox').last().fill('XL-220-037')
  await page.keyboard.press('Enter')
  // The second try was cancelled, so this one card is the first order, which arrived although its
  // answer did not.
  await expect(cards(page, '澜拓传动 梯形齿同步带')).toHaveCount(1)
})

test('the mall delivers an item of a purchase request, though the session ends in the middle', async ({
  page,
}) => {
  // Reads the ids from a world built in the test itself, which works as long as the sandbox serves
  // the same data. If no request fits, find gives undefined and the next line throws.
  const request = createWorld().purchases.find(
    ({ state, lines }) => state === 8010 && lines.some(({ productModel }) => productModel === 'XL-220-037'),
  )!
  const item = request.lines.find(({ productModel }) => productModel === 'XL-220-037')!
  const query = new URLSearchParams({
    keywords: item.productName,
    purchaseNum: request.purchaseNum,
    purchaseId: String(request.purchaseId),
    purchaseLogicId: String(request.id),
    purchaseFrom: String(request.purchaseFrom),
    deviceInfoId: String(item.deviceInfoId),
    state: String(request.state),
  })
  // Runs twice, because signing in again ends on the home page and the goods have to be ordered
  // anew. The link to the part and the remark must still be there then.
  async function order() {
    await openAddress(page, `/pages/admin/product/search?${query}`)
    await card(page, item.productModel).tap()
    await orderGoods(page, item.stockNum)
  }
  await order()
  await button(page, '预下单').tap()
  await expect(page.getByText('订单内有商品未关联备件，请先完成关联')).toBeVisible()
  await linkGoods(page, item.productModel)
  const remark = onTop(page).getByLabel('备注')
  await remark.fill('周五前送到')
  // Ends the session after the remark is written and before the order is sent, so this attempt
  // leads to the sign-in instead of the password.
  await control(page, 'sessions/expire', { phone: demoPhones.admin })
  await button(page, '预下单').tap()
  await expect(button(page, '账号密码登录')).toBeVisible()
  await signInByHand(page, demoPhones.admin)
  await expect(onTop(page)).toContainText('接入企业')
  await order()
  await expect(card(page, '已关联')).toBeVisible()
  await expect(remark).toHaveValue('周五前送到')

  await tap(button(page, '预下单'), page.getByPlaceholder('请输入支付密码'))
  await pay(page)
  await button(page, '查看采购单').tap()
  await expect(title(page)).toHaveText('采购单详情')
  await expect(onTop(page)).toContainText(request.lines[0]!.productName)
  await tab(page, '线上订单').tap()
  await expect(card(page, '采购价')).toContainText(`X ${item.stockNum}`)
})
