import { get, nothing, put, type ById, type Id } from '../operation'
import type { ApprovalDecision } from './approve'

/** The plan to have a measuring device verified. */
export interface VerificationPlan {
  id: Id
  planName: string
  description?: string
  /** `verificationStatusEnu` */
  planState: number
  regularStartTime: string
  regularEndTime?: string
  /** The signed-in user may act on the plan. */
  executeFlag?: boolean
  useOrganId: Id
  useOrganName?: string
  drawPath?: string
  deviceName: string
  assetNumber: string
  /** The verification officer. */
  empno?: string
  membName?: string
  phone?: string
  organName?: string
  positionsName?: string
}

export const getVerificationDetail = get<VerificationPlan, ById>('/verification/api/verifyPlan/query/{id}', {
  send: nothing,
})
export const approveVerification = put<void, ApprovalDecision>('/verification/api/verifyPlan/audit')
