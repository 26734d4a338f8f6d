import type { Id, PurchaseItem } from '@/common/api'
import { storage } from '@/platform/storage'

/** What a purchaser has entered for a line and not sent yet. */
export interface LineDraft extends Partial<PurchaseItem> {
  /** The line as he had found it, as JSON. */
  basis?: string
}

const keyOf = (id: Id) => `spare.purchaseInfo.${id}`

export const readLineDraft = (id: Id) => storage.get<LineDraft>(keyOf(id)) ?? {}

export const keepLineDraft = (id: Id, draft: LineDraft) => storage.set(keyOf(id), draft, { until: 'signOut' })

export const dropLineDraft = (id: Id) => storage.remove(keyOf(id))

/** For whoever has sent the purchase on, or given it up. */
export const dropLineDrafts = ({ products }: { products: readonly Pick<PurchaseItem, 'id'>[] }) => {
  for (const { id } of products) dropLineDraft(id)
}
