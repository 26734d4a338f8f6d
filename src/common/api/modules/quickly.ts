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
import type { UploadedFile } from '../types'
import type { OutRepairRow, RateForm } from './outRepair'
import type { PurchaseItem } from './purchase'

/* Orders to the repairmen of the platform */

export interface QuicklyOrderQuery extends Paging {
  title?: string
  state?: Id
  queryUnpaidOnly?: boolean
}

export const quicklyPendingOrder = get<PageResult<OutRepairRow>, QuicklyOrderQuery>(
  '/out-repair/api/lightweight/repairOrder/unfinished/query/page',
)
export const quicklyCompleteOrder = get<PageResult<OutRepairRow>, QuicklyOrderQuery>(
  '/out-repair/api/lightweight/repairOrder/complete/query/page',
)
export const quicklyAllOrder = get<PageResult<OutRepairRow>, QuicklyOrderQuery>(
  '/out-repair/api/lightweight/repairOrder/query/page',
)

/** How many orders stand at each step. The spelling of the first key is the server's. */
export interface QuicklyCounts {
  outRepairNamByWaitReceive: number
  outRepairNumByRepairing: number
  outRepairNumByWaitCheck: number
  outRepairNumByFinish: number
}

export const getQuicklyCounts = get<QuicklyCounts>(
  '/out-repair/api/company/outRepairOrder/personal/countByTenantId',
)

/** A repair request to the platform or to the device's manufacturer. */
export interface RepairRequest {
  /** 1 a company's device, 2 a device of one's own. */
  orderDeviceType: number
  /** 1 repair, 2 installation, 3 maintenance. */
  subType?: number
  /** 1: the manufacturer repairs under warranty. */
  afterSales?: number
  assetId?: Id
  mftrAssetId?: Id
  retailDeviceTypeId?: Id
  deviceName: string
  deviceModel: string
  cncId: Id
  manufacturerId: Id
  /** 1: the device has no record, only a type. */
  deviceQuickAdd?: number
  /** "1" or "2": the answer behind `saveDevice`. */
  addDevice?: string
  /** Keeps the device among one's own. */
  saveDevice?: boolean | ''
  /** 0 halted, 1 running. */
  haltFlag: Id
  repairType: Id[]
  faultDesc: string
  repairTags?: { repairTypeId: Id; tags: Id[] }[]
  picFiles: UploadedFile[]
  videoFiles: UploadedFile[]
  voiceFiles: UploadedFile[]
  expectedArrival: string
  expectedArrivalHours: number
  /** The order that this one replaces. */
  toRetailId?: Id
  companyName: string
  companyAreaCode: string
  companyAreaName: string
  companyAddressId: Id
  companyPosition?: string
  companyAddress: string
  contactUserName: string
  contactUserPhone: string
}

/** Answers the id of the new order. */
export const postQuicklyOutRepair = post<Id, RepairRequest>('/out-repair/api/lightweight/repairOrder/save')
export const getQuicklyRepairDetail = get<unknown, ById>(
  '/out-repair/api/lightweight/repairOrder/queryInfo/{id}',
  { send: nothing },
)
/** Answers a quotation with a price of one's own. */
export const quicklyBargain = post<void, { orderId: Id; quotationId: Id; content: string }>(
  '/out-repair/api/lightweight/repairOrder/haggle',
)
/** `cancelReason`: the chosen reasons, joined by commas. */
export const quicklyCancelOrder = put<void, { id: Id; cancelReason: string; otherCancelReason: string }>(
  '/out-repair/api/lightweight/repairOrder/cancel',
)
export const quicklyAccept = put('/out-repair/api/lightweight/repairOrder/check')
export const quicklyRectify = put('/out-repair/api/lightweight/repairOrder/launch')
export const lightweightRate = post<void, RateForm>('/out-repair/api/lightweight/repairOrder/score')

export interface PurchaseReceipt {
  purchaseId: Id
  purchaseNum: string
  products: (Pick<PurchaseItem, 'productName' | 'productModel' | 'stockNum'> & { purchaseNumber?: number })[]
  transportOrders?: string[]
}

/** Purchases for an order that wait to be received. */
export const getQuicklyReceivePurchaseOrder = get<PurchaseReceipt[], { repairOrderId: Id }>(
  '/commodity/api/purchase/query/list/receive/{repairOrderId}',
  { send: nothing },
)
/** Takes the ids of the purchases. */
export const confirmReceiptPurchaseOrder = post<void, Id[]>('/commodity/api/purchase/confirmReceipt')

/* Devices of one's own */

export interface PersonalDevice {
  id: Id
  assetId: Id
  assetNumber: string
  deviceName: string
  deviceModel?: string
  retailDeviceType: string
  retailDeviceTypeId: Id
  drawPath?: string
  cnc?: string
  cncIdStr?: string
  manufacturer?: string
  manufacturerIdStr?: string
  organName?: string
  remark?: string
  /** The manufacturer's product behind the device; −1: none. */
  mftrAssetId?: Id
  /** The warranty has ended. */
  beyond?: boolean
  /** The device may not be exchanged in a repair request. */
  disableTool?: boolean
}

export interface PersonalDeviceForm extends Pick<
  PersonalDevice,
  'id' | 'deviceName' | 'retailDeviceType' | 'retailDeviceTypeId' | 'assetNumber'
> {
  /** Address of the picture in `picFiles`. */
  drawPath: string
  cncId: Id
  manufacturerId: Id
  organName: string
  remark: string
  picFiles: readonly object[]
}

export const getQuicklyDevices = get<
  PageResult<PersonalDevice>,
  Paging & { deviceName?: string; assetNumber?: string }
>('/device/api/personalDevice/query/page')
export const getQuicklyDeviceInfo = get<Omit<PersonalDevice, 'id' | 'assetId' | 'deviceModel'>, ById>(
  '/device/api/personalDevice/query/info/{id}',
  { send: nothing },
)
/** One's own device behind a manufacturer's product, by the product's id. */
export const getPersonalDeviceInfo = namedGet<PersonalDevice | null, Id>(
  '/device/api/personalDevice/query/mftr/assetId/{arg}',
)
export const putQuicklyDevice = put<void, PersonalDeviceForm>('/device/api/personalDevice')
