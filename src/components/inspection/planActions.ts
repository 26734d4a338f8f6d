import type { Id } from '@/common/api'
import { approveStatusEnu, pendingTypeEnu, planStatusEnu } from '@/common/constant'
import { text } from '@/common/text'
import { approvalActions } from '@/components/document/approvalActions'
import type { DocumentAction } from '@/components/document/documentAction'
import { openPage, type QueryParams } from '@/router'
import { useLoginStore } from '@/store/modules/loginStore'
import { decideTransfer } from './decideTransfer'
import type { InspectionFamily } from './families'

export type Plan = Awaited<ReturnType<InspectionFamily['getDetail']>> &
  Partial<Awaited<ReturnType<InspectionFamily['getApprover']>>>

/** What the page of a plan is opened with. A to-do or a message names the items that it is about. */
export interface PlanQuery {
  id: string
  /** What the to-do waits for, a code of `pendingTypeEnu`. */
  state: string
  /** Messages about a transfer say something here, whatever it is. */
  transferFlag: string
  /** Joined by commas. */
  taskItemIds: string
  applicantId: string
  toDoListId: string
}

/** Why somebody looks at a plan. */
export function readVisit(query: Partial<PlanQuery>) {
  return {
    query,
    taskItemIds: query.taskItemIds ? query.taskItemIds.split(',') : ([] as Id[]),
    /** To decide whether a colleague takes the items over. */
    isTransfer: Number(query.state) === pendingTypeEnu.transfer || Boolean(query.transferFlag),
  }
}

type Visit = ReturnType<typeof readVisit>

/**
 * What the pages opened from a plan get: the plan, and all that its own page was opened with. A message says of the type
 * only under which heading it stands.
 */
export const handOn = ({ type }: InspectionFamily, { query }: Visit, { id, planId }: Plan) =>
  ({ id, planId, ...query, type }) satisfies QueryParams

/** Decisions wait for what is known of the user and of the flow. */
const isKnown = ({ isApproveman }: Plan) => isApproveman !== undefined

function transferActions(family: InspectionFamily, visit: Visit): DocumentAction<Plan>[] {
  const { taskItemIds } = visit
  const { applicantId = '', toDoListId = '' } = visit.query
  const obstacle = ({ isApproveman }: Plan) => {
    if (!isApproveman) return '您不是转派审批人'
    if (!taskItemIds.length) return '没有待审批的任务项'
  }
  return [
    // Whoever agrees names the successor.
    {
      title: text.agree,
      when: isKnown,
      obstacle,
      run: plan => openPage('employee', handOn(family, visit, plan)),
    },
    {
      title: text.refuse,
      when: isKnown,
      obstacle,
      run({ id }) {
        const { userId = '' } = useLoginStore().userInfo
        const approveStatus = approveStatusEnu.rejected
        const decision = { id, userId, approveStatus, applicantId, toDoListId, taskItemIds }
        return decideTransfer(family, decision, '审批成功!拒绝转派此单!')
      },
    },
  ]
}

/** Everything that can be done with a plan; `start` starts what is due of it. */
export function planActions(
  family: InspectionFamily,
  visit: Visit,
  start: (plan: Plan) => unknown,
): DocumentAction<Plan>[] {
  if (visit.isTransfer) return transferActions(family, visit)
  // Such items are accepted one by one.
  if (visit.taskItemIds.length && family.confrimTaskItem) return []

  const { pending, enable } = planStatusEnu
  // Whether the user decides on the plan itself only the backend can say.
  const [agree, refuse] = approvalActions<Plan>(pending, family.approveTask).map(action => ({
    ...action,
    when: isKnown,
  }))
  return [
    agree!,
    { title: '开始执行', states: [enable], run: start },
    refuse!,
    {
      title: '执行记录',
      states: [enable],
      run: plan => openPage(family.pages.records, handOn(family, visit, plan)),
    },
  ]
}
