import { enableAutoUnmount } from '@vue/test-utils'
import { afterEach, expect, it, vi } from 'vitest'
import { startTestBackend } from '@/common/testBackend'
import { openTestPage } from '@/common/testPage'
import cart from './index.vue'

enableAutoUnmount(afterEach)

it('marks what a supplier won’t send to the chosen address, so that it can be left out', async () => {
  const line = (cartId: number) => ({
    cartId,
    channelId: 4,
    channelName: '鑫方盛',
    extSkuId: `A${cartId}`,
    purchaseNumber: 1,
    checked: true,
    commodityInfo: { commodityName: `同步带 ${cartId}`, price: 12 },
  })
  startTestBackend({
    '/destination/query/list': [{ destinationId: 7, name: '常州市' }],
    '/cart/query/list': [line(1), line(2)],
    '/orderSubmit/preCheck': [
      { extSkuId: 'A1', canPurchase: true },
      { extSkuId: 'A2', canPurchase: false },
    ],
  })
  const { view } = await openTestPage(cart, '/pages/admin/cart/index')
  await vi.waitFor(() => expect(view.text()).toContain('不可购买'))
  const marked = view.findAll('.goods-line').map(goods => goods.text().includes('不可购买'))
  expect(marked).toEqual([false, true])
})
