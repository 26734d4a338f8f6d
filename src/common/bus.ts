import { createBus } from '@/runtime'

/** A notice with a picture, shown over the tab pages. */
export interface NoticePopup {
  notificationId: string | number
  popupImage: string
  state: number
  /** 1 company, 2 admin. */
  type: 1 | 2
}

/** Somebody has done something with a document: lists and details below may show what is no longer true. */
interface DocumentChange {
  /** Bill type of `billTypeEnu`. */
  type: number
  /** None where a new document is there, or many have changed at once. */
  id?: string | number
}

/** A page has found a document in this state, whoever has brought it there. */
interface DocumentSighting {
  type: number
  id: string | number
  state?: number
}

interface AppEvents {
  notice: NoticePopup
  /** Silences the voice notes that are playing. */
  stopVoice: undefined
  changed: DocumentChange
  seen: DocumentSighting
  /** Spares for an order have been applied for by somebody who has gone back meanwhile. */
  lateSpares: { id: string | number; names: readonly string[] }
  /** Nobody knows whether a request has arrived: what it may have changed is looked at again. */
  unanswered: undefined
  /** The backend has turned down what was sent: somebody else may have been quicker, and the document loads again. */
  refused: undefined
  /** A push notification has arrived: a page that shows what it may tell of loads again. */
  notified: undefined
}

/** What one part of the app tells all others. */
export const bus = createBus<AppEvents>()
