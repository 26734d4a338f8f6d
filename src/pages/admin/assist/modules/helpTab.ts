import type { AssistHandling, AssistOrder } from '@/common/api'
import type { ContentAction } from '@/components/document/documentAction'

/** A help order, with what was done about it as far as that is known. */
export type HelpRequest = AssistOrder & { handling?: AssistHandling }

/** What each tab of a help order is given. Its buttons are a `BottomButton` of its own. */
export interface HelpTab {
  request: HelpRequest
  /** Loads the order afresh after something was done with it. */
  reload: () => Promise<void>
  /** Does something with the order, which is loaded afresh then. */
  run: (action: ContentAction<HelpRequest>) => void
}
