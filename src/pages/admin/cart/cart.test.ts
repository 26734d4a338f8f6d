import { enableAutoUnmount } from '@vue/test-utils'
import { afterEach, expect, it, vi } from 'vitest'
import { startTestBackend } from '@/common/testBackend'
import { openTestPage } from '@/common/testPage'
import { topPage } from '@/runtime'
import { useCartStore } from '@/store/modules/cartStore'
import product from '../product/detail.vue'
import cart from './index.vue'

enableAutoUnmount(afterEach)

it('marks what a supplier won’t send to the chosen address, or has no price for, so that it can be left out', async () => {
  const line = (cartId: number, price?: number) => ({
    cartId,
    channelId: 4,
    channelName: '鑫方盛',
    extSkuId: `A${cartId}`,
    purchaseNumber: 1,
    checked: true,
    commodityInfo: { commodityName: `同步带 ${cartId}`, price },
  })
  startTestBackend({
    '/destination/query/list': [{ destinationId: 7, name: '常州市' }],
    '/cart/query/list': [line(1, 12), line(2, 12), line(3)],
    '/orderSubmit/preCheck': [
      { extSkuId: 'A1', canPurchase: true },
      { extSkuId: 'A2', canPurchase: false },
      { extSkuId: 'A3', canPurchase: true },
    ],
  })
  const { view } = await openTestPage(cart, '/pages/admin/cart/index')
  const marked = () => view.findAll('.goods-line').map(goods => goods.text().includes('不可购买'))
  await vi.waitFor(() => expect(marked()).toEqual([false, true, true]))
  expect(view.text()).toContain('去结算2件')
})

it.each([
  ['the cart', cart, '/pages/admin/cart/index'],
  ['a product', product, '/pages/admin/product/detail?extSkuId=A1&channelId=4'],
])('asks for the address again where it is missing, in %s', async (_, page, address) => {
  const answers: Record<string, unknown> = {
    '/destination/query/list': new TypeError('Failed to fetch'),
    '/info/query/remote/4/A1': { extSkuId: 'A1', channelId: 4, commodityName: '同步带', price: 12 },
  }
  startTestBackend(answers)
  const { view, tap } = await openTestPage(page, address)
  await vi.waitFor(() => expect(view.text()).toContain('加载失败'))
  answers['/destination/query/list'] = [{ destinationId: 7, name: '常州市' }]
  await tap('加载失败')
  await vi.waitFor(() => expect(view.text()).toContain('常州市'))
  expect(view.text()).not.toContain('选择收货地址')
})

it('opens when what was put in last is there', async () => {
  let answer = () => {}
  startTestBackend({
    '/destination/query/list': [{ destinationId: 7, name: '常州市' }],
    '/info/query/remote/4/A1': { extSkuId: 'A1', channelId: 4, commodityName: '同步带', price: 12 },
    '/orderSubmit/preCheck': [{ extSkuId: 'A1', canPurchase: true }],
    '/app/cart': new Promise<number>(resolve => (answer = () => resolve(1))),
  })
  const { tap, isOpen } = await openTestPage(product, '/pages/admin/product/detail?extSkuId=A1&channelId=4')
  for (const text of ['加入购物车', '购物车']) await tap(text)
  expect(isOpen()).toBe(true)
  answer()
  await vi.waitFor(() => expect(topPage.value!.path).toBe('/pages/admin/cart/index'))
  expect(useCartStore().cartNum).toBe(1)
})
