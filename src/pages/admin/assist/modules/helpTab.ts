import type { ApprovalFlowItem, AssistHandling, AssistOrder, Id } from '@/common/api'
import type { ContentAction } from '@/components/document/documentAction'

/** A help order, with what was done about it and who decides on that. */
export interface HelpRequest extends AssistOrder {
  /** Missing while nobody has confirmed the order, and where it couldn't be loaded. */
  handling?: AssistHandling
  /** The running one. */
  approval?: ApprovalFlowItem | null
  isApproveman?: boolean
  pendingTaskId?: Id
}

/** What each tab of a help order is given. Its buttons are a `BottomButton` of its own. */
export interface HelpTab {
  request: HelpRequest
  /** Loads the order afresh after something was done with it. */
  reload: () => Promise<void>
  /** Does something with the order, which is loaded afresh then. */
  run: (action: ContentAction<HelpRequest>) => void
}
