import { get, namedGet, namedPut, nothing, post, put, quiet } from '../operation'
import type { ById, Id, PageResult, Paging } from '../operation'
import type { UploadedFile } from '../types'
import type { ApprovalDecision } from './approve'
import type { QuotationBill } from './bill'
import type { PurchaseApplicationItem, PurchaseItem } from './purchase'
import type { RepairRequest } from './quickly'
import type { SpareApplication } from './repair'
import type { WarehouseSpare } from './spareWarehouse'
import type { Repairer } from './team'

/* Orders */

interface MediaFiles {
  voiceFiles?: UploadedFile[]
  picFiles?: UploadedFile[]
  videoFiles?: UploadedFile[]
}

export interface OutRepairCustomer {
  companyName?: string
  companyAreaCode?: string
  companyAddress?: string
  tags?: string[]
  tenantId?: Id
  /** The department whose approval flow governs the order. */
  organId?: Id
  createdTime?: string
  reportUserId?: Id
  reportUserName?: string
  reportUserPhone?: string
  /** Who accepts the repair. */
  principals?: { principalUserId: Id; principalUserName: string; principalUserPhone?: string }[]
  contactUserName?: string
  contactUserPhone?: string
  expectedArrivalHours?: number
}

/** The device and its fault as reported. */
export interface OutRepairDevice extends MediaFiles {
  assetId?: Id
  deviceName?: string
  drawPath?: string
  organName?: string
  assetNumber?: string
  deviceType?: string
  deviceTypeId?: Id
  deviceModel?: string
  cnc?: string
  cncIdStr?: string
  manufacturer?: string
  manufacturerIdStr?: string
  /** The manufacturer's product behind the device; −1: none. */
  mftrAssetId?: Id
  mftrCompanyName?: string
  mftrTenantId?: Id
  mftrAfterSalesPhone?: string
  /** End of the warranty, and whether it has passed. */
  deadline?: string
  beyond?: boolean
  repairTypes?: string[]
  repairTypeIds?: Id[]
  faultDesc?: string
  repairTags?: string[]
}

interface WorkRecord extends MediaFiles {
  repRecordDesc?: string
  /** Pictures have the type "picture", all others are videos. */
  files?: (UploadedFile & { archiveType: string })[]
  /** Acceptance: 1 passed, otherwise failed, for the reason in `remark`. */
  checkStatus?: number
  remark?: string
}

export interface RepairRecord extends WorkRecord {
  repExpEndTime?: string
  repEndTime?: string
  staticAccuracyCheck?: string
  dynamicCuttingTest?: string
}

export interface RectifyRecord extends WorkRecord {
  recExpEndTime?: string
  recEndTime?: string
}

/** The service log. Durations are texts, but for `overdueTime` in minutes. */
export interface ServeRecord {
  records?: { state: number; time: string }[]
  responseTime?: string
  arriveTime?: string
  startRepairTime?: string
  repairTime?: string
  startRectifyTime?: string
  rectifyTime?: string
  hangTime?: string
  overdueTime?: number
}

/** A repairman's offer. */
export interface Quotation {
  id: Id
  /** 3: no longer shown. */
  state: number
  totalPrice: number
  /** Amounts by the name of the fee. */
  otherFees?: Record<string, Id>
  content?: string
  voiceFiles?: UploadedFile[]
  estimatedArrivalMinutes: number
  repairerCardVO: Repairer
}

/** Stars from 0.5 to 5. */
interface Stars {
  attitude: number
  quality: number
  efficiency: number
  comment?: string
}

/** A customer's evaluation and the repairman's answer to it. */
export interface OrderScore extends Stars {
  id: Id
  picFiles?: UploadedFile[]
  commentTime?: string
  evaluatorName?: string
  tags?: { id: Id; tag: string }[]
  replyComment?: string
  replyCommentTime?: string
  /** What the repairman says about the customer. */
  companyTags?: { id: Id; tag: string; updateTime: string }[]
}

export interface OrderSpare {
  files?: UploadedFile[]
  productName: string
  productModel?: string
  stockNum: number
}

/** A spare part that a warehouse of the platform hands out. */
export interface OrderWarehouseSpare extends Pick<
  WarehouseSpare,
  'productName' | 'productModel' | 'productBrand' | 'warehouseName'
> {
  picFiles?: UploadedFile[]
  num: number
  /** State of the stock-out. */
  state: number
}

/** The spare parts of an order, by who provides them. */
export interface OutRepairProductInfo {
  /** What the repairman needs. */
  reqProducts?: OrderSpare[]
  productsByCompany?: OrderSpare[]
  productsByTeam?: OrderSpare[]
  productsBySystem?: (PurchaseItem & { files?: UploadedFile[] })[]
  productPageVoList?: OrderWarehouseSpare[]
  productsByManufacturers?: OrderSpare[]
  /** Spare parts are ready to be taken. */
  enableReceive?: boolean
  /** The receipt of bought spare parts can be confirmed. */
  isConfirmReceipt?: boolean
}

export type BillSummary = Pick<
  QuotationBill,
  'id' | 'state' | 'quotationNumber' | 'totalPrice' | 'createdTime'
>

export interface OutRepairOrder {
  /** Key of the order. */
  id: Id
  /** Its key for ratings, quotations, hanging and transfers. */
  orderId: Id
  repNumber: string
  /** 701 to 718. */
  state: number
  /** 1 the company's own repair team, 2 the platform. */
  orderType: number
  /** 1: the manufacturer repairs under warranty. */
  afterSales?: number
  /** 1 repair, 2 installation, 3 maintenance; missing counts as 1. */
  subType?: number
  reportUserId?: Id
  contactUserId?: Id
  repExpEndTime?: string
  recExpEndTime?: string
  warrantyEndTime?: string
  estimatedArrival?: string
  rejectReason?: string
  cancelReason?: string
  /** 1: a transfer waits for the park operator's decision. */
  transferFlag?: number
  transferReason?: string

  /* What the signed-in user is and may do: */
  isAfterSalesMan?: boolean
  showScoreButton?: boolean
  showUpdateScoreButton?: boolean
  showToRetailButton?: boolean
  showApplyInvoiceButton?: boolean
  showViewInvoiceButton?: boolean

  customerInfo?: OutRepairCustomer
  deviceInfo?: OutRepairDevice
  repairer?: Repairer
  assistants?: Repairer[]
  /** The first record is the current one; so with `rectifyRecords`. */
  repairRecords?: RepairRecord[]
  rectifyRecords?: RectifyRecord[]
  serveRecord?: ServeRecord
  hangInfo?: { reason?: string; hangTime?: string; showAuditHangButton?: boolean }
  billInfos?: { base?: BillSummary; products?: BillSummary[] }
  quotationInfos?: Quotation[]
  invoiceInfo?: { invoiceId: Id }
  orderScore?: OrderScore
  productInfo?: OutRepairProductInfo
}

export const getOutRepairDetail = get<unknown, ById>('/out-repair/api/company/outRepairOrder/queryInfo/{id}')
export const queryOrderInfo = namedGet<OutRepairOrder, Id>(
  '/out-repair/api/company/outRepairOrder/queryOrderInfo/{arg}',
)
export const queryAdminOrderInfo = namedGet<OutRepairOrder, Id>(
  '/out-repair/api/back/outRepairOrder/queryOrderInfo/{arg}',
)

/** A row of an order list. */
export interface OutRepairRow extends Pick<
  OutRepairOrder,
  'id' | 'repNumber' | 'state' | 'orderType' | 'afterSales' | 'subType' | 'repExpEndTime'
> {
  deviceName: string
  faultDesc: string
  createdTime: string
  organName?: string
  /** 1: a bill waits to be paid. */
  unpaid?: number
  companyName?: string
  totalPrice?: number
  /** The manufacturer's product behind the device; −1: none. */
  mftrAssetId?: Id
  quotationNum?: number
}

export interface OutRepairQuery extends Paging {
  /** 1 mine, 2 the whole company's. */
  accessMode?: number
  state?: Id
  queryUnpaidOnly?: boolean
}

export const getOutRepairList = get<PageResult<OutRepairRow>, OutRepairQuery>(
  '/out-repair/api/company/outRepairOrder/app/query/page',
)
export const getMftroutRepairOrder = namedGet<
  PageResult<OutRepairRow>,
  OutRepairQuery & { queryRepExpEndTime?: boolean }
>('/out-repair/api/mftr/outRepairOrder/app/query/page')

export interface OrderCounts {
  unfinished: number
  finished: number
  total: number
}

export const outRepairListCount = namedGet<OrderCounts, { accessMode?: number }>(
  '/out-repair/api/company/outRepairOrder/app/list/count',
)
export const mftrListCount = namedGet<OrderCounts>('/out-repair/api/mftr/outRepairOrder/app/list/count')
/** The same counts of in-house orders. */
export const getRecordNum = namedGet<OrderCounts, { accessMode?: number }>(
  '/repair/app/repair/query/recordNum',
)

/** An order that waits for the user's acceptance. */
export interface AcceptanceAlert {
  /** 1: the reminder is due. */
  showAlert: number
  /** 1 one out-repair order, 2 several; 3 one in-house order, 4 several. */
  jumpType: number
  id?: Id
  orderType?: number
  state?: number
  repNumber?: string
  deviceName?: string
}

export const checkOutRepairOrder = get<AcceptanceAlert | null>(
  '/out-repair/api/company/outRepairOrder/check/alert',
)
/** Whether an order for the device is already under way. */
export const getDeviceHasRepairing = namedGet<{ result: boolean }, Id>(
  '/out-repair/api/company/outRepairOrder/device/{arg}/hasRepairing',
)

export interface SimilarOrder {
  id: Id
  rep_number: string
  order_type: number
  fault_desc: string
  created_time: string
  state: number
}

interface SimilarOrderQuery {
  tenant_id: Id
  asset_id: Id
  fault_des: string
  rep_number: string
  order_type: number[]
}

export const postRecommendOrder = post<SimilarOrder[], SimilarOrderQuery>('/failurerecommend/recommend', {
  header: quiet,
})

/* Steps of an order */

/** A request to the company's own repair team about a device of the ledger. */
export interface OutRepairRequest extends MediaFiles {
  assetId: Id
  repairType?: Id[]
  /** 0 halted, 1 running. */
  haltFlag: Id
  faultDesc: string
  /** The in-house order that is handed over. */
  innerOrderId?: Id | null
}

/** Answers the id of the new order. */
export const postOutRepair = post<Id, OutRepairRequest | RepairRequest>(
  '/out-repair/api/company/outRepairOrder/save',
)
export const auditOutRepair = put<void, ApprovalDecision>('/out-repair/api/company/outRepairOrder/audit')

export interface OutRepairAssignment {
  id: Id
  /** Who accepts the repair. */
  principalUserIds: Id[]
  contactUserId?: Id
  /** The contact when none was picked: 1 the person in charge, 2 the order's creator. */
  type?: Id
}

export const assignOutRepair = put<void, OutRepairAssignment>('/out-repair/api/company/outRepairOrder/assign')
export const applyOutRepairSpareparts = put<void, SpareApplication>(
  '/out-repair/api/company/outRepairOrder/applyProduct',
)
/** Answers something truthy when the platform took the application. */
export const productBySystemOrder = put<
  unknown,
  { id: Id; purchaseId?: Id; products: PurchaseApplicationItem[] }
>('/out-repair/api/company/outRepairOrder/apply/productBySystem')
/** `checkStatus`: 1 passed, 2 failed for the reason in `remark`. */
export const acceptOutRepair = put<void, { id: Id; checkStatus: number; remark?: string }>(
  '/out-repair/api/company/outRepairOrder/check',
)
export const rectifyOutRepair = put<void, { id: Id; remark: string }>(
  '/out-repair/api/company/outRepairOrder/launch',
)
export const urgeOrder = get<void, ById>('/out-repair/api/company/outRepairOrder/reminders/{id}', {
  send: nothing,
})
/** Decides on the repairman's wish to hang the order: 400 agrees, 300 refuses. */
export const auditApplyHang = namedPut<void, { orderId: Id; approveStatus: number }>(
  '/out-repair/api/company/outRepairOrder/hang/audit',
)

/* Evaluation */

/** An evaluation as it is sent. */
export interface RateForm extends Stars {
  orderId: Id
  tagIds: Id[]
  picFiles: UploadedFile[]
}

export const rateOutRepairOrder = post<void, Omit<RateForm, 'tagIds' | 'picFiles'>>(
  '/out-repair/api/company/outRepairOrder/score',
)
export const companyRate = post<void, RateForm>('/out-repair/api/company/outRepairOrder/score')
export const companyRateInfo = get<
  Stars & { tags?: { tagId: Id }[]; picFiles?: UploadedFile[] },
  { orderId: Id }
>('/out-repair/api/company/outRepairOrder/score/{orderId}')
export const companyRateEdit = put<void, RateForm>('/out-repair/api/company/outRepairOrder/score')
/** The tags that an evaluation can choose from. */
export const getRepairManSettingTags = get<{ id: Id; dicName: string }[]>('/out-repair/api/setting/tags/1', {
  send: nothing,
})

/* Settings */

/** Who repairs for the company: 1 its own team, 2 the platform. */
export const getRepServType = get<number>('/organization/api/company/query/repServType')
/** Whether a request may name a device by its type alone: 1 yes. */
export const getQuickRepairFlag = namedGet<number>('/user/api/dictionary/query/current/quickRepairFlag')
export const queryOutRepairConfig = namedGet<{
  /** When a finished repair counts as accepted. */
  autoCheckConfig?: { flag: number; days: number; type: number }
}>('/user/api/dictionary/back/outRepair/configs')
/** Token of the speech recognition. */
export const getVoiceToken = get<string>('/user/api/voice/token')
