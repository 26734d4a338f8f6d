import type { AccountBill, MallOrder, PurchaseAddress, PurchaseRequest } from '@/common/api'
import type { ContentAction } from '@/components/document/documentAction'

/** What hangs on a purchase and is asked for after it. */
export interface PurchaseExtras {
  orders?: readonly MallOrder[]
  bill?: AccountBill | null
  address?: PurchaseAddress
}

/** What each tab of a purchase is given. Its buttons are a `BottomButton` of its own. */
export interface PurchaseTab {
  purchase: PurchaseRequest
  extras: PurchaseExtras
  /** Loads the purchase afresh after something was done with it. */
  reload: () => Promise<void>
  /** Does something with the purchase, which is loaded afresh then. */
  run: (action: ContentAction<PurchaseRequest>) => void
}
