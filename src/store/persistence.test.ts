import { expect, it } from 'vitest'
import { createApp } from 'vue'
import { storage } from '@/platform/storage'
import { useCartStore } from './modules/cartStore'
import { pinia, restoreState } from './persistence'

it('leaves out what another version has saved in another form', () => {
  const purchaseInfo = { purchaseNum: 'CG1' }
  storage.set('accessToken', 'token')
  storage.set('state', { cartStore: { cartList: { lines: [] }, purchaseInfo } })
  restoreState()
  createApp({}).use(pinia)
  expect(useCartStore(pinia)).toMatchObject({ cartList: [], cartNum: 0, purchaseInfo })
})
