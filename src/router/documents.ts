import {
  documentKinds,
  documentName,
  type DocumentKind,
  type DocumentName,
  type StateCode,
} from '@/common/constant'
import type { RouteKey } from './navigateHelper'

type DocumentPage = 'list' | 'detail' | 'approval' | 'execution'

/** The table of documents knows no pages, only their keys: here they are checked. */
const pages: Readonly<Record<DocumentName, DocumentKind & { [Page in DocumentPage]?: RouteKey }>> =
  documentKinds

/**
 * The page of a document, by any of its bill types: `documentPage(6, 'approval')`. Nothing where there is none, or for a
 * type that the app doesn't know.
 */
export function documentPage(type: StateCode, page: DocumentPage): RouteKey | undefined {
  const name = documentName(type)
  if (name) return pages[name][page] ?? (page === 'approval' ? pages[name].detail : undefined)
}
