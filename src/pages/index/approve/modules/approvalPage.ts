import type { TodoApproval } from '@/common/api'
import { billTypeEnu, pendingTypeEnu } from '@/common/constant'
import { documentPage, navigateHelper } from '@/router'

/** The part of a product's order that a pending type concerns; any other shows it from its start. */
const orderParts: Record<number, string | undefined> = {
  [pendingTypeEnu.assign]: 'offerInfo',
  [pendingTypeEnu.payment]: 'billInfo',
}

/** The address of the page on which an approval is decided; nothing where there is none. */
export function approvalPage(approval: TodoApproval & { taskTitle?: string | null }) {
  const { toDoId, toDoListId, typeId, state, taskTitle } = approval
  const { orderType, applicantId, taskItemIds } = approval.extJson ?? {}
  const page = documentPage(typeId, 'approval')
  return navigateHelper.router(page && navigateHelper[page], {
    orderType,
    id: toDoId,
    type: typeId,
    state,
    title: taskTitle,
    toDoListId,
    applicantId,
    taskItemIds: taskItemIds?.join(','),
    currentKey: typeId === billTypeEnu.production ? orderParts[state] : undefined,
  })
}
