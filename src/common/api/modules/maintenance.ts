/*
 * Binds the calls about repair orders to their server paths; the types from `repair` and `approve`
 * fix what most of them take and answer. The two lists answer pages of rows, while reading,
 * deleting or checking a single order goes by its id. Nothing here holds state or enforces a
 * sequence, so a caller has to ask `checkMaintenanceDate` itself before `startMaintenance`.
 */
import { del, get, nothing, post, put, type ById, type Id, type PageResult } from '../operation'
import type { ApprovalDecision } from './approve'
import type * as repair from './repair'

export const getMaintenanceList = get<PageResult<repair.RepairOrderRow>, repair.RepairOrderQuery>(
  '/repair/app/maintenance/query/page',
)
export const getDeviceMaintenanceList = get<PageResult<repair.RepairOrderRow>, repair.RepairRecordQuery>(
  '/repair/app/maintenance/record/query/page',
)
export const getMaintenanceDetail = get<repair.RepairOrder, ById>('/repair/api/maintenance/queryInfo/{id}', {
  send: nothing,
})
/**
 * Answers a `RepairDraft`, not the `RepairOrder` of `getMaintenanceDetail`; the paths differ only
 * in `query` against `queryInfo`.
 */
export const getBriefMaintenance = get<repair.RepairDraft, ById>('/repair/api/maintenance/query/{id}', {
  send: nothing,
})
/** Answers the id of the order, as `putMaintenance` does. */
export const postMaintenance = post<Id, repair.RepairOrderForm>('/repair/api/maintenance/save')
export const putMaintenance = put<Id, repair.RepairOrderForm>('/repair/api/maintenance/update', {
  header: { 'Content-Type': 'application/json' },
})
/**
 * The id goes into the path: 7 gives `/repair/api/maintenance/deleteById/7`.
 */
export const deleteMaintenance = del<void, ById>('/repair/api/maintenance/deleteById/{id}')
export const auditMaintenance = put<void, ApprovalDecision>('/repair/api/maintenance/audit')
export const assignMaintenanceman = post<void, repair.RepairAssignment>('/repair/api/maintenance/assign')
/** Answers true when the order can be started now. */
export const checkMaintenanceDate = get<unknown, ById>('/repair/app/maintenance/{id}/execute/check', {
  send: nothing,
})
export const startMaintenance = post<void, repair.RepairDeadline>('/repair/api/maintenance/receive')
/**
 * Takes the same `RepairDeadline` as `startMaintenance`, so type checking won't notice when the
 * two are swapped.
 */
export const alterMaintenanceTime = post<void, repair.RepairDeadline>('/repair/api/maintenance/alterTime')
export const applyMaintenanceParts = post<void, repair.SpareApplication>(
  '/repair/api/maintenance/applyProduct',
)
export const completeMaintenance = post<void, repair.CompletionForm>('/repair/api/maintenance/finish')
export const acceptMaintenance = post<void, repair.RepairCheck>('/repair/api/maintenance/check')
