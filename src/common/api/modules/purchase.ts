import { del, get, namedDel, namedGet, namedPost, namedPut, nothing, post, put } from '../operation'
import type { ById, Id, PageResult, Paging } from '../operation'
import type { UploadedFile } from '../types'
import type { ApprovalFlowItem, ApprovalFormDecision } from './approve'
import type { OrderedCommodity, ShippingAddress } from './mall'
import type { StockDocument } from './spareWarehouse'

/* Requests */

/** A line of a purchase request: a spare part, and how it is bought. */
export interface PurchaseItem {
  id: Id
  /** The line's id for quotations and mall orders. */
  deviceInfoId?: Id
  purchaseId?: Id
  productName: string
  productModel: string
  brand?: string
  stockNum: number
  picFiles?: UploadedFile[]
  deviceTypeId?: Id
  deviceTypeName?: string
  /** Estimated price of one piece. */
  price?: Id
  /** Suggested channel or link. */
  suggestion?: string
  /** Purchase state of the line. */
  state?: number
  /** 1 offline, 2 in the mall; −1 or missing: undecided. */
  purchaseWay?: number
  purchaseWayString?: string
  submitted?: boolean
  quotationId?: Id
  quotationNum?: number
  channelId?: Id
  channelName?: string
  /** Actual price of one piece, with tax. */
  truePrice?: Id
  /** A fraction. */
  taxRate?: number
  /** 1 special, 2 ordinary. */
  invoiceType?: Id
  invoiceTypeString?: string
  /** Link of an offline offer. */
  introduction?: string
  expectedArrival?: string
  transportOrder?: string
  remarks?: string
  /** The warehouse spare that the line refills; −1: none. */
  fromProductId?: Id
  supplyUserId?: Id
  /** The repair order that the line serves, by its bill type. */
  billType?: number
  orderId?: Id
}

export interface PurchaseRequest {
  /** Key of the request itself; the mall calls it `purchaseLogicId`. */
  id: Id
  /** Key of what hangs on the request: mall orders, bill, addresses, receipt. */
  purchaseId: Id
  purchaseNum: string
  /** 8000 to 8090. */
  state: number
  /** 2 for requests from the user's page, 3 for the park operator's own. */
  applyType?: number
  /** 1 whole package, 2 independent, 3 scattered, 4 operations. */
  purchaseFrom?: number
  /** 1: refills a warehouse. */
  subPurchaseFrom?: number
  /** 1 most urgent, 2 urgent, 3 ordinary. */
  urgency?: number
  urgencyName?: string
  supplyUserId?: Id
  supplyUserName: string
  applyUnit?: string
  applicationTime: string
  waitPurchaseTime?: string
  purchaseTime?: string
  /** In seconds; 0 or less: not overdue. */
  overdueTime?: number
  organId?: Id
  organName?: string
  companyName?: string
  tenantId?: Id
  customerCostCenter?: string
  assetOrganName?: string
  consignee?: string
  remarks?: string
  cancelReason?: string
  rejectReason?: string
  /** The out-repair order that it buys for; below 0: none. */
  wwId?: Id
  repNumber?: string
  /** 1 whole package, 2 scattered. */
  repairOrderType?: number
  products: PurchaseItem[]

  /** Users who may confirm the request. */
  confirmUser?: Id[]
  confirmName?: string
  /** Its purchasers. */
  notify?: Id[]
  putPrAuditUser?: string
  isReceivePerson?: boolean
  enableReceive?: boolean

  /** Approval flow: 2 the new one. */
  version?: number
  billTypeId?: Id
  /** Whose approval models apply. */
  auditScope?: Id
  /** 20: the request is approved and its lines are locked. */
  auditState?: number
  financeAuditState?: number
  putAuditUserId?: Id
  approveUser?: Id[]
  auditRecords?: ApprovalFlowItem[]
  /** 1 monthly settlement with a partner, 2 payment to another supplier. */
  paymentType?: number
  /** −1: no total yet. */
  totalTruePrice?: number
  totalTruePriceOnline?: number
  totalTruePriceOffline?: number
  stockIns?: StockDocument[]
  stockOuts?: StockDocument[]

  /* Only in the operator's list: */
  /** 2001 no quotation, 2002 quoted, 2003 accepted. */
  quotationState?: number
  content?: string
  pendingUsers?: { name?: string; nickname?: string; phone?: string }[]
  auditInstances?: { subBillType: number; approveStatus: number }[]
}

/** The request by its own id. */
export const fetchPurchaseDetail = get<PurchaseRequest, ById>('/commodity/api/purchase/query/detail/{id}')
/** The request by its `purchaseId`, passed as `id`. */
export const getPurchaseDetail = get<PurchaseRequest, ById>(
  '/commodity/api/purchase/query/purchase/detail/{id}',
)
/** The request by its `purchaseId`, as a user of the company sees it. */
export const getPurchaseInfo = namedGet<PurchaseRequest, Id>(
  '/commodity/api/purchase/query/detail/purchaseId/{arg}',
)

export interface PurchaseQuery extends Paging {
  searchName?: string
  state?: Id
  /** Ids, joined by commas. */
  deviceTypeIds?: string
  applicationStartDate?: string
  applicationEndDate?: string
  xfields?: string
  xorders?: string
  auditStep?: Id
  /** 2 overdue, 1 not. */
  overdueState?: Id
  applyTypes?: string
  companyTenantId?: Id
  wwId?: Id
  stockOutFlag?: Id
  supplyUserId?: Id
}

export const getPurchasePage = namedGet<PageResult<PurchaseRequest>, PurchaseQuery>(
  '/commodity/api/purchase/query/page',
)
/** `getPurchasePage` without the spinner. */
export const fetchPurchaseList = get<PageResult<PurchaseRequest>, PurchaseQuery>(
  '/commodity/api/purchase/query/page',
)
export const purchaseCount = namedGet<
  {
    waitPurchaseCounts: number
    waitAuditAndPaymentCounts: number
    purchasingCounts: number
    finishCounts: number
  },
  Pick<PurchaseQuery, 'companyTenantId' | 'applyTypes'>
>('/commodity/api/purchase/count')
export const getPurchaseStatistic = namedGet<{
  overdueNum: number
  waitConfirmNum: number
  waitPurchaseNum: number
  auditingNum: number
  purchasingNum: number
}>('/commodity/app/purchase/statistics')

/** A purchase line outside its request, with what the request says about it. */
export type PurchaseLine = PurchaseItem &
  Partial<
    Pick<PurchaseRequest, 'urgency' | 'overdueTime' | 'supplyUserName' | 'applyUnit' | 'applicationTime'>
  >

export interface PurchaseLineQuery extends Paging {
  purchaseIds?: Id
  /** 0: only lines without a mall order. */
  linked?: number
  searchName?: string
  states?: string
  applicantStartTime?: string
  applicationEndTime?: string
  applyTypes?: string
  companyTenantId?: Id
}

export const deviceQueryPage = namedGet<PageResult<PurchaseLine>, PurchaseLineQuery>(
  '/commodity/app/deviceInfo/query/page/details',
)

export interface SupplierAddress extends Pick<
  ShippingAddress,
  'name' | 'customName' | 'consignee' | 'contactValue'
> {
  supplierName: string
  accountPerson?: string
  bankName?: string
  bankAreaCode?: string
  accountNo?: string
}

/** Where the goods of a purchase go, and where they come from. */
export interface PurchaseAddress {
  destinationAddress?: Omit<ShippingAddress, 'destinationId' | 'isDefault'>
  shippingAddress?: SupplierAddress[]
}

export const queryPurchaseAddress = namedGet<PurchaseAddress, Id>(
  '/commodity/api/purchase/address?purchaseId={arg}',
)

/* Steps of a request */

/** What an applicant enters for one spare part. */
export type PurchaseApplicationItem = Partial<PurchaseItem> &
  Pick<PurchaseItem, 'productName' | 'productModel' | 'stockNum'>

export interface PurchaseApplication {
  applyType: 2 | 3
  organId: Id
  organName?: string
  products: PurchaseApplicationItem[]
  companyTenantId?: Id
  /** Set when an existing request is edited. */
  purchaseId?: Id
  urgency?: Id
  remarks?: string
  customerCostCenter?: string
  destinationId?: Id
}

export const applyPurchase = namedPost<unknown, PurchaseApplication>(
  '/commodity/api/purchase/apply/saveOrUpdate',
)

export interface PurchaseConfirmation {
  id: Id
  /** 1 accepts, 2 sends back, 3 refuses. */
  state: Id
  remarks: string
  destinationId?: Id
  urgency?: Id
  products: Partial<PurchaseItem>[]
}

export const confirmPurchase = post<void, PurchaseConfirmation>('/commodity/api/purchase/confirm')
export const cancelPurchase = del<void, { id: Id; cancelReason: string }>('/commodity/api/purchase/cancel')
export const rejectToWaitConfirm = namedPut<void, { purchaseId: Id; rejectReason: string }>(
  '/commodity/api/purchase/rejectToWaitConfirm/{purchaseId}',
)
export const trackPurchase = post<void, { id: Id; products: PricedLine[] }>('/commodity/api/purchase/track')

/** What a purchase delivers. Warehouse ids are −1 where none is set. */
export interface ReceiptGoods {
  /** The warehouse that is fixed for the receipt. */
  warehouseId: Id
  /** The warehouse that the purchase refills. */
  fromWarehouseId: Id
  offline: (PurchaseItem & { deviceInfoId: Id; deviceName?: string })[]
  online: {
    channelId: Id
    extOrderId: string
    commodities: (OrderedCommodity & { fromProductId?: Id; deviceName?: string })[]
  }[]
}

export const queryReceiveGoodsList = get<ReceiptGoods, { purchaseId: Id }>(
  '/commodity/api/purchase/back/query/receive/{purchaseId}',
  { send: nothing },
)

export interface ReceiptConfirmation {
  purchaseId: Id
  warehouseId: Id
  warehouseName: string
  offline: { deviceInfoId: Id; productId: Id }[]
  online: { orderItemId: Id; productId: Id }[]
  /** Address of the photo that proves the receipt. */
  image: string
  fileName: string
}

export const confirmReceipt = post<void, ReceiptConfirmation>(
  '/commodity/api/purchase/confirmReceipt/purchase',
)
export const receivePurchase = post<void, Id>('/commodity/api/purchase/receive/{arg}')

/** An old part handed back when the new ones are taken. */
export type ReturnedPart = Pick<PurchaseItem, 'productName' | 'productModel'> & { stockNum: Id }

export const consumePurchase = post<void, { id: Id; products: ReturnedPart[] }>(
  '/commodity/api/purchase/consume',
)
/** Takes finished purchases into use for a repair order. */
export const consumePurchaseIds = post<
  void,
  { repairOrderId: Id; repairOrderType: number; purchaseIds: Id[] }
>('/commodity/api/purchase/consume/purchaseIds')

/* Approval */

/** A line as it is sent to its approvers: null clears its price or its day of arrival. */
export type PricedLine = Omit<Partial<PurchaseItem>, 'truePrice' | 'expectedArrival'> & {
  truePrice?: Id | null
  expectedArrival?: string | null
  totalPrice?: number
}

/** A submission to the new approval flow. */
export interface PurchaseAuditSubmission {
  id: Id
  ccUserIds: Id[]
  /** Addresses of the attachments. */
  fileArchives: string[]
  products?: PricedLine[]
  paymentType?: Id
}

/** Submits a request to the old approval flow. */
export const prePutAuditPurchase = post<void, { id: Id; products: PricedLine[] }>(
  '/commodity/api/purchase/prePutAudit',
  { header: { 'Content-Type': 'application/json' } },
)
/** Submits a request to the new approval flow. */
export const putAuditNew = namedPost<void, PurchaseAuditSubmission>('/commodity/api/purchase/putAuditNew')
export const auditPurchase = put<void, ApprovalFormDecision>('/commodity/api/purchase/audit')
export const auditNewPurchase = put<void, ApprovalFormDecision>('/commodity/api/purchase/auditNew')
export const withdrawAuditPurchase = put<void, ById>('/commodity/api/purchase/withdrawAudit/{id}')
export const querySubModel = namedGet<unknown>('/commodity/api/purchase/query/audit/subModel')

/* Bill */

export interface AccountBillOrder {
  orderId: Id
  channelId: Id
  extOrderId: string
  commodities: OrderedCommodity[]
  price: number
  truePrice: number
}

/** What a purchase cost: `price` is what was asked, `truePrice` what was paid. */
export interface AccountBill {
  offline: { orderId?: Id; commodityName: string; purchaseNumber: number; price: number; truePrice: number }[]
  online: AccountBillOrder[]
  totalPrice: number
  totalTruePrice: number
  payBillNum?: string
  createdTime: string
  /** 1 WeChat, 2 WeChat mini program, 3 bank transfer. */
  paymentType?: number
  payTime?: string
  payWater?: string
  payPerson?: string
}

export const queryAccountBill = get<AccountBill | null, { purchaseId: Id }>(
  '/commodity/app/accountBill/query/{purchaseId}',
)

interface AccountBillItem {
  /** 1 offline, 2 in the mall. */
  purchaseWay: number
  truePrice: Id
  extOrderId?: string
  commodityName?: string
  purchaseNumber?: number
  modelType?: string
  price?: Id
}

export interface AccountBillSubmission {
  id: Id
  purchaseId: Id
  totalPrice: Id
  totalTruePrice: Id
  products: PricedLine[]
  items: AccountBillItem[]
  paymentType?: Id
  ccUserIds?: Id[]
}

export const sendAccountBill = post<void, AccountBillSubmission>('/commodity/api/purchase/sendAccountBill')

/* Quotations and suggestions */

export interface SupplierQuotation {
  quotationId: Id
  /** The line that it was made for. */
  deviceInfoId?: Id
  supplierName: string
  /** 2002 offered, 2003 accepted. */
  state: number
  price: number
  expectedArrival?: string
  remarks?: string
  createdTime: string
  link?: string
}

export const querySupplierList = namedGet<SupplierQuotation[], Paging & { deviceInfoId: Id }>(
  '/commodity/app/supplier/query/quotations',
)
/** Takes quotations over into the lines that they were made for. */
export const saveBatch = namedPost<
  void,
  (SupplierQuotation & Pick<PurchaseItem, 'channelName' | 'introduction' | 'purchaseWay'>)[]
>('/commodity/app/deviceInfo/saveBatch')
export const delQuotationRef = namedDel<void, { deviceInfoIds: Id[] }>(
  '/commodity/app/deviceInfo/quotationRef',
)

export interface PurchaseSuggestion {
  purchasePriceTrend?: { purchaseApplicationDate: string; price: number }[]
  avgPrice?: number
  usageTrend?: { date: string; num: number }[]
  avgUsage?: number
  /** `bottomLimit` is the safety stock; −1: none. */
  stockNums: { warehouseName: string; stockNum: number; bottomLimit: number }[]
  suggestByBottomLimit?: number
  suggestByPurchaseCycle?: number
}

export const getPurchaseSuggestion = namedGet<PurchaseSuggestion, { productId: Id }>(
  '/commodity/api/deviceInfo/suggestion',
)

export type PurchaseHistoryRecord = Pick<
  PurchaseRequest,
  'purchaseId' | 'purchaseNum' | 'state' | 'urgency' | 'applicationTime'
> & { channelName?: string; truePrice: number; purchaseNumber: number }

export const getPurchaseHistory = namedGet<
  PageResult<PurchaseHistoryRecord>,
  Paging & { productId: Id; purchaseApplicationStartDate: string; purchaseApplicationEndDate: string }
>('/commodity/api/deviceInfo/history/query/page')
