import { del, get, nothing, put, type ById, type Id, type PageResult, type Paging } from '../operation'

/** A message of the company's or the admin system's box. */
export interface InboxMessage {
  id: Id
  title: string
  /** HTML */
  message: string
  /** 0 unread, 1 read. */
  status: number
  /** 2: an announcement. */
  messageType?: number
  /** The document that caused the message. */
  sourceBillType?: number
  sourceBillId?: Id
  /** Route key of the page that shows the document. */
  appRoute?: string
  /** "-1" when there is none. */
  taskId?: string
  taskItemId?: Id[]
  createdTime: string
  extJson?: {
    todoListId?: Id
    transferFlag?: Id
    applicantId?: Id
    purchaseId?: Id
    quotationId?: Id
    quotationNumber?: string
    tab?: string
  }
}

export interface MessageFilter {
  sourceBillType?: Id
  /** Comma-separated; the admin system filters by several. */
  sourceBillTypes?: string
  status?: Id
}

export interface Announcement {
  notificationId: Id
  title: string
  message?: string
  releaseTime: string
  /** 1 while it may be viewed. */
  state: number
  /** Present on an announcement that pops up. */
  popupImage?: string
  files?: AnnouncementFile[]
}

export interface AnnouncementFile {
  /** File extension in lower case. */
  type: string
  archivePath: string
  fileName?: string
}

export const getMesgList = get<PageResult<InboxMessage>, Paging & MessageFilter>('getMesgListApi')
/** Number of unread messages. */
export const getMesgCount = get<number>('getMesgCountApi')
export const readMesg = put<void, ById>('readMesgApi', { send: nothing })
export const deleteMesg = del<void, ById>('deleteMesgApi', { send: nothing })

/* These act on the messages that the filter leaves in the list. */
export const readAllMesg = put<void, MessageFilter>('readAllMesgApi')
export const clearAllMesg = put<void, MessageFilter>('clearAllMesgApi')
export const readAdminAllMessage = put<void, MessageFilter>('readAdminAllMessage')
export const clearAdminAllMessage = put<void, MessageFilter>('clearAdminAllMessage')

export const getNtcList = get<PageResult<Announcement>, Paging>('getNoticeListApi')
export const getNtcDetail = get<Announcement, ById>('getNoticeDetailApi')
/** The announcement to pop up, if any. */
export const getNtcPop = get<Announcement | undefined>('getNoticePopApi')
