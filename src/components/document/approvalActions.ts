import type { ApprovalDecision, ApprovalFormDecision, Id } from '@/common/api'
import { approveStatusEnu } from '@/common/constant'
import { text } from '@/common/text'
import type { ApprovalForm } from '@/components/approval/approvalForm'
import type { DocumentAction } from './documentAction'

interface Approvable {
  id: Id
  /** Whether the user decides on it, and the flow's task that his decision settles: `useDocument` finds out both. */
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

/**
 * The same for the operators' documents, whose approvers write their remark into the approval form of the page: it goes
 * with either decision.
 */
export function flowActions<Doc extends Approvable>(
  form: ApprovalForm,
  approve: (decision: ApprovalFormDecision) => Promise<unknown>,
): DocumentAction<Doc>[] {
  const when = (doc: Doc) => doc.isApproveman
  const decide =
    (approveStatus: number) =>
    async ({ id, pendingTaskId: taskId = '' }: Doc) => {
      const { remark, copyUserList, files } = form
      await approve({ id, taskId, approveStatus, remark, copyUserList, files })
      Object.assign(form, { remark: '', copyUserList: [], files: [] })
    }

  return [
    { title: text.agree, when, run: decide(approveStatusEnu.approved), done: '同意审批成功' },
    {
      title: text.refuse,
      when,
      obstacle: () => (form.remark?.trim() ? undefined : '请输入拒绝审批备注'),
      run: decide(approveStatusEnu.rejected),
      done: '拒绝审批成功',
    },
  ]
}
