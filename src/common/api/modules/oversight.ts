import { byCity } from '../byCity'
import { get, namedGet, nothing, type ById, type Id, type PageResult, type Paging } from '../operation'
import type { DeviceAsset } from './device'
import type { OutRepairRow } from './outRepair'
import type { RepairOrder } from './repair'

/* Repair orders of all companies */

/** A repair order of a company. */
export interface AdminRepairRow extends Pick<
  OutRepairRow,
  'id' | 'repNumber' | 'state' | 'orderType' | 'afterSales' | 'deviceName' | 'createdTime'
> {
  companyName: string
  hangReason?: string
  /** 1 to 4; −1: not overdue. */
  overdueLevel?: number
  /** In minutes. */
  overdueTime?: number
  /** 0: the device is outside the service contract. */
  inContract?: number
}

export interface AdminRepairQuery extends Paging {
  sortType?: number
  states?: Id[] | string
  searchName?: string
  orderType?: Id
  overdueLevel?: Id
  inContract?: Id
  tenantId?: Id
  repUserId?: Id
}

export const getAdminOutRepairList = get<PageResult<AdminRepairRow>, AdminRepairQuery>(
  '/out-repair/api/back/outRepairOrder/app/query/page',
)
export const getAdminRepairDetail = get<unknown, ById>('/out-repair/api/back/outRepairOrder/queryInfo/{id}', {
  send: nothing,
})
export const getAdminQuicklyRepairDetail = get<unknown, ById>(
  '/out-repair/api/back/outRepairOrder/queryInfo/lightWeight/{id}',
  { send: nothing },
)
export const getAdminInnerRepairList = get<PageResult<AdminRepairRow>, AdminRepairQuery>(
  '/repair/api/app/back/repairOrder/query/page',
)
export const getAdminInnerRepairDetail = get<RepairOrder, ById>(
  '/repair/api/back/repairOrder/queryInfo/{id}',
  { send: nothing },
)

/** Orders by how long they are overdue, and by their state. */
export interface WorkBenchStatistic extends Record<
  | 'waitReceive'
  | 'waitRepair'
  | 'repairing'
  | 'hang'
  | 'waitRectify'
  | 'rectifying'
  | 'waitCheck'
  | 'transfer',
  number
> {
  /** For the overdue levels 1 to 4. */
  countByLevel?: number[]
}

export const getWorkBenchStatistic = namedGet<WorkBenchStatistic>(
  '/out-repair/api/back/workbench/overdue/statistic',
)

/* Their devices */

/** A device in the lists of all companies, of lightweight users or of manufacturers. */
export interface AdminDevice extends Pick<DeviceAsset, 'id' | 'assetId' | 'deviceName' | 'drawPath'> {
  tenantId?: Id
  /** The device is monitored. */
  monitorFlag?: number
  deviceType?: string
  companyName?: string
  contactPerson?: string
  contactWay?: string
}

export interface AdminDeviceQuery extends Paging {
  /** 1 the ledgers of companies, 2 individual customers, 3 what manufacturers have sold. */
  type?: Id
  searchName?: string
  monitorFlag?: Id
  deviceTypeId?: Id
  contactWay?: string
}

export const getAccessDeviceList = get<PageResult<AdminDevice>, AdminDeviceQuery>(
  '/device/api/sysBack/query/page',
)
export const getPersonalDeviceList = get<PageResult<AdminDevice>, AdminDeviceQuery>(
  '/device/api/personalDevice/query/page',
)

export interface AdminDeviceDetail extends DeviceAsset {
  tenantId: Id
  /** Original value in yuan. */
  assetValue?: number
  useYears?: number
  createdBy?: string
  updateTime?: string
}

export const getAccessDeviceDetail = get<AdminDeviceDetail, { id: Id; tenantId: Id }>(
  '/device/api/deviceAsset/query/{id}',
  { send: ({ tenantId }) => ({ tenantId }) },
)

export interface AdminPersonalDevice extends AdminDevice {
  assetNumber: string
  retailDeviceType?: string
  cnc?: string
  manufacturer?: string
  companyCode?: string
  createdBy?: string
  createdTime?: string
  updateTime?: string
}

export const getPersonalDeviceDetail = get<AdminPersonalDevice, { assetId: Id }>(
  '/device/api/personalDevice/query/info/assetId/{assetId}',
  { send: nothing },
)
export const getAdminPercentType = get<{ typeName: string; totals: number }[]>(
  '/device/api/sysBack/query/type/percent',
  { send: nothing },
)

/* The companies */

export interface AdminCompany {
  id: Id
  companyCode: string
  /** 13 enabled, 14 disabled, 16 expired. */
  state: number
  companyName: string
  areaCode?: string
  contactPerson?: string
  contactWay?: string
}

export interface AdminCompanyQuery extends Paging {
  /** 1 formal companies, 2 those on trial. */
  type?: Id
  state?: Id
  searchName?: string
  areaCode?: string
  delFlag?: number
}

export const getAdminCompanyList = get<PageResult<AdminCompany>, AdminCompanyQuery>(
  '/system-backstage/api/company/query/page',
  { send: byCity },
)
export const getAdminPersonalCompanyList = get<PageResult<AdminCompany>, AdminCompanyQuery>(
  '/system-backstage/api/personalCompany/query/page',
  { send: byCity },
)

export interface AdminCompanyDetail extends AdminCompany {
  tenantId: Id
  address?: string
  industry?: string
  createdBy?: string
  createdTime?: string
  updateTime?: string
  deviceCount?: number
  orderCount?: number
  innerOrderCount?: number
}

export const getAdminCompanyDetail = get<AdminCompanyDetail, ById & { type?: Id }>(
  '/system-backstage/api/company/query/detail/{id}',
)
export const getAdminPersonalCompanyDetail = get<AdminCompanyDetail, ById>(
  '/system-backstage/api/personalCompany/query/info/{id}',
  { send: nothing },
)
