import {
  get,
  namedGet,
  nothing,
  post,
  put,
  type ById,
  type Id,
  type PageResult,
  type Paging,
} from '../operation'
import type { ApprovalDecision } from './approve'

/** The ledger record of a device. Its `id` is the ledger's; orders, plans and records name it by `assetId`. */
export interface DeviceAsset {
  id: Id
  assetId: Id
  deviceName: string
  assetNumber: string
  /** `deviceStatusEnu` */
  state: number
  /** Department that uses the device. */
  organId?: Id
  organName?: string
  assetCode?: string
  deviceTypeId?: Id
  deviceType?: string
  typeName?: string
  deviceClass?: string
  deviceModel?: string
  /** Numerical control system. */
  controlSystem?: string
  controlSystemIdStr?: string
  /** Manufacturer. */
  equFactory?: string
  equFactoryIdStr?: string
  /** The manufacturer's product that the device is, and who built it; −1: none. */
  mftrAssetId?: Id
  mftrCompanyName?: string
  /** The warranty has ended. */
  beyond?: boolean
  /** 0: outside providers don't repair it. */
  repairEnable?: number
  factoryNumber?: string
  /** When the device went into production. */
  productDate?: string
  /** Service life in years. */
  userYears?: number
  responsible?: string
  /** Address of the main picture. */
  drawPath?: string
  createdTime?: string
  /** JSON text of an object from extension field to value. */
  extra?: string
}

export interface DeviceQuery extends Paging {
  state?: Id
  searchName?: string
  xfields?: string
  xorders?: string
  [filter: string]: unknown
}

export const getDeviceList = get<PageResult<DeviceAsset>, DeviceQuery>('/device/api/deviceAsset/query/page')
export const getDeviceInfo = get<DeviceAsset, ById>('/device/api/deviceAsset/query/{id}')
/** `id`: the asset id. */
export const getAssetInfo = get<DeviceAsset, ById>('/device/api/deviceAsset/query/serviceId/{id}', {
  send: nothing,
})
export const getDeviceIdByAssetId = get<Id, Id>('/device/api/deviceAsset/queryId/{arg}')
export const approveDevice = put<void, ApprovalDecision>('/device/api/deviceAsset/audit')

/** `switchFlag`: 1 the device goes to work, 0 it stops. */
export const switchWorkRecord = post<void, { assetId: Id; switchFlag: number }>('/device/api/switchRecord')

/** Work done on a device under a check, patrol or preserve plan. */
export interface PlanWorkRecord {
  id: Id
  planId: Id
  planName: string
  /** Who did it. */
  membName?: string
  /** 19 standard plan, else an advanced one. */
  mode?: number
}

export interface DeviceOutRepairRecord {
  id: Id
  assetId: Id
  repNumber: string
  /** Ids of the repair-type tree. */
  repairType?: Id[]
  faultDesc?: string
  createdTime: string
  /** Repair deadline. */
  repExpEndTime?: string
}

export interface DeviceRecordQuery extends Paging {
  assetId: Id
  searchName?: string
  startTime?: string
  endTime?: string
  /** Comma-separated order states. */
  states?: string
}

export const getDeviceOutRepairRecordList = get<PageResult<DeviceOutRepairRecord>, DeviceRecordQuery>(
  '/out-repair/app/repair/record/query/page',
)

/** Durations, rates and times are texts ready for display. */
export interface MonitorInfo {
  /** State of each meter: 1 online, 2 offline, else not connected. */
  currentFlag?: number
  vibrationFlag?: number
  cncFlag?: number
  runState?: number
  idleDuration?: string
  workDuration?: string
  stopDuration?: string
  faultRate?: string
  /** Mean time between failures. */
  mtbf?: string
  /** Mean time to repair. */
  mttr?: string
}

export const getMonitorInfo = get<MonitorInfo, ById>('/device/api/monitor/statistic/{id}', { send: nothing })

/** A spare that was replaced on a device. */
export interface ReplacementRecord {
  id: Id
  remarks?: string
  productName?: string
  modelType?: string
  productNum?: number | string
  operationTime?: string
  /** The order that it belongs to. */
  repairOrderId?: Id
  /** 0 an order to an outside provider, 1 an in-house order. */
  repairOrderType?: number
}

export interface ReplacementQuery extends Paging {
  assetId: Id
  /** The company. */
  companyTenantId: Id
  startOperationTime: string
  endOperationTime: string
}

export const productRecords = namedGet<PageResult<ReplacementRecord>, ReplacementQuery>(
  '/device/api/productRecord/query/page',
)
