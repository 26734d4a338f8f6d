import { ApiError } from '@/common/api'

/** The backend may know nothing of a document whose number somebody has kept: the page says so. */
export function existing<Document>(document: Document | null | undefined) {
  if (document) return document
  throw new ApiError({ mesg: '单据不存在或已删除' })
}
