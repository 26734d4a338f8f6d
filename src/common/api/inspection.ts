import type { Id, Paging } from './operation'
import type { UploadedFile } from './types'

/*
 * Records of the recurring inspections. Check and patrol share them; where preserve differs, its variant says how.
 * States and results are the codes of `planStatusEnu`, `taskItemStatusEnu` and `taskItemResultEnu`.
 */

/** What is inspected and how. */
export interface InspectionPoint {
  part: string
  content: string
  standard: string
  method: string
}

/** A row of a plan list. */
export interface PlanRow {
  id: Id
  planId: Id
  planName: string
  assetId: Id
  deviceName: string
  assetNumber: string
}

export interface PlanMember {
  userId?: Id
  realName?: string
  nickname?: string
  headUrl?: string
  phone?: string
  /** Score of the member. */
  total?: number
  repUserType?: Id[]
  /** 1: shown highlighted. */
  type?: number
}

export interface PlanGroup {
  planGroupId: Id
  planGroupName: string
  /** Number of items. */
  itemSum: number
  planId?: Id
}

interface Plan {
  id: Id
  planId: Id
  planName: string
  /** 0 personal: `userInfos` names the members; 1 a department. */
  membType: number
  userInfos?: PlanMember[]
  planGroups: PlanGroup[]
}

interface PlanDevice {
  useOrganId: Id
  useOrganName?: string
  drawPath?: string
  deviceName: string
  assetNumber: string
}

export interface InspectionPlan extends Plan {
  state: number
  /** Department of a department plan. */
  organName?: string
  planRefDevice?: PlanDevice
}

export interface PreservePlan extends Plan, PlanDevice {
  planState: number
  /** Department of a department plan. */
  membName?: string
}

/** One run of a group: whether month and day count depends on the period type. */
interface DailyTimeConfig {
  month?: number
  day?: number
  hour: number
  minute: number
}

/** A group with its schedule. */
export interface PlanGroupDetail {
  planGroupName: string
  /** 0 daily, 1 regular. */
  planPeriodType: number
  /** Window of a regular group. */
  regularStartTime?: string
  regularEndTime?: string
  dailyStartTime?: string
  dailyPeriod?: number
  /** Unit of `dailyPeriod`: 0 day, 1 week, 2 month, 3 quarter, 4 year. */
  dailyPeriodType?: number
  /** Runs in each period. */
  dailyFrequency?: number
  enableDetailedConfig?: boolean | number
  dailyTimeConfigs?: DailyTimeConfig[]
  /** Comma-separated weekdays without a run, 1 Sunday to 7 Saturday. */
  dailySkipDays?: string
  /** Hours that a task stays valid. */
  dailyDuration?: number
  /** Preserve only: 0 to 6, named by `coverPreserveType`. */
  preserveType?: number
}

/** A group that has items waiting. */
export interface PendingGroup {
  /** Goes on to the execution page as `planItemId`. */
  id: Id
  planGroupId: Id
  planGroupName: string
  taskItemCount: number
}

/** Photo and video: 0 none, 1 optional, 2 required. */
interface MediaDemand {
  upPicFlag: number
  upVideoFlag: number
}

export interface PlanItem extends InspectionPoint, MediaDemand {}

export interface ItemDevice {
  assetId: Id
  drawPath?: string
  deviceName: string
  assetNumber: string
}

/** A place on a device where vibration is measured. */
export interface CollectPoint {
  collectorName: string
  collectorId: Id
  /** Main axis. */
  mainDoa?: string
  collectorTypeId: string
  /** Sampling frequency with unit, such as "416Hz". */
  rate: string
  /** Number of measurements. */
  times: number
}

/** What a person sees while executing an item. */
interface ExecutableItem extends PlanItem {
  planItemId: Id
  assetId: Id
  /** Address of the operation diagram. */
  schematic?: string
  /** Abnormal reason and remark on a normal result: 0 required, 1 optional, 2 hidden. */
  reasonRule: number
  remarkRule: number
}

/** One item of a task. */
export interface TaskItem extends ExecutableItem {
  taskItemId: Id
  id: Id
  dueEndTime?: string
  itemState: number
  resultState: number
  /** The abnormal reason, or the remark on a normal result. */
  annotation?: string
  userName?: string
  picList?: UploadedFile[]
  videoList?: UploadedFile[]
  /** Patrol only; an item with points demands a vibration measurement. */
  deviceCollectors?: CollectPoint[]
  /** When asked for with `deviceInfo`. */
  deviceInfo?: ItemDevice
  realEndTime?: string
}

export interface PreserveTaskItem extends TaskItem {
  /** Address of the part's picture. */
  picture?: string
  updateTime?: string
  finishTime?: string
  /** Users who may accept the executed item: a list of ids, or a text with commas between them. */
  approveMan?: Id[] | string
  /** Media of an executed item. */
  pic?: UploadedFile
  video?: UploadedFile
}

/** A task with all its items. */
export interface InspectionTask {
  id: Id
  /** `taskStateEnu` */
  taskState: number
  taskCreatedTime: string
}

/** The items of a pending group, in the order of execution. */
export interface ExecuteItemList {
  taskItems?: Pick<TaskItem, 'taskItemId' | 'id' | 'resultState'>[]
  enableTransfer: boolean
  repairEnable?: boolean | number
  /** Check only: the checks feed the device's shift records, unless monitoring does. */
  checkLinkage?: boolean | number
  monitorFlag?: boolean | number
}

export interface TempItemList extends Pick<ExecuteItemList, 'checkLinkage' | 'monitorFlag'> {
  tempPlanItems: (ExecutableItem & { taskItemId?: Id })[]
}

/** An item that has been executed at least once. */
export interface ExecutionRecord extends InspectionPoint {
  itemId: Id
}

interface Execution {
  taskItemId: Id
  planGroupName: string
  dueStartTime: string
  userName?: string
  itemState: number
  resultState: number
}

/** One execution of an item. */
export interface ItemExecution extends Execution {
  executeResult?: string
  actFinishTime?: string
  /** Minutes. */
  taskUsedTime?: number
  picList?: UploadedFile[]
  videoList?: UploadedFile[]
}

export interface PreserveExecution extends PreserveTaskItem, Execution {
  /** Minutes. */
  usedTime?: number
}

/** An abnormal item in the history of a device. */
export interface AbnormalTaskItem {
  id: Id
  part: string
  annotation?: string
  /** Preserve says `finishTime`. */
  actFinishTime?: string
  finishTime?: string
  pic?: UploadedFile
  video?: UploadedFile
}

export interface PlanQuery extends Paging {
  /** Plan state: 13 enabled, 14 disabled. */
  status?: Id
}

export interface AssetPlanQuery extends Paging {
  assetId: Id
  state: number
}

/** Preserve has one list for both states and for the plans of an asset. */
export interface PreservePlanQuery extends Paging {
  planState: Id
  assetId?: Id
}

export interface GroupItemQuery extends Paging {
  id: Id
  planGroupId: Id
}

export interface PreserveGroupItemQuery extends Paging {
  planId: Id
  planGroupId: Id
}

/** The items that a to-do is about. */
export interface TaskItemQuery extends Paging {
  id: Id
  taskItemIds: Id[]
  /** Preserve only: deleted items too. */
  showDel?: boolean
}

export interface PlanRecordQuery extends Paging {
  id: Id
  /** Preserve only: deleted items too. */
  showDel?: boolean
}

export interface ExecutionQuery extends Paging {
  itemId: Id
  planId: Id
  /** Preserve only: deleted items too. */
  showDel?: boolean
}

export interface AbnormalHistoryQuery extends Paging {
  data: { assetId: Id; resultState: number; sorts: { column: string; asc: boolean }[] }
}

export interface PreserveHistoryQuery extends Paging {
  assetId: Id
}

export interface GroupListQuery {
  planId: Id
  app: true
}

/** Asks for a pending group's items: all of them, or those of an earlier answer. */
export interface ExecuteItemQuery {
  id: Id
  taskItemIds: Id[]
}

export interface TaskItemDetailQuery {
  id: Id
  deviceInfo?: boolean
}

export interface TransferRequest {
  id: Id
  planGroupId: Id
  transferReason: string
}

/** Agrees to a transfer and names the new executor, or refuses it. */
export interface TransferDecision {
  id: Id
  userId: Id
  approveStatus: number
  applicantId: Id
  toDoListId: Id
  ids?: Id[]
  taskItemIds?: Id[]
}

interface ItemResult {
  annotation: string
  picList?: UploadedFile[]
  videoList?: UploadedFile[]
}

export interface ItemSubmission extends ItemResult {
  /** The plan. */
  id: Id
  taskItemId: Id
  resultState: number
  /** No other item is open. */
  finish: boolean
}

export interface PreserveSubmission extends ItemResult {
  /** The item. */
  id: Id
  result: number
  finish: boolean
}

/** Accepts an executed preserve item (0) or calls it unqualified (1). */
export interface PreserveAcceptance {
  id: Id
  result: number
  toDoListId?: Id
}

export interface TempSubmission extends ItemResult {
  planItemId: Id
  taskItemId?: Id
  resultState: number
}
