import type { PurchaseRequest } from '@/common/api'
import { openStep } from '@/components/approval/openStep'
import type { PurchaseExtras } from './purchaseTab'

/**
 * The approvals of a purchase, up to four of them, and the one that waits for the person. The old flow tells them later
 * than the purchase: until then nobody knows.
 */
export function readApprovals(
  { version, auditRecords = [] }: PurchaseRequest,
  { history }: Pick<PurchaseExtras, 'history'>,
) {
  const isNew = version === 2
  const records = isNew ? auditRecords : history.data
  const due = records?.find(record => openStep(record, isNew).isApproveman)
  return { records, due, dueTask: records && openStep(due, isNew).pendingTaskId }
}
