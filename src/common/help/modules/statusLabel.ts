import {
  companyStateMap,
  deviceStateMap,
  maintainStateMap,
  outRepairStateMap,
  planStateMap,
  purchaseStateMap,
  repairStateMap,
  sparepartStateMap,
  sparepartStockStateMap,
  taskItemResultMap,
  taskItemStateMap,
  verificationStateMap,
  type StateCode,
  type StatusLabel,
} from '@/common/constant'
import { calculateRemainTime } from '@/common/utils'

/* The badge of a document by its state; the tables lie in `constant`. */

export const formatTaskItemStatus = taskItemStateMap.label
export const coverTaskItemResult = taskItemResultMap.label
export const coverDeviceStatus = deviceStateMap.label
export const coverVerificatonStatus = verificationStateMap.label
export const formatPlanStatus = planStateMap.label
export const coverSparepartStatus = sparepartStateMap.label
export const coverSparepartStockStatus = sparepartStockStateMap.label
export const coverRepairStatus = repairStateMap.label
export const coverMaintainStatus = maintainStateMap.label
export const coverCompanyState = companyStateMap.label

const isCode = (state: StateCode, code: number) => String(state) === String(code)

/** The records of an item keep quiet about what was cancelled. */
export const coverItemStatus = (state: StateCode) =>
  isCode(state, taskItemStateMap.codes.cancel) ? undefined : taskItemStateMap.label(state)

/** An order that hangs shows its reason instead of a badge. */
export const coverOutRepairStatus = (state: StateCode) =>
  isCode(state, outRepairStateMap.codes.hang) ? undefined : outRepairStateMap.label(state)

/** The company that has asked for a purchase hears nothing of the platform's second approval. */
export const coverPurchaseStatus = (state: StateCode) =>
  isCode(state, purchaseStateMap.codes.reauditing) ? undefined : purchaseStateMap.label(state)

/** The mark of a document that is late: "逾期 1天2小时". */
export const overdueLabel = (milliseconds: number): StatusLabel => ({
  title: `逾期 ${calculateRemainTime(milliseconds, 'hour')}`,
  tone: 'rust',
})
