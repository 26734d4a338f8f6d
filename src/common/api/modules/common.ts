import { storage } from '@/platform/storage'
import type { MenuResource } from '@/store/modules/authStore'
import { get, nothing, post, quiet, type Id, type PageResult, type Paging } from '../operation'
import type { DeviceAsset } from './device'

export interface FaultConfig {
  /** Comma-separated names. */
  faultType?: string
  faultLevel?: string
  /** 1: one kind of order; 2: repair and maintenance orders are told apart. */
  splitFlag?: number
  /** 2: the device has to be scanned before a repair starts. */
  scanFlag?: number
}

/** The plan whose task is to be transferred. */
export type TransferReasonQuery = Partial<Record<'checkId' | 'patrolId' | 'preserveId', Id>>

export const getFaultConfig = get<FaultConfig>('/user/api/dictionary/query/fault')
export const getTransferReason = get<{ dicValue: string }[], TransferReasonQuery>(
  '/user/api/dictionary/query/code/index/transferReason',
)
/** Menu resources of the company system. */
export const getAppAuth = get<MenuResource[]>('/user/api/menuResource/query/list/current')

export interface AppVersion {
  latestVersion: string
  forceUpdate?: boolean
}

export interface AppVersionQuery {
  /** 2 on iOS, else 1. */
  appType: number
  /** The installed version. */
  appVersion: string
}

export const getAppVersion = get<AppVersion, AppVersionQuery>(
  '/user/api/appVersion/check/{appType}/{appVersion}',
  { send: nothing },
)
export const getAppLatestVersion = get<AppVersion, { type: string }>(
  '/user/api/dictionary/query/code/version',
)

/** A field that the company has added to its device records. */
export interface AssetField {
  fieldId: Id
  fieldName: string
  /** "organization": the value is the id of a department. */
  fieldType: string
}

export interface Department {
  id: Id
  parentId?: Id
  organId: Id
  organName: string
  children?: Department[]
}

export const getAssetFields = get<AssetField[]>('/device/api/assetField/query/list')
export const getDepartmentList = get<Department[]>('/organization/api/organization/query/list')

export interface ScheduledRepairman {
  repUserId: Id
  repUserName: string
  phone?: string
  organName?: string
  /** Field of expertise. */
  adeptDomain?: string
  /** Schedule state as shown, such as "未排班" or "派单已满". */
  state?: string
}

export interface Repairman {
  id: Id
  adeptDomain?: string
  repUserInfo?: {
    userId?: Id
    nickname?: string
    phone?: string
    organName?: string
    /** Orders in hand. */
    orderNum?: number | string
    /** 1 free, 2 has orders, 3 full. */
    workState?: number
  }
}

export interface RepairmanQuery extends Paging {
  nickname?: string
  /** Whether the repairman is on the work schedule now. */
  schedule?: boolean
  workState?: Id
}

export const getRepairmen = get<PageResult<ScheduledRepairman>, Paging & { repUserName?: string }>(
  '/repair/api/workSchedule/getScheduleUser',
)
export const getRepairmanList = get<PageResult<Repairman>, RepairmanQuery>(
  '/repair/api/workMan/app/query/page',
)

export type PendingCounts = Record<
  `toDoTask${'Check' | 'Patrol' | 'Preserve' | 'Repair'}` | 'toDoList',
  number
>

export const getPendingCounts = get<PendingCounts>('/backlog/app/api/to/do/task/statistic')
export const getDevicesCount = get<{ deviceNum?: number; monitorNum?: number }>(
  '/device/api/statistic/v2/devicesCount',
)
export const getWeekFaultCount = get<number>('/device/api/faultRecord/fault/count')
export const getOutRepairCount = get<number>('/out-repair/api/company/outRepairOrder/waitRepairCount')

/** A reported fault and the order that came of it. */
export interface FaultRecord {
  orderId: Id
  /** 6 in-house repair, 13 out-repair. */
  billType: number
  state: number
  deviceName: string
  assetNumber?: string
  /** Ids of the repair-type tree. */
  repairType?: Id[]
  faultType?: string
  faultDesc?: string
  createdTime?: string
  faultCreatedTime?: string
}

export interface FaultRecordQuery extends Paging {
  startTime?: string
  endTime?: string
  /** Comma-separated order states. */
  states?: string
  /** 1 newest first, 2 oldest first. */
  sortType?: number
}

export const getSevenDayFailureList = get<
  PageResult<FaultRecord>,
  FaultRecordQuery & { deviceName?: string }
>('/device/api/faultRecord/query/page/fault')
/** The faults that the signed-in user has reported. */
export const getMyFailureList = get<
  PageResult<FaultRecord>,
  FaultRecordQuery & { searchName?: string; reportUserId?: Id }
>('/device/api/faultRecord/query/page', {
  send: params => ({ reportUserId: storage.get<{ userId: Id }>('userInfo')?.userId, ...params }),
})

export interface WatchedDevice extends DeviceAsset {
  /** Warning level: 1 slight, 2 moderate, 3 serious. */
  assetStatus?: number
  /** 51 offline, 52 online. */
  onlineFlag?: number
  runState?: number
}

export type DeviceWatchQuery = Paging &
  Partial<
    Record<
      | 'runState'
      | 'onlineFlag'
      | 'assetStatus'
      | 'state'
      | 'monitorFlag'
      | 'monitorModes'
      | 'searchName'
      | 'organId',
      Id
    >
  >

export const getDeviceWatchList = get<PageResult<WatchedDevice>, DeviceWatchQuery>(
  '/device/api/deviceAsset/query/page',
)

/** A new id for a temporary patrol item that has none. */
export const getTempTaskId = get<Id>('/patrol/api/plan/uid', { send: nothing })
export const feedBack = post<void, { content: string }>('/system-backstage/api/company/feedback')

export interface ImageReview {
  serviceType: number
  endpoint: number
  directCall: number
  /** Addresses of the pictures. */
  resources: string[]
}

/** `fails` has the positions of the refused pictures as keys. */
export const postVerifyImage = post<{ fails?: Record<string, unknown> }, ImageReview>(
  '/system-backstage/api/scan/image',
  { header: quiet },
)
