import {
  get,
  nothing,
  post,
  put,
  quiet,
  type ById,
  type Id,
  type PageResult,
  type Paging,
} from '../operation'

/** An open warning of a device. */
export interface DeviceWarning {
  /** The device in the ledger. */
  id: Id
  assetId: Id
  deviceName: string
  organName?: string
  /** Who warns: 1 a vibration collector, 2 a current meter, 3 the CNC. */
  type: number
  taskItemId: Id
  collectorId: Id
  collectorName: string
  collectorTypeId?: string
  /** Warning level: 1 slight, 2 moderate, 3 serious. */
  collectorStatus?: number
  runState?: number
  faultInfo?: string
  date: string
}

/** The open warnings, and how many devices stand at each level. */
export interface WarnOverview {
  records?: DeviceWarning[]
  slight: number
  mid: number
  serious: number
}

/** Empty or absent for all companies. */
interface Scope {
  organId?: Id
}

export const getDevWarnInfo = get<WarnOverview, Scope>('/device/api/deviceAsset/query/warnInfo')
/** Numbers of devices by run state; 51: offline. */
export const getMonitorTotal = get<Partial<Record<42 | 43 | 44 | 45 | 51, number>>, Scope>(
  '/device/api/deviceAsset/query/monitor/total',
)
/** The organisations that can be a scope. */
export const getWorkShop = get<{ organId: Id; organName: string }[]>(
  '/device/api/deviceAsset/query/workShop/list',
)

/** Warnings of each level on each day of `axis`. */
export interface WarnTrend {
  axis: string[]
  slight: number[]
  mid: number[]
  serious: number[]
}

export interface TopDevice {
  deviceName: string
  organName?: string
  /** Number of warnings. */
  warnTime: number
}

export interface WarnPeriod extends Scope {
  startDate?: string
  endDate?: string
  /** The park administration asks for all its companies. */
  backstage?: boolean
}

export const getWarnTrend = get<WarnTrend, WarnPeriod>('/device/api/deviceAsset/warnTrend')
export const getDeviceTop = get<TopDevice[], WarnPeriod>('/device/api/deviceAsset/top')

export interface WarnHandling {
  taskItemId: Id
  assetId: Id
  collectorId: Id
  /** 1 ignored, 2 reported for repair. */
  operationStatus: number
}

export const ignoreWarn = put<void, WarnHandling>('/device/api/deviceAsset/warn/ignore')

/** The warning level of a device and of each place on it that is monitored. */
export interface AssetWarnState {
  assetStatus?: number
  date?: string
  collectorList?: Pick<
    DeviceWarning,
    'collectorId' | 'collectorName' | 'collectorTypeId' | 'collectorStatus'
  >[]
}

export interface CollectorWarnRecord {
  /** The collection run. */
  taskItemId: Id
  gatherDate: string
  /** 0 patrol, 1 fixed, 2 current and voltage, 3 CNC. */
  collectionType: number
  collectorStatus?: number
  faultRecord?: string
}

/** `id`: the asset id. */
export const getWarnInfo = get<AssetWarnState, ById>('/device/api/deviceAsset/query/device/warn/info/{id}', {
  send: nothing,
})
export const getColWarnInfo = get<PageResult<CollectorWarnRecord>, Paging & { assetId: Id; collectorId: Id }>(
  '/device/api/deviceAsset/warnInfo/page',
)
/** Names of the collector types by id. */
export const getCollectorType = post<Record<string, string>>('/vibration/vibration/getCollectorType', {
  header: quiet,
})
