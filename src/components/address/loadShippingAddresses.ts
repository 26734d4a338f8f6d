import * as api from '@/common/api'
import { useCartStore } from '@/store/modules/cartStore'

/** Loads where goods can be sent. What the person has chosen before stays, as it stands in his address book now. */
export async function loadShippingAddresses() {
  const cart = useCartStore()
  const before = cart.addrList
  const answer = (await api.queryDestinationList()) ?? []
  // The address book may have changed them meanwhile.
  if (cart.addrList === before) cart.setAddrList(answer)
  const chosen = cart.addrList.find(({ destinationId }) => destinationId === cart.receiptInfo.destinationId)
  if (chosen) cart.setReceiptInfo(chosen)
  else cart.initReceiptInfo()
}
