import { expect, test } from 'vitest'
import { refusal, startTestBackend } from '@/common/testBackend'
import { useCartStore } from '@/store/modules/cartStore'
import { enterMall, loadCart, sendCartChanges } from './mall'
import { orderTotal, toPreOrder } from './preOrder'

test.each([
  { goods: [[10.5, 9.29, 3]], sums: ['31.50', '3.63'] },
  { goods: [[10.5, undefined, 3]], sums: ['31.50', '0.00'] },
  { goods: [[0.07, 0.06, 999]], sums: ['69.93', '9.99'] },
  {
    goods: [
      [0.125, 0.11, 1],
      [0.125, 0.11, 1],
    ],
    sums: ['0.25', '0.03'],
  },
  {
    goods: [
      [19.9, 17.61, 3],
      [5.5, 4.87, 2],
    ],
    sums: ['70.70', '8.13'],
  },
])('goods come to $sums, the second being tax', ({ goods, sums }) => {
  const channel = { channelId: 1, channelName: '震坤行' }
  const lines = goods.map(([price, nakedPrice, purchaseNumber]) => ({
    ...channel,
    extSkuId: '',
    commodityName: '',
    itemPrice: 0,
    price: price!,
    nakedPrice,
    purchaseNumber: purchaseNumber!,
  }))
  const { unitPrice, tax } = toPreOrder(channel, lines)
  expect([unitPrice, tax]).toEqual(sums)
})

test('freight is part of the total', () => {
  const settlements = [
    { unitPrice: '10.10', freight: 0.1 },
    { unitPrice: '0.20', freight: 0 },
  ]
  expect(orderTotal(settlements)).toBe('10.40')
})

const line = (cartId: number, channelId: number) => ({
  cartId,
  channelId,
  channelName: '',
  extSkuId: String(cartId),
  purchaseNumber: 1,
  checked: true,
})

/** The moment after a request has left, and before its answer. */
async function untilSent(isSent: () => boolean) {
  for (let turn = 0; !isSent() && turn < 1000; turn++) await Promise.resolve()
  expect(isSent()).toBe(true)
}

test('what changes while a batch is on its way goes out with the next, and no answer of the backend undoes it', async () => {
  const requests = startTestBackend({ '/cart/query/list': [line(1, 3), line(2, 1), line(3, 3)] })
  const cart = useCartStore()
  await loadCart()
  expect(cart.cartList.map(({ list }) => list.map(({ cartId }) => cartId))).toEqual([[2], [1, 3]])

  const [first, second] = cart.cartList[1]!.list
  cart.changeLine(first!, { purchaseNumber: 2 })
  cart.changeLine(second!, { checked: false })
  const batches = () => requests.filter(({ line: request }) => request.startsWith('PUT'))
  const sent = sendCartChanges()
  await untilSent(() => batches().length > 0)
  cart.changeLine(first!, { purchaseNumber: 3 })
  await sent
  await loadCart()
  const sentNumbers = batches().map(({ body }) =>
    (body as { purchaseNumber: number }[]).map(({ purchaseNumber }) => purchaseNumber),
  )
  expect(sentNumbers).toEqual([[2, 1], [3]])
})

test('a cart that is answered late undoes nothing of what has been done meanwhile', async () => {
  const lines = [line(1, 3), line(2, 3)]
  const answers: Record<string, unknown> = { '/cart/query/list': lines }
  const requests = startTestBackend(answers)
  const cart = useCartStore()
  await loadCart()
  let answer = () => {}
  answers['/cart/query/list'] = new Promise(resolve => (answer = () => resolve(lines)))
  const asked = requests.length
  const loaded = loadCart()
  await untilSent(() => requests.length > asked)
  cart.changeLine(cart.cartList[0]!.list[0]!, { purchaseNumber: 2 })
  await sendCartChanges()
  cart.delToCartList([2])
  cart.addToCartList(line(3, 3))
  answer()
  await loaded
  expect(cart.cartList).toMatchObject([{ list: [{ cartId: 3 }, { cartId: 1, purchaseNumber: 2 }] }])
  expect(cart.cartNum).toBe(2)
})

test('a batch that fails goes out again, and shows over what the backend has', async () => {
  const answers = { '/cart/query/list': [line(1, 3)], '/cart/batch': new Error('offline') as unknown }
  const requests = startTestBackend(answers)
  const cart = useCartStore()
  await loadCart()
  cart.changeLine(cart.cartList[0]!.list[0]!, { purchaseNumber: 7 })
  await expect(sendCartChanges()).rejects.toThrow()
  await loadCart()
  expect(cart.cartList[0]!.list[0]!.purchaseNumber).toBe(7)
  cart.addToCartList({ ...line(1, 3), purchaseNumber: 2 })
  answers['/cart/batch'] = null
  await sendCartChanges()
  expect(requests.at(-1)!.body).toMatchObject([{ cartId: 1, purchaseNumber: 9 }])
  expect(cart.changes).toEqual({})
})

test("ticks on screen outlast a look at today's prices, but not the way into the mall", async () => {
  startTestBackend({ '/cart/query/list': [{ ...line(1, 3), checked: false }] })
  const cart = useCartStore()
  await loadCart()
  cart.cartList[0]!.list[0]!.checked = true
  await loadCart()
  expect(cart.cartList[0]!.list[0]!.checked).toBe(true)
  await enterMall(true)
  expect(cart.cartList[0]!.list[0]!.checked).toBe(false)
})

test('a line that has gone on another phone keeps no batch from its way', async () => {
  const answers = { '/cart/query/list': [line(1, 3)], '/cart/batch': refusal }
  startTestBackend(answers)
  const cart = useCartStore()
  await loadCart()
  cart.changeLine(cart.cartList[0]!.list[0]!, { purchaseNumber: 7 })
  answers['/cart/query/list'] = []
  await expect(sendCartChanges()).rejects.toThrow()
  expect(cart).toMatchObject({ cartList: [], changes: {} })
})
