import * as api from '@/common/api'
import { useLoginStore } from '@/store/modules/loginStore'

/** Where a bill model lists the users of each role. */
const roleLists = {
  approve: 'approveUser',
  Hang: 'approveMan',
  preserve: 'preserveMan',
  check: 'checkMan',
  distribution: 'disMan',
} as const satisfies Record<string, keyof api.BillModel>

/** Stands for the organisation of a document that belongs to none. */
const noOrganisation = -1

interface ApproverQuery {
  billType: api.Id
  /** The organisation that owns or uses the document. */
  organId?: api.Id
  id: api.Id
  /** Left out where nobody has anything to decide. */
  authType?: keyof typeof roleLists
}

/** Tells whether the user may act on a document in a role, and names the flow's task that a decision settles. */
export const getBillModel = async ({ authType, organId = noOrganisation, ...bill }: ApproverQuery) => {
  const model = await api.getBillModel({ ...bill, organId })
  const userId = String(useLoginStore().userInfo.userId)
  const isListed = (role: keyof typeof roleLists) =>
    Boolean(model?.[roleLists[role]]?.some(id => String(id) === userId))
  return {
    // Who may distribute an order is decided by who sees it.
    isApproveman: authType === 'distribution' ? Boolean(model) : Boolean(authType && isListed(authType)),
    /** Whether he accepts what was done in maintenance. */
    isComfrimman: isListed('preserve'),
    pendingTaskId: model?.taskId ?? '',
  }
}
