import { del, get, nothing, put, quiet, type ById, type Id, type PageResult, type Paging } from '../operation'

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
  archivePath?: string
  viewPath?: string
  fileName?: string
}

export const getMesgList = get<PageResult<InboxMessage>, Paging & MessageFilter>(
  '/message/api/app/dmpMessage/query/page',
)
/** Number of unread messages. */
export const getMesgCount = get<number>('/message/api/app/dmpMessage/queryUnreadMsgNumById')
export const readMesg = put<void, ById>('/message/api/app/dmpMessage/read/{id}', {
  send: nothing,
  header: quiet,
})
export const deleteMesg = del<void, ById>('/message/api/app/dmpMessage/deleteMsg/{id}', { send: nothing })

/* These act on the messages that the filter leaves in the list. */
export const readAllMesg = put<void, MessageFilter>('/message/api/app/dmpMessage/markTheMessageRead')
export const clearAllMesg = put<void, MessageFilter>('/message/api/app/dmpMessage/cleanUserMessage')
export const readAdminAllMessage = put<void, MessageFilter>(
  '/message/api/app/back/message/markTheMessageRead',
)
export const clearAdminAllMessage = put<void, MessageFilter>('/message/api/app/back/message/cleanUserMessage')

export const getNtcList = get<PageResult<Announcement>, Paging>('/message/api/app/dmp_notice/query/page')
export const getNtcDetail = get<Announcement, ById>('/message/api/app/dmp_notice/query/detail/{id}')
/** The announcement to pop up, if any. */
export const getNtcPop = get<Announcement | undefined>('/message/api/app/dmp_notice/query/popup/detail')
