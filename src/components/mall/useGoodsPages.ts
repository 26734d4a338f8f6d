import * as api from '@/common/api'
import { useCartStore } from '@/store/modules/cartStore'

/**
 * Asks for the goods of a list, all in the region of its first page: the phone may find out where it is while somebody
 * scrolls.
 */
export function useGoodsPages() {
  const cart = useCartStore()
  let region = cart.currentLocation
  return (query: api.ProductQuery, header?: api.Header) => {
    if (query.current === 1) region = cart.currentLocation
    return api.queryProductList({ ...query, ...region }, header)
  }
}
