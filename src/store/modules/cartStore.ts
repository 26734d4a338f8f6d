import { defineStore } from 'pinia'
import type { CartItem, Id, QueryRegion, ShippingAddress } from '@/common/api'
import { storage } from '@/platform/storage'

/** What lies in the cart of one supplier channel. */
export interface CartChannelGroup extends Pick<CartItem, 'channelId' | 'channelName'> {
  list: CartItem[]
}

/** The purchase request that somebody shops for, as the page that led to the mall has handed it over: all as text. */
export interface PurchaseInfo {
  purchaseId: string
  purchaseLogicId: string
  purchaseNum: string
  /** The repair order that it buys for. */
  wwId: string
  repNumber: string
  tenantId: string
  /** The item from which the mall was opened. */
  deviceInfoId: string
  purchaseFrom: string
  state: string
}

/** What the backend has not heard of a line yet. */
type CartChange = Pick<CartItem, 'cartId' | 'purchaseNumber' | 'checked'>

const isSameChange = (one: CartChange | undefined, other: CartChange) =>
  one?.purchaseNumber === other.purchaseNumber && one.checked === other.checked

/** The region whose goods the mall shows until somebody has chosen one. */
const defaultLocation: QueryRegion = { default: true, provinceName: '北京市', cityName: '市辖区' }

/** What the pages of the mall share: the cart, the address, the region, and for which purchase it is all bought. */
export const useCartStore = defineStore('cartStore', {
  state: () => ({
    cartList: [] as CartChannelGroup[],
    /** By line. */
    changes: {} as Record<Id, CartChange | undefined>,
    addrList: [] as ShippingAddress[],
    /** The chosen shipping address; empty while there is none. */
    receiptInfo: {} as Partial<ShippingAddress>,
    currentLocation: storage.get<QueryRegion>('currentLocation') ?? defaultLocation,
    /** Empty when the mall is open for nothing in particular. */
    purchaseInfo: {} as Partial<PurchaseInfo>,
    /** The category that has taken the last place among those over the goods. */
    ownCategory: undefined as { id: string; name: string } | undefined,
  }),
  getters: {
    /** Lines, not pieces. */
    cartNum: ({ cartList }) => cartList.reduce((sum, { list }) => sum + list.length, 0),
    /** Where the goods are to go, once that is chosen. */
    address: ({ receiptInfo }) => (receiptInfo.destinationId ? (receiptInfo as ShippingAddress) : undefined),
  },
  actions: {
    /** Takes the cart over as the backend has it, but for what it has not heard yet. */
    initCartList(lines: CartItem[]) {
      const groups = new Map<number, CartChannelGroup>()
      for (const line of lines) {
        const { channelId, channelName, cartId } = line
        const group = groups.get(Number(channelId)) ?? { channelId, channelName, list: [] }
        group.list.push({ ...line, ...this.changes[cartId] })
        groups.set(Number(channelId), group)
      }
      this.cartList = [...groups.values()].toSorted((one, other) => +one.channelId - +other.channelId)
      // The backend would refuse all for the sake of a line that has gone.
      const there = new Set(lines.map(({ cartId }) => String(cartId)))
      for (const id of Object.keys(this.changes)) if (!there.has(id)) delete this.changes[id]
    },
    /** An article that lies there already only becomes more. */
    addToCartList(line: CartItem) {
      const isOwn = ({ channelId }: { channelId: Id }) => String(channelId) === String(line.channelId)
      const group = this.cartList.find(isOwn)
      const known = group?.list.find(({ extSkuId }) => String(extSkuId) === String(line.extSkuId))
      if (known) {
        const purchaseNumber = known.purchaseNumber + line.purchaseNumber
        // The backend would go back to the number that it has not heard yet.
        if (this.changes[known.cartId]) this.changeLine(known, { purchaseNumber })
        else known.purchaseNumber = purchaseNumber
      } else if (group) group.list.unshift(line)
      else this.cartList.unshift({ channelId: line.channelId, channelName: line.channelName, list: [line] })
    },
    delToCartList(cartIds: readonly Id[]) {
      const gone = new Set(cartIds.map(String))
      for (const id of gone) delete this.changes[id]
      for (const group of this.cartList)
        group.list = group.list.filter(({ cartId }) => !gone.has(String(cartId)))
      this.cartList = this.cartList.filter(({ list }) => list.length)
    },
    /** Changes a line on screen, and notes what the backend has to hear. */
    changeLine(line: CartItem, change: Partial<CartChange>) {
      Object.assign(line, change)
      const { cartId, purchaseNumber, checked } = line
      this.changes[cartId] = { cartId, purchaseNumber, checked }
    },
    /** The backend has heard of these; what has changed again since then stays. */
    dropChanges(heard: readonly CartChange[]) {
      for (const change of heard)
        if (isSameChange(this.changes[change.cartId], change)) delete this.changes[change.cartId]
    },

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

    setCurrentLocation(region: QueryRegion) {
      this.currentLocation = region
      storage.set('currentLocation', region)
    },
    setPurchaseInfo(purchase: Partial<PurchaseInfo>) {
      this.purchaseInfo = purchase
    },
  },
})
