import { createBus } from '@/runtime'

/** A notice with a picture, shown over the tab pages. */
export interface NoticePopup {
  notificationId: string | number
  popupImage: string
  state: number
  /** 1 company, 2 admin. */
  type: 1 | 2
}

/** A document is no longer what lists and details below may show of it. */
interface DocumentChange {
  /** Bill type of `billTypeEnu`. */
  type: number
  /** None where a new document is there, or many have changed at once. */
  id?: string | number
  /** The document's new state, where it is known. */
  state?: number
}

interface AppEvents {
  notice: NoticePopup
  /** Silences the voice notes that are playing. */
  stopVoice: undefined
  changed: DocumentChange
  /** A push notification has arrived: a page that shows what it may tell of loads again. */
  notified: undefined
}

/** What one part of the app tells all others. */
export const bus = createBus<AppEvents>()
