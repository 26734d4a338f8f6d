import { defineStore } from 'pinia'
import type { ShippingAddress } from '@/common/api'

/** The purchase being put together in the mall. */
export const useCartStore = defineStore('cartStore', {
  state: () => ({
    addrList: [] as ShippingAddress[],
    /** The chosen shipping address; empty while there is none. */
    receiptInfo: {} as Partial<ShippingAddress>,
  }),
  actions: {
    setAddrList(addresses: ShippingAddress[]) {
      this.addrList = addresses
    },
    setReceiptInfo(address: Partial<ShippingAddress>) {
      this.receiptInfo = address
    },
    /** Chooses the default address, else the first one. */
    initReceiptInfo() {
      this.receiptInfo = this.addrList.find(({ isDefault }) => isDefault) ?? this.addrList[0] ?? {}
    },
  },
})
