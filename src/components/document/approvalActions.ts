import type { ApprovalDecision, Id } from '@/common/api'
import { approveStatusEnu } from '@/common/constant'
import { text } from '@/common/text'
import type { DocumentAction } from './documentAction'

interface Approvable {
  id: Id
  /** Whether the user decides on it, and the flow's task that his decision settles: `service.getBillModel` tells both. */
  isApproveman?: boolean
  pendingTaskId?: Id
}

/**
 * What an approver can do with a document that waits in the state `pending`: agree, or refuse and say why. `agreed` and
 * `refused` say that it is done.
 */
export function approvalActions<Doc extends Approvable>(
  pending: number,
  approve: (decision: ApprovalDecision) => Promise<unknown>,
  agreed = '审批操作成功!',
  refused = agreed,
): DocumentAction<Doc>[] {
  const offered = { states: [pending], when: (doc: Doc) => doc.isApproveman }
  const decide =
    (approveStatus: number) =>
    ({ id, pendingTaskId: taskId = '' }: Doc, reason: string) =>
      approve({ id, taskId, approveStatus, remark: reason || undefined })

  return [
    { ...offered, title: text.agree, run: decide(approveStatusEnu.approved), done: agreed },
    {
      ...offered,
      title: text.refuse,
      reason: { title: text.rejectApproval, hint: text.inputRefuseReason },
      run: decide(approveStatusEnu.rejected),
      done: refused,
    },
  ]
}
