import type * as record from '../inspection'
import { get, nothing, post, put, quiet, type ById, type Id, type PageResult, type Path } from '../operation'
import type { UploadedFile } from '../types'
import type { ApprovalDecision } from './approve'
import type { DeviceRecordQuery, PlanWorkRecord } from './device'

/*
 * The server operations of check, patrol and preserve: `api.inspections.check.getProList(…)`. What all families can do
 * has the same name in each, also where preserve sends and answers something else.
 */

/** Where the paths of a family begin. */
interface Beginnings {
  /** Of plans and groups as they were set up. */
  plan: Path
  /** Of what is due of a plan. */
  due: Path
  /** Of what a worker executes. */
  execution: Path
}

/** The operations that all families offer alike. */
/* @__NO_SIDE_EFFECTS__ */
function sharedOperations({ plan, due, execution }: Beginnings) {
  return {
    approveTask: put<void, ApprovalDecision>(`${plan}/audit`),
    getGroupList: get<record.PlanGroup[], record.GroupListQuery>(`${plan}/group/query/list/{planId}`),
    getGroupDetail: get<record.PlanGroupDetail, ById>(`${plan}/group/detail/{id}`),

    getPendingGroups: get<record.PendingGroup[], ById>(`${due}/{id}/query/execute/groups`, {
      send: nothing,
      // To-dos ask for it, too, and cover nothing by themselves.
      header: { showLoading: true },
    }),
    getProList: post<record.ExecuteItemList, record.ExecuteItemQuery>(
      `${due}/group/{id}/query/execute/detail/list`,
      { header: quiet },
    ),
    getRecordList: get<PageResult<record.ExecutionRecord>, record.PlanRecordQuery>(
      `${due}/{id}/execute/record/query/page`,
    ),

    /** `id`: the group; check wants the plan before it, joined by "/". */
    getTempList: get<record.TempItemList, ById>(`${execution}/{+id}/query/execute/temp/detail/list`, {
      send: nothing,
    }),
    submitTempPro: post<void, record.TempSubmission>(`${execution}/execute/temp`),
  }
}

/** What check and patrol offer alike. `records` begins the paths of what has become of their plans. */
/* @__NO_SIDE_EFFECTS__ */
function operations(plans: Path, records: Path) {
  return {
    ...sharedOperations({ plan: `${records}/plan`, due: plans, execution: plans }),

    getEnableList: get<PageResult<record.PlanRow>, record.PlanQuery>(`${plans}/state/start/query/page`),
    getDisableList: get<PageResult<record.PlanRow>, record.PlanQuery>(`${plans}/state/stop/query/page`),
    /** The plans of a device. */
    getAstList: get<PageResult<record.PlanRow>, record.AssetPlanQuery>(`${records}/plan/query/page`),
    getDetail: get<record.InspectionPlan, ById>(`${plans}/query/detail/{id}`, { send: nothing }),
    getProPartImg: get<UploadedFile[], ById>(`${plans}/{id}/part/pictures`, { send: nothing }),
    getItemList: get<PageResult<record.PlanItem>, record.GroupItemQuery>(`${plans}/{id}/item/query/page`),

    /** Answers something truthy when a task of the plan, the bare argument, can be executed now. */
    verification: get<unknown, Id>(`${plans}/{arg}/execute/check`),
    submitPro: put<void, record.ItemSubmission>(`${plans}/execute`),
    transferTask: put<void, record.TransferRequest>(`${plans}/apply/transfer`),

    /** The items that a to-do is about. */
    getTaskList: post<PageResult<record.TaskItem>, record.TaskItemQuery>(
      `${records}/task/item/query/page/detail`,
      { header: quiet },
    ),
    /** The executions of one item. */
    getRecordDetailList: get<PageResult<record.ItemExecution>, record.ExecutionQuery>(
      `${records}/plan/record/task/query/page`,
    ),
    /** The abnormal items in the history of a device. */
    getTaskHisList: post<PageResult<record.AbnormalTaskItem>, record.AbnormalHistoryQuery>(
      `${records}/task/item/history/record/query/page`,
      { header: quiet },
    ),
    /** The plans under which a device has been inspected. */
    getDeviceRecordList: get<PageResult<PlanWorkRecord>, DeviceRecordQuery>(
      `${records}/plan/record/query/page`,
    ),
    /** The tasks of a device. */
    getDeviceList: get<PageResult<record.InspectionTask>>(`${records}/task/query/page`),
    getTaskDetail: get<record.InspectionTask, ById>(`${records}/task/query/{id}`, { send: nothing }),
  }
}

const check = {
  ...operations('/check/api/check', '/check/api/check'),
  getProDetail: get<record.TaskItem, record.TaskItemDetailQuery>(
    '/check/api/check/task/query/execute/detail/{id}',
  ),
  approveTransfer: put<void, record.TransferDecision>('/check/api/check/transfer/audit'),
}

const patrol = {
  ...operations('/patrol/api/plan', '/patrol/api/patrol'),
  getProDetail: get<record.TaskItem, record.TaskItemDetailQuery>('/patrol/api/task/item/query/detail/{id}'),
  approveTransfer: put<void, record.TransferDecision>('/patrol/api/plan/transfer'),
  getTaskWorkingList: get<record.InspectionTask[]>('/patrol/api/patrol/task/query/list/working'),
}

const preserve = {
  ...sharedOperations({
    plan: '/preserve/api/preservePlan',
    due: '/preserve/api/preservePlan',
    execution: '/preserve/api/preserveTaskItem',
  }),

  getList: get<PageResult<record.PlanRow>, record.PreservePlanQuery>(
    '/preserve/api/preservePlan/query/page/executed',
  ),
  getAstList: get<PageResult<record.PlanRow>, record.PreservePlanQuery>(
    '/preserve/api/preservePlan/query/page',
  ),
  getDetail: get<record.PreservePlan, ById>('/preserve/api/preservePlan/query/{id}'),
  getProPartImg: get<UploadedFile[], ById>('/preserve/api/preserve/{id}/part/pictures', { send: nothing }),
  getItemList: get<PageResult<record.PlanItem>, record.PreserveGroupItemQuery>(
    '/preserve/api/preservePlanItem/query/page',
  ),

  verification: post<unknown, Id>('/preserve/api/preservePlan/execute/{arg}', { header: quiet }),
  /** `id`: the item's own, not its `taskItemId`. */
  getProDetail: get<record.PreserveTaskItem, ById>('/preserve/api/preserveTaskItem/query/{id}'),
  getTaskItem: get<record.PreserveTaskItem, record.TaskItemDetailQuery>(
    '/preserve/api/preserveTaskItem/query/taskItemId/{id}',
  ),
  submitPro: post<void, record.PreserveSubmission>('/preserve/api/preserveTaskItem/execute'),
  /** Answers a number above 0 when the whole task is thereby accepted. */
  confrimTaskItem: post<number, record.PreserveAcceptance>('/preserve/api/preserveTaskItem/confirm'),
  transferTask: post<void, record.TransferRequest>('/preserve/api/preservePlan/applyTransfer'),
  approveTransfer: post<void, record.TransferDecision>('/preserve/api/preservePlan/transfer'),

  /** The items of a to-do, or the executions of one item. */
  getTaskList: post<PageResult<record.PreserveExecution>, record.TaskItemQuery | record.ExecutionQuery>(
    '/preserve/api/preserveTaskItem/query/page/detail',
    { header: quiet },
  ),
  getTaskHisList: get<PageResult<record.AbnormalTaskItem>, record.PreserveHistoryQuery>(
    '/preserve/api/preserveTaskItem/query/page/error/{assetId}',
  ),
  getDeviceRecordList: get<PageResult<PlanWorkRecord>, DeviceRecordQuery>(
    '/preserve/api/preservePlan/query/page/record',
  ),
  getTaskWorkingList: get<record.InspectionTask[]>('/preserve/api/preserveTask/query/list/working'),
  getTaskDetail: get<record.InspectionTask, ById>('/preserve/api/preserveTask/query/{id}', { send: nothing }),
}

export const inspections = { check, patrol, preserve }
