import { createBus } from '@/runtime'

/** A notice with a picture, shown over the tab pages. */
export interface NoticePopup {
  notificationId: string | number
  popupImage: string
  state: number
  /** 1 company, 2 admin. */
  type: 1 | 2
}

export interface ChosenNode {
  id: string | number
  /** What the page showed. */
  name: string
  /** The name of a device type. */
  dicName?: string
}

export interface AppEvents {
  notice: NoticePopup
  /** Silences the voice notes that are playing. */
  stopVoice: undefined
  /** The node chosen on the page `selectTree`; none when the person confirmed without one. */
  'select-tree-confirm': ChosenNode | undefined
}

/** What one part of the app tells all others. */
export const bus = createBus<AppEvents>()
