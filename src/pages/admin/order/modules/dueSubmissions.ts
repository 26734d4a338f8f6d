import type { Id, PurchaseRequest } from '@/common/api'
import {
  approveStatusEnu,
  financeAudits,
  purchaseApprovals,
  purchaseAudits,
  purchasePayments,
  purchaseSources,
  purchaseStateMap,
} from '@/common/constant'
import { hasUser } from '@/common/utils'

const { request, seal, payment, writeOff } = purchaseApprovals
const { none, approved } = approveStatusEnu
const { auditing, buying, done, refused } = purchaseStateMap.codes
const paymentDue: readonly number[] = [financeAudits.none, financeAudits.refused]

/** The approvals of a purchase that the user can submit now, each by itself. The old flow has none of these. */
export function dueSubmissions(purchase: PurchaseRequest, userId: Id | undefined) {
  if (purchase.version !== 2) return []
  const { state, auditState, financeAuditState = financeAudits.none, purchaseFrom, notify } = purchase
  const isBuyer = hasUser(notify, userId)
  const paysSingly = isBuyer && purchase.paymentType === purchasePayments.single
  const isOwn =
    purchaseFrom === purchaseSources.independent || (isBuyer && purchaseFrom === purchaseSources.scattered)
  const isOrdered = state === buying || state === done
  const hasRequest = (status: number) =>
    purchase.auditRecords?.some(
      ({ auditType, approveStatus }) => auditType === request && approveStatus === status,
    )

  const isDue = {
    [request]:
      (state === refused && isOwn && !hasRequest(approved)) ||
      (state === auditing && (hasRequest(none) || (isOwn && !auditState))),
    [seal]: (state === auditing || state === refused) && auditState === purchaseAudits.sealDue && paysSingly,
    [payment]: isOrdered && paymentDue.includes(financeAuditState) && paysSingly,
    [writeOff]: isOrdered && financeAuditState === financeAudits.writeOffDue && paysSingly,
  }
  return Object.values(purchaseApprovals).filter(kind => isDue[kind])
}
