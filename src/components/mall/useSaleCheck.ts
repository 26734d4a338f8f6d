import { shallowRef } from 'vue'
import * as api from '@/common/api'
import { useCartStore } from '@/store/modules/cartStore'

/** Finds out which goods their suppliers won't send to the chosen address. */
export function useSaleCheck() {
  const cart = useCartStore()
  /** By `extSkuId`. */
  const blocked = shallowRef<readonly string[]>([])
  let latestCheck = 0

  /** Tells whether all can be had; nothing while there is no address, or when it has been asked anew meanwhile. */
  async function checkSale(skus: api.SkuQuantity[], header?: api.Header) {
    const thisCheck = ++latestCheck
    const { address } = cart
    if (!address || !skus.length) return undefined
    const answer = (await api.preCheck({ ...address, skuNums: skus }, header)) ?? []
    if (thisCheck !== latestCheck) return undefined
    blocked.value = answer.filter(({ canPurchase }) => !canPurchase).map(({ extSkuId }) => extSkuId)
    return !blocked.value.length
  }

  return { blocked, checkSale }
}
