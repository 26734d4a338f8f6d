import { del, get, nothing, post, put, type ById, type Id, type PageResult } from '../operation'
import type { ApprovalDecision } from './approve'
import type * as repair from './repair'

export const getMaintenanceList = get<PageResult<repair.RepairOrderRow>, repair.RepairOrderQuery>(
  'getMaintenanceListApi',
)
export const getDeviceMaintenanceList = get<PageResult<repair.RepairOrderRow>, repair.RepairRecordQuery>(
  'getDeviceMaintenanceListApi',
)
export const getMaintenanceDetail = get<repair.RepairOrder, ById>('getMaintenanceDetailApi', {
  send: nothing,
})
export const getBriefMaintenance = get<repair.RepairDraft, ById>('getBriefMaintenanceApi', { send: nothing })
/** Answers the id of the order, as `putMaintenance` does. */
export const postMaintenance = post<Id, repair.RepairOrderForm>('postMaintenanceApi')
export const putMaintenance = put<Id, repair.RepairOrderForm>('putMaintenanceApi', {
  header: { 'Content-Type': 'application/json' },
})
export const deleteMaintenance = del<void, ById>('deleteMaintenanceApi')
export const auditMaintenance = put<void, ApprovalDecision>('auditMaintenanceApi')
export const assignMaintenanceman = post<void, repair.RepairAssignment>('assignMaintenancemanApi')
/** Answers true when the order can be started now. */
export const checkMaintenanceDate = get<unknown, ById>('checkMaintenanceDateApi', { send: nothing })
export const startMaintenance = post<void, repair.RepairDeadline>('startMaintenanceApi')
export const alterMaintenanceTime = post<void, repair.RepairDeadline>('alterMaintenanceTimeApi')
export const applyMaintenanceParts = post<void, repair.SpareApplication>('applyMaintenancePartsApi')
export const completeMaintenance = post<void, repair.CompletionForm>('completeMaintenanceApi')
export const acceptMaintenance = post<void, repair.RepairCheck>('acceptMaintenanceApi')
