import type { BottomButtonOption } from '@/components/bar/BottomButton.vue'

export interface ReasonQuestion {
  title: string
  /** The hint in the text box, and the reproach when it is left empty. */
  hint: string
  maxlength?: number
}

/**
 * Something that a person may do with a document: a row of the table that its page hands to `DocumentPage`.
 *
 *     {
 *       title: '拒绝',
 *       states: [pending],
 *       when: plan => plan.isApproveman,
 *       reason: { title: '拒绝审批', hint: '请填写拒绝原因' },
 *       run: ({ id, pendingTaskId: taskId }, remark) => approve({ id, taskId, approveStatus: rejected, remark }),
 *       done: '已拒绝',
 *     }
 */
export interface DocumentAction<Doc> extends Pick<BottomButtonOption, 'title' | 'permission' | 'isPlain'> {
  /** The states in which it is offered; all when left out. */
  states?: readonly number[]
  /** Who may do it, and whatever else must hold. */
  when?: (doc: Doc) => unknown
  /** Why it can't be done at present: the person is told when he tries. */
  obstacle?: (doc: Doc) => string | undefined
  /** Looks first whether it is still offered: the backend would take the request for whatever is due by now. */
  looksFirst?: boolean
  /** Settles one of many lines alike: the person goes on with the next one while the document is loaded afresh. */
  isPartial?: boolean
  /** Asks for a reason first; nothing happens when the person turns back. */
  reason?: ReasonQuestion
  /**
   * The document is loaded afresh once its promise has settled, also when it fails, for then somebody else may have been
   * quicker; what only opens something answers none. A question that it asks itself ends it with `GivenUp` for who turns
   * back, as `askFirst` and `useQuestion().submit` do.
   */
  run: (doc: Doc, reason: string) => unknown
  /** Says that it is done. */
  done?: string
}

/** What a button in the page's content stands for: the button has words of its own. */
export type ContentAction<Doc> = Omit<DocumentAction<Doc>, 'title'>
