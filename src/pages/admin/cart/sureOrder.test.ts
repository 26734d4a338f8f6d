import { enableAutoUnmount, flushPromises } from '@vue/test-utils'
import { afterEach, expect, it, vi } from 'vitest'
import { bus } from '@/common/bus'
import { startTestBackend } from '@/common/testBackend'
import { answerPage, openTestPage } from '@/common/testPage'
import { toPreOrder } from '@/components/mall/preOrder'
import { navigateHelper } from '@/router'
import { feedback, navigateTo } from '@/runtime'
import { useCartStore } from '@/store/modules/cartStore'
import { useLoginStore } from '@/store/modules/loginStore'
import SureOrder from './sure-order.vue'

enableAutoUnmount(afterEach)

const goods = { channelId: 4, channelName: '鑫方盛', extSkuId: 'A1', commodityName: '同步带' }

async function order(query: string, offer: object, answers = {}) {
  const today = { ...goods, ...offer }
  const requests = startTestBackend({
    '/cart/query/list': [{ ...goods, cartId: 1, purchaseNumber: 3, checked: true, commodityInfo: today }],
    '/info/query/remote/4/A1': today,
    '/destination/query/list': [{ destinationId: 7, name: '常州市' }],
    '/orderSubmit/preCheck': [{ extSkuId: 'A1', canPurchase: true }],
    ...answers,
  })
  useLoginStore().btnPermission = { 341: { id: 341 } }
  const chosen = { ...goods, price: 10, nakedPrice: 9, purchaseNumber: 3, itemPrice: 30 }
  const address = `/pages/admin/cart/sure-order${query}`
  const { view, tap } = await openTestPage(SureOrder, address, {}, [toPreOrder(goods, [chosen])])
  await flushPromises()
  await tap('预下单')
  return { view, tap, requests }
}

it.each([
  ['from the cart', ''],
  ['at once', '?immediate=true'],
])('orders %s at the price of today, whenever the goods were chosen', async (_, query) => {
  const { view, tap, requests } = await order(query, { price: 12, nakedPrice: 10 })
  await vi.waitFor(() => expect(view.find('[placeholder="请输入支付密码"]').exists()).toBe(true))
  await view.get('[placeholder="请输入支付密码"]').setValue('258036')
  await tap('确定')
  const placed = () => requests.find(({ line }) => line.endsWith('/order/orderSubmit'))?.body
  await vi.waitFor(() => expect(placed()).toBeDefined())
  expect(placed()).toMatchObject({
    totalPrice: 36,
    settlements: [{ unitPrice: '36.00', tax: '6.00' }],
    orderItems: [{ price: 12, itemPrice: query ? 12 : 36 }],
  })
})

it('orders nothing whose price has been withdrawn since it was chosen', async () => {
  const { view } = await order('', {})
  await vi.waitFor(() => expect(feedback.toast?.text).toBe('部分商品不可售，请重新选购'))
  expect(view.find('[placeholder="请输入支付密码"]').exists()).toBe(false)
})

it.each([
  ['does something else', navigateHelper.feedback, '70', {}],
  ['buys for another one', navigateHelper.feedback, '71', { purchaseId: '71' }],
  ['has begun the next order', '/pages/admin/cart/sure-order', '70', { purchaseId: '70' }],
])(
  'ends a purchase with its order for somebody who has gone on and %s',
  async (_, path, purchaseId, kept) => {
    let answer = () => {}
    const placed = new Promise<void>(resolve => (answer = resolve))
    const addresses = [{ destinationId: 7, name: '常州市' }, { destinationId: 8 }]
    const answers = { '/order/orderSubmit': placed, '/destination/query/list': addresses }
    const { view, tap, requests } = await order('', { price: 12 }, answers)
    const cart = useCartStore()
    cart.setPurchaseInfo({ purchaseId: '70' })
    await vi.waitFor(() => view.get('[placeholder="请输入支付密码"]').setValue('258036'))
    await tap('确定')
    await vi.waitFor(() => expect(requests.at(-1)!.line).toContain('/order/orderSubmit'))
    navigateTo(path)
    cart.setPurchaseInfo({ purchaseId })
    cart.setReceiptInfo({ destinationId: 8 })
    const heard = vi.fn()
    const stop = bus.on('changed', heard)
    answer()
    await vi.waitFor(() => expect(heard).toHaveBeenCalled())
    stop()
    expect([cart.purchaseInfo, cart.receiptInfo]).toEqual([kept, { destinationId: 8 }])
  },
)

it('takes goods for the items of one purchase, and not of the next', async () => {
  startTestBackend({})
  const cart = useCartStore()
  cart.setPurchaseInfo({ purchaseId: '70', state: '8010' })
  const line = { ...goods, price: 10, nakedPrice: 9, purchaseNumber: 3, itemPrice: 30 }
  const { view } = await openTestPage(SureOrder, '/pages/admin/cart/sure-order', {}, [
    toPreOrder(goods, [line]),
  ])
  await view.get('.goods').trigger('click')
  answerPage('adminCartProducts', { channelId: 4, list: [{ ...line, deviceInfoId: 5 }] })
  await vi.waitFor(() => expect(view.text()).toContain('已关联'))
  cart.setPurchaseInfo({ purchaseId: '71', state: '8010' })
  await vi.waitFor(() => expect(view.text()).toContain('关联备件'))
})
