import type { Id, PurchaseItem, PurchaseRequest } from '@/common/api'
import { storage } from '@/platform/storage'

/** What a purchaser has entered for a line and not sent yet. */
export type LineDraft = Partial<PurchaseItem>

interface StoredDraft extends LineDraft {
  /** What the backend knew of the line when it was written: whoever has changed that since was later. */
  basis?: string
}

const keyOf = (id: Id) => `spare.purchaseInfo.${id}`

export function readLineDraft(id: Id, basis: string): LineDraft {
  const stored = storage.get<StoredDraft>(keyOf(id))
  if (!stored) return {}
  const { basis: known, ...draft } = stored
  if (known === basis) return draft
  storage.remove(keyOf(id))
  return {}
}

/** Also what was emptied is kept as such. */
export function keepLineDraft(id: Id, basis: string, draft: LineDraft) {
  if (Object.keys(draft).length) storage.set(keyOf(id), { ...draft, basis }, { until: 'signOut' })
  else storage.remove(keyOf(id))
}

/** For whoever has sent the purchase on, or given it up. */
export const dropLineDrafts = ({ products }: Pick<PurchaseRequest, 'products'>) => {
  for (const { id } of products) storage.remove(keyOf(id))
}
