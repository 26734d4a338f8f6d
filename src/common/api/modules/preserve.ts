import type * as record from '../inspection'
import * as inspection from '../inspectionOperations'
import { get, post, type ById, type Id, type PageResult, type Paging } from '../operation'

export const getPreserveList = get<PageResult<record.PlanRow>, record.PreservePlanQuery>('getPreserveListApi')
export const getAstPreserveList = get<PageResult<record.PlanRow>, record.PreservePlanQuery>(
  'getAstPreserveListApi',
)
export const getPreserveDetail = get<record.PreservePlan, ById>('getPreserveDetailApi')
export const approvePreserveTask = inspection.planApproval('approvePreserveTaskApi')
export const getPreserveProPartImg = inspection.partPictures('/preserve/api/preserve/{id}/part/pictures')
export const getPreserveGroupList = inspection.groupList('getPreserveGroupListApi')
export const getPreserveGroupDetail = inspection.groupDetail('getPreserveGroupDetailApi')
export const getPreservePlanItemList = get<PageResult<record.PlanItem>, record.PreserveGroupItemQuery>(
  'getPreservePlanItemListApi',
)

/** Answers something truthy when a task of the plan, the bare argument, can be executed now. */
export const preserveVerification = post<unknown, Id>('preserveVerificationApi')
export const getPreservePendingGroups = inspection.pendingGroups('getPreservePendingGroupsApi')
export const getPreserveProList = inspection.executeItems('getPreserveProListApi')
/** `id`: the item's own, not its `taskItemId`. */
export const getPreserveProDetail = get<record.PreserveTaskItem, ById>('getPreserveProDetailApi')
export const submitPreservePro = post<void, record.PreserveSubmission>('submitPreserveProApi')
/** `id`: the group. */
export const getTempPreserveList = inspection.tempItems('getTempPreserveListApi')
export const submitTempPreservePro = inspection.tempSubmission('submitTempPreserveProApi')
export const transferPreserveTask = post<void, record.TransferRequest>('transferPreserveTaskApi')
export const approveTransferPreserve = post<void, record.TransferDecision>('approveTransferPreserveApi')
/** Answers a number above 0 when the whole task is thereby accepted. */
export const confrimPreserveTaskItem = post<number, record.PreserveAcceptance>('confrimPreserveTaskItemApi')

export const getPreserveRecordList = inspection.executionRecords('getPreserveRecordListApi')
/** The items of a to-do, or the executions of one item. */
export const getPreserveTaskItemList = post<
  PageResult<record.PreserveExecution>,
  record.TaskItemQuery | record.ExecutionQuery
>('getPreserveTaskItemListApi')
export const getAbnormalPreserveList = get<PageResult<record.AbnormalTaskItem>, Paging & { assetId: Id }>(
  'getAbnormalPreserveListApi',
)
export const getPreserveTaskItem = get<record.PreserveTaskItem, record.TaskItemDetailQuery>(
  'getPreserveTaskItemApi',
)
export const getPreserveTaskWorkingList = inspection.workingTasks('getPreserveTaskWorkingListApi')
export const getPreserveTaskDetail = inspection.taskDetail('getPreserveTaskDetailApi')
