import { deviceQueryPage, type Id } from '@/common/api'

/** The lines of a purchase for which nothing has been ordered in the mall yet. */
export const findUnordered = async (purchaseId: Id) =>
  (await deviceQueryPage({ purchaseIds: purchaseId, linked: 0, current: 1, size: 999 })).records
