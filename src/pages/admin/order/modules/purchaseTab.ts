import type { AccountBill, ApprovalFlowItem, MallOrder, PurchaseAddress, PurchaseRequest } from '@/common/api'
import type { ApprovalForm } from '@/components/approval/approvalForm'
import type { ContentAction } from '@/components/document/documentAction'
import type { PageDataState } from '@/components/list/usePageData'

/** What hangs on a purchase and is asked for after it. */
export interface PurchaseExtras {
  orders: PageDataState<readonly MallOrder[]>
  bill: PageDataState<AccountBill | null>
  address: PageDataState<PurchaseAddress>
  /** The approvals of the old flow; the new one has them in `auditRecords`. */
  history: PageDataState<readonly ApprovalFlowItem[]>
}

/** What each tab of a purchase is given. Its buttons are a `BottomButton` of its own. */
export interface PurchaseTab {
  purchase: PurchaseRequest
  extras: PurchaseExtras
  /** What an approver has written, also while he looks at the other tabs. */
  decision: ApprovalForm
  /** Loads the purchase afresh after something was done with it. */
  reload: () => Promise<void>
  /** Does something with the purchase, which is loaded afresh then. */
  run: (action: ContentAction<PurchaseRequest>) => void
}
