import type { ApprovalFlowItem, Id } from '@/common/api'
import { approveStatusEnu } from '@/common/constant'
import { hasUser } from '@/common/utils'
import { useLoginStore } from '@/store/modules/loginStore'

const nobody = { pendingTaskId: '' as Id, isApproveman: false }

/**
 * Whether a running approval waits for the signed-in user, and the task that his decision settles: the fields by which
 * `approvalActions` and `flowActions` know an approver.
 *
 * The operators' new flow (`isNew`) tells who has voted already, and asks nobody twice; the old one names a task for
 * whoever may decide.
 */
export function openStep(flow: Partial<ApprovalFlowItem> | null | undefined, isNew: boolean) {
  if (flow?.approveStatus !== approveStatusEnu.pendding) return nobody
  const step = flow!.auditVOS?.find(
    ({ executed, auditTime, taskId }) => executed && !auditTime && (isNew || taskId),
  )
  if (!step) return nobody
  const { userId } = useLoginStore().userInfo
  const { approvedUsers, userName, taskInstances, taskId: pendingTaskId = '' } = step
  const mayVote = !isNew || taskInstances?.every(({ approvedUser }) => !hasUser(approvedUser, userId))
  return { pendingTaskId, isApproveman: Boolean(mayVote && hasUser(approvedUsers || userName, userId)) }
}
