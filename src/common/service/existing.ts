import { ApiError } from '@/common/api'

/** The backend may know nothing of a document whose number somebody has kept: the page says so. */
export function existing<Document>(document: Document | null | undefined, name = '单据') {
  if (document) return document
  throw new ApiError({ mesg: `${name}不存在或已删除` })
}
