import type { TodoApproval } from '@/common/api'
import { approvePageNav, billTypeEnu, pendingTypeEnu } from '@/common/constant'
import { navigateHelper } from '@/router'

/** The part of an order's page that a pending type concerns; any other shows it from its start. */
const orderParts: Record<number, string | undefined> = {
  [pendingTypeEnu.assign]: 'offerInfo',
  [pendingTypeEnu.payment]: 'billInfo',
}

/** The address of the page on which an approval is decided; nothing where there is none. */
export function approvalPage(approval: TodoApproval & { taskTitle?: string | null }) {
  const { toDoId, toDoListId, typeId, state, taskTitle } = approval
  const { orderType, applicantId, taskItemIds } = approval.extJson ?? {}
  const isProduct = Number(typeId) === billTypeEnu.production
  const page = isProduct ? navigateHelper.outRepairDetail : approvePageNav[typeId]
  return navigateHelper.router(page, {
    orderType,
    id: toDoId,
    type: typeId,
    state,
    title: taskTitle,
    toDoListId,
    applicantId,
    taskItemIds: taskItemIds?.join(','),
    currentKey: isProduct ? orderParts[state] : undefined,
  })
}
