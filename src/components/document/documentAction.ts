import type { BottomButtonOption } from '@/components/bar/BottomButton.vue'

export interface ReasonQuestion {
  title: string
  /** The hint in the text box, and the reproach when it is left empty. */
  hint: string
  maxlength?: number
}

export interface ActionTools {
  /** Asks for a reason; answers nothing when the person turns back. */
  askReason: (question: ReasonQuestion) => Promise<string | undefined>
}

/** Something that a person may do with a document: a row of the table that its page hands to `DocumentPage`. */
export interface DocumentAction<Doc> extends Pick<BottomButtonOption, 'title' | 'permission'> {
  /** The states in which it is offered; all when left out. */
  states?: readonly number[]
  /** Who may do it, and whatever else must hold. */
  when?: (doc: Doc) => unknown
  /** The document is loaded afresh afterwards, also when this fails, for then somebody else may have been quicker. */
  run: (doc: Doc, tools: ActionTools) => unknown
}
