import { del, formEncoded, get, put, quiet, type ById, type PageResult, type Paging } from '../operation'
import type { Announcement, InboxMessage, MessageFilter } from './message'

const box = '/message/api/app/back/message'

export const getAdminMesgList = get<PageResult<InboxMessage>, Paging & MessageFilter>(`${box}/query/page`)
/** Number of unread messages. */
export const getAdminMesgCount = get<number>(`${box}/queryUnreadMsgNumById`)
export const readAdminMesg = put<void, ById>(`${box}/read/{id}`, { header: { ...formEncoded, ...quiet } })
export const deleteAdminMesg = del<void, ById>(`${box}/deleteMsg/{id}`, { header: formEncoded })
export const readAdminAllMesg = put<void>(`${box}/markTheMessageRead`, { header: formEncoded })
export const clearAdminAllMesg = put<void>(`${box}/cleanUserMessage`, { header: formEncoded })

export const getAdminNoticeList = get<PageResult<Announcement>, Paging>(
  '/message/api/pc/back/notice/query/page',
)
export const getAdminNoticeDetail = get<Announcement, ById>(
  '/message/api/app/back/notice/query/detail/{id}',
  { header: formEncoded },
)
/** The announcement to pop up, if any. */
export const getAdminNoticePop = get<Announcement | undefined>(
  '/message/api/app/back/notice/query/popup/detail',
)
