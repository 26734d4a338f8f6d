import type { ById, Id, InboxMessage, MessageFilter, PageResult, Paging } from '@/common/api'
import type { Header } from '@/common/api/http'
import { navigateHelper, type QueryParams, type RouteKey } from '@/router'
import { navigateTo } from '@/runtime'
import { mayOpen } from '@/session/guard'
import type { SystemType } from '@/store/modules/loginStore'
import { announcements } from './announcements'

type Act<Given> = (given: Given, header?: Header) => Promise<unknown>

/** The messages of a person in one of the two systems, for `MessageBox`. */
export interface MessageBoxTable {
  /** Whose badges count them. */
  system: SystemType
  getList: (query: Paging & MessageFilter, header?: Header) => Promise<PageResult<InboxMessage>>
  read: Act<ById>
  remove: Act<ById>
  /** These two act on what the filter leaves. */
  readAll: Act<MessageFilter>
  clearAll: Act<MessageFilter>
  /** The field of the filter that takes the bill types of a category. */
  typeField: 'sourceBillType' | 'sourceBillTypes'
  /** Where there is but one, nothing narrows the messages, and all of it shows. */
  categories: readonly { name: string; types: Id }[]
  /** What the page of a document is opened with. */
  pageQuery: (message: InboxMessage) => QueryParams
}

const announcement = 2

/** What documents' pages learn from a message in both systems. */
export function documentQuery({ sourceBillId, sourceBillType, title, ...message }: InboxMessage) {
  const { todoListId, transferFlag, applicantId, quotationNumber, purchaseId, quotationId } =
    message.extJson ?? {}
  const hasTask = message.taskId && String(message.taskId) !== '-1'
  return {
    id: sourceBillId,
    quotationNumber,
    purchaseId,
    quotationId,
    taskId: hasTask ? message.taskId : '',
    type: sourceBillType,
    taskItemIds: [message.taskItemId ?? []].flat().join(','),
    toDoListId: todoListId,
    // The page takes any text for a yes, "0" included.
    transferFlag: transferFlag || '',
    applicantId,
    showOrder: title === '维修支付通知',
  }
}

/** Opens what a message is about; false where the app has no page for it. */
export function openSubject(box: MessageBoxTable, message: InboxMessage) {
  if (message.messageType === announcement) {
    announcements[box.system].open(message.sourceBillId)
    return true
  }
  // The backend names the page, and may name one that only another version or another role has.
  const page = message.appRoute as RouteKey
  return mayOpen(page) && navigateTo(navigateHelper.router(navigateHelper[page], box.pageQuery(message)))
}
