import type * as record from './inspection'
import { get, nothing, post, put, type Address, type ById, type Id, type PageResult } from './operation'
import type { UploadedFile } from './types'
import type { ApprovalDecision } from './modules/approve'

/*
 * Check, patrol and preserve offer the same operations under paths of their own. What such an operation sends and
 * answers stands here once; the families add the address.
 */

export const planList = (enabled: Address, disabled: Address) =>
  get<PageResult<record.PlanRow>, record.PlanQuery>(({ status }) =>
    Number(status) === 14 ? disabled : enabled,
  )

export const assetPlans = (address: Address) =>
  get<PageResult<record.PlanRow>, record.AssetPlanQuery>(address)

export const planDetail = (address: Address) => get<record.InspectionPlan, ById>(address, { send: nothing })

export const planApproval = (address: Address) => put<void, ApprovalDecision>(address)

export const partPictures = (address: Address) => get<UploadedFile[], ById>(address, { send: nothing })

export const groupList = (address: Address) => get<record.PlanGroup[], record.GroupListQuery>(address)

export const groupDetail = (address: Address) => get<record.PlanGroupDetail, ById>(address)

export const groupItems = (address: Address) =>
  get<PageResult<record.PlanItem>, record.GroupItemQuery>(address)

/** Answers something truthy when a task of the plan, the bare argument, can be executed now. */
export const startCheck = (address: Address) => get<unknown, Id>(address)

export const pendingGroups = (address: Address) =>
  get<record.PendingGroup[], ById>(address, { send: nothing })

export const executeItems = (address: Address) =>
  post<record.ExecuteItemList, record.ExecuteItemQuery>(address)

export const taskItems = (address: Address) =>
  post<PageResult<record.TaskItem>, record.TaskItemQuery>(address)

export const taskItemDetail = (address: Address) => get<record.TaskItem, record.TaskItemDetailQuery>(address)

export const submission = (address: Address) => put<void, record.ItemSubmission>(address)

export const tempItems = (address: Address) => get<record.TempItemList, ById>(address, { send: nothing })

export const tempSubmission = (address: Address) => post<void, record.TempSubmission>(address)

export const transferRequest = (address: Address) => put<void, record.TransferRequest>(address)

export const transferDecision = (address: Address) => put<void, record.TransferDecision>(address)

export const executionRecords = (address: Address) =>
  get<PageResult<record.ExecutionRecord>, record.PlanRecordQuery>(address)

export const itemExecutions = (address: Address) =>
  get<PageResult<record.ItemExecution>, record.ExecutionQuery>(address)

export const abnormalHistory = (address: Address) =>
  post<PageResult<record.AbnormalTaskItem>, record.AbnormalHistoryQuery>(address)

export const assetTasks = (address: Address) => get<PageResult<record.InspectionTask>>(address)

export const taskDetail = (address: Address) => get<record.InspectionTask, ById>(address, { send: nothing })

export const workingTasks = (address: Address) => get<record.InspectionTask[]>(address)
