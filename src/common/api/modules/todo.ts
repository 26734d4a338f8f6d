import { get, post, quiet, type Id, type PageResult, type Paging } from '../operation'

/** A task that waits for the user: an inspection or a repair. */
export interface TodoTask {
  taskId: Id
  /** Bill type of `billTypeEnu`. */
  typeId: number
  state?: number
  repNumber?: string
  assetId?: Id
  extJson?: {
    deviceName?: string
    planName?: string
    assetId?: Id
    planId?: Id
    assetNumber?: string
    /** Fault description. */
    desc?: string
    /** Repair deadline. */
    dueTime?: string
    /** Items still to do. */
    planItem?: number
  }
}

export interface TodoTaskQuery extends Paging {
  typeId?: Id
  taskId?: Id
  assetId?: Id
  xorders?: string
  xfields?: string
}

/** A decision that waits for the user in the company system. */
export interface TodoApproval {
  /** The document to decide on. */
  toDoId: Id
  toDoListId: Id
  /** Bill type of `billTypeEnu`. */
  typeId: number
  /** What is pending, by `pendingTypeEnu`. */
  state: number
  createdTime: string
  createdBy?: string
  repNumber?: string
  extJson?: {
    taskId?: Id
    deviceName?: string
    assetNumber?: string
    mftrDeviceName?: string
    mftrAssetNumber?: string
    planName?: string
    organName?: string
    companyName?: string
    faultDesc?: string
    helpReason?: string
    totalPrice?: number
    /** Number of a stock document. */
    orderNum?: string
    applicant?: string
    applicantId?: Id
    applicationTime?: string
    reportTime?: string
    repExpEndTime?: string
    createdTime?: string
    createdBy?: string
    responsible?: string
    taskItemIds?: Id[]
    orderType?: Id
  }
}

export interface TodoApprovalQuery extends Paging {
  toDoId?: Id
  typeId?: Id
  /** Comma-separated bill types; empty for all. */
  typeIds?: string
  xfields?: string
  xorders?: string
}

export const getPendingTask = get<PageResult<TodoTask>, TodoTaskQuery>(
  '/backlog/app/api/to/do/task/query/page',
)
export const getApproveTask = get<PageResult<TodoApproval>, TodoApprovalQuery>(
  '/backlog/app/api/to/do/list/query/page',
)

type CompanyTodoGroup = 'All' | 'DeviceRepair' | 'CheckPatrolPreserve' | 'ManufacturerAsset'
type AdminTodoGroup = 'All' | 'Purchase' | 'Stock' | 'RepairAssistant'

export const getTodoListStatistic = get<Record<`toDoList${CompanyTodoGroup}`, number>>(
  '/backlog/app/api/to/do/list/statistic',
)
export const getTodoApproveListStatistic = get<
  Record<`toDoList${AdminTodoGroup}`, number>,
  { typeIds?: string }
>('/backlog/app/api/to/do/list/statistic/scope')

/** What became of the tasks of one bill type. */
export interface TaskStatistics {
  billType: number
  allNum: number
  completeNum: number
  abnormalNum: number
  timeOutNum: number
  timeOutCompleteNum: number
  finishPasses: number
  finishUnpasses: number
  unfinishPasses: number
  /** Plans that are in use, and those that are not; orders have none. */
  planStartNum?: number
  planStopNum?: number
}

export interface TaskStatisticsQuery {
  startTime: string
  endTime: string
  /** Whose tasks count: 1 those of assets, 2 those of users. */
  queryType: number
  assetOrUsers: Id[]
  organIds: Id[]
}

export interface FaultQuery {
  startTime: string
  endTime: string
  assetIds: Id[]
}

export const getSummaryList = post<TaskStatistics[], TaskStatisticsQuery>(
  '/composition/statistics/maintenanceTaskData',
  { header: quiet },
)
export const getFaultLevelSummary = post<{ faultNums?: { faultLevel: string; num: number }[] }, FaultQuery>(
  '/repair/api/repairCount/faultLevel',
  { header: quiet },
)
export const getFaultTypeSummary = post<{ faultNums?: { faultType: string; num: number }[] }, FaultQuery>(
  '/repair/api/repairCount/faultType',
  { header: quiet },
)
