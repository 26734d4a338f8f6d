import * as api from '@/common/api'
import { usePageData } from '@/components/list/usePageData'
import { useCartStore } from '@/store/modules/cartStore'

/** Brings the addresses to which goods can be sent into the cart store, and answers how far that is. */
export function useShippingAddresses() {
  const cart = useCartStore()
  return usePageData(async () => {
    const before = cart.addrList
    const answer = (await api.queryDestinationList()) ?? []
    // The address book may have changed them meanwhile.
    if (cart.addrList === before) cart.setAddrList(answer)
    // What the person has chosen before stays, as it stands in his address book now.
    const chosen = cart.addrList.find(({ destinationId }) => destinationId === cart.receiptInfo.destinationId)
    if (chosen) cart.setReceiptInfo(chosen)
    else cart.initReceiptInfo()
  })
}
