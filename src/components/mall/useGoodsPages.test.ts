import { expect, it } from 'vitest'
import { lastQuery, startTestBackend } from '@/common/testBackend'
import { useCartStore } from '@/store/modules/cartStore'
import { useGoodsPages } from './useGoodsPages'

it('goes on with a list in the region where it has begun, and begins the next one where the phone is', async () => {
  const requests = startTestBackend({ '/page/remote': { records: [] } })
  const ask = useGoodsPages()
  const cart = useCartStore()
  cart.setCurrentLocation({ provinceName: '北京市', cityName: '市辖区' })
  const regions = []
  for (const current of [1, 2, 1]) {
    await ask({ size: 5, current })
    regions.push(lastQuery(requests, '/page/remote')?.provinceName)
    cart.setCurrentLocation({ provinceName: '江苏省', cityName: '常州市' })
  }
  expect(regions).toEqual(['北京市', '北京市', '江苏省'])
})
