import { get, namedGet, namedPost, namedPut, post, type Id, type PageResult, type Paging } from '../operation'
import type { ApprovalFlowItem, ApprovalFormDecision } from './approve'

/* Warehouses */

export interface Warehouse {
  warehouseId: Id
  warehouseName: string
}

/** The warehouses that the user may use: `ruleType` 232 to look, 233 for stock-in, 234 for stock-out. */
export const querySpareTabsList = get<Warehouse[], { ruleType: number }>(
  '/system-product/app/productWarehouse/query/list',
)
export const getHouses = namedGet<Warehouse[]>('/system-product/api/location/query/tree/houses')

/** A storage location and those within it. */
export interface LocationNode {
  locationId: Id
  locationName: string
  children?: LocationNode[]
}

export const queryLocationOptions = get<LocationNode[], { warehouseId?: Id }>(
  '/system-product/app/productWarehouse/query/location/nameTree',
)
export const fetchAdminLocationTreeByWarehouseId = namedGet<LocationNode[], { warehouseId: Id }>(
  '/system-product/api/location/query/tree',
)
export const fetchLocationTreeByWarehouseId = namedGet<LocationNode[], { warehouseId: Id; tenantId: Id }>(
  '/system-product/app/product/query/getLocationTreeByWarehouseId',
)

/* Spare parts */

/** What is said of a spare part on its shelf, and of what is on its way there or comes from there. */
export interface StockGoods {
  productName: string
  productModel?: string
  productBrand?: string
  /** Its picture. */
  path?: string
}

/** A spare part as one warehouse keeps it. */
export interface WarehouseSpare extends StockGoods {
  productId: Id
  /** Text of its bar code. */
  productCode: string
  categoryId?: Id
  productCategory?: string
  productSupplier?: string
  warehouseId?: Id
  warehouseName?: string
  locationName?: string
  stockNum: number
  /** Pieces that are spoken for. */
  locksNum?: number
  /** Stock alarms; below 0: none. */
  bottomLimit?: number
  topLimit?: number
  /** 1: every piece carries a code of its own, to be scanned on its way out. */
  isPrint?: number
  remark?: string
  createdBy?: string
  createdTime?: string
  updateTime?: string
}

export interface SpareQuery extends Paging {
  appParams?: string
  searchName?: string
  tenantId?: Id
  warehouseId?: Id
  categoryId?: Id
  /** Ids, joined by commas. */
  locationIdList?: string
}

export const querySpareList = get<PageResult<WarehouseSpare>, SpareQuery>(
  '/system-product/app/product/query/page',
)
export const querySpareBaseInfo = get<WarehouseSpare, { productId: Id }>(
  '/system-product/app/product/query/detail',
)
export const fetchProducts = namedGet<PageResult<WarehouseSpare>, SpareQuery>(
  '/system-product/api/product/query/company/page',
)
/** Spare parts in stock whose name resembles the typed text. */
export const fetchStockProductList = namedGet<PageResult<WarehouseSpare>, Paging & { appParams: string }>(
  '/system-product/app/product/query/pageBy',
)

/** One piece of a spare part. */
export interface StockMaterial {
  materialCode: string
  createdTime: string
  /** With tax. */
  purchasePrice?: number
  /** A fraction, or a percentage from 1 on. */
  taxRate?: number
  /** 1 special, 2 ordinary. */
  invoiceType?: number
  purchaseId?: Id
}

export const querySpareStockList = get<
  PageResult<StockMaterial>,
  Paging & { productId?: Id; recordInId?: Id; recordOutId?: Id }
>('/system-product/app/material/query/page')
/** Resolves when the scanned code belongs to a piece of that spare part. */
export const checkedMaterial = get<unknown, { code: string; productId?: Id }>(
  '/system-product/app/material/query/queryByProIdCode',
)

/** The fields of a document about goods that come in or go out: each has one half of them. */
interface StockDocumentKey {
  stockInId?: Id
  stockInNum?: string
  stockOutId?: Id
  stockOutNum?: string
}

/** One spare part coming in or going out. */
export interface SpareMovement extends StockDocumentKey {
  applicationTime: string
  processingTime?: string
  applicant: string
  num: number
  reason?: string
}

export const pageByproduct = namedGet<PageResult<SpareMovement>, Paging & { productId: Id; state: number }>(
  '/system-product/api/stockRecord/query/pageByproductId',
)

/* Stock-in and stock-out */

/** A stock-in or stock-out document. */
export interface StockDocument extends StockDocumentKey {
  recordId?: Id
  /** 11 awaits approval, 12 refused, 13 to be carried out, 14 done. */
  state: number
  /** 1 by hand, 2 purchase for an out-repair, 3 recycled parts. */
  source?: number
  applicant: string
  applicationTime: string
  /** What the goods are taken for. */
  reason?: string
  failReason?: string
  stockInContent?: string
  stockOutContent?: string
  warehouseId?: Id
  warehouseName?: string
  /** 1: known spares come in without being scanned. */
  scanState?: number
  /** Who may scan the goods in. */
  printUsers?: Id[]
  /** The repair order that it serves; 0 or less: none. */
  repairOrderId?: Id
  repairOrderType?: number
  /** The user of that order. */
  userId?: Id
  purchaseId?: Id
  /** An attachment and its file extension. */
  path?: string
  pathType?: string
  /** 2: the new approval flow, with its record. */
  auditVersion?: Id
  auditInfo?: ApprovalFlowItem
}

export interface StockDocumentQuery extends Paging {
  appParams?: string
  warehouseId?: Id
  state?: Id
  applicationStartTime?: string
  applicationEndTime?: string
  /** Ids, joined by commas. */
  categoryId?: string
  /** 0 stock-in, 1 stock-out. */
  recordType?: number
}

export const queryStockInList = get<PageResult<StockDocument>, StockDocumentQuery>(
  '/system-product/app/stockIn/query/page',
)
export const queryStockOutList = get<PageResult<StockDocument>, StockDocumentQuery>(
  '/system-product/app/stockOut/query/page',
)
export const fetchStockRecordList = namedGet<PageResult<StockDocument>, StockDocumentQuery>(
  '/system-product/app/stockRecord/query/list',
)

interface StockDocumentReference {
  stockId: Id
  /** 0 stock-in, 1 stock-out. */
  recordType: number
}

export const queryStockInBaseInfo = get<StockDocument, { stockInId: Id }>(
  '/system-product/app/stockIn/query/detail',
)
export const queryStockOutBaseInfo = get<StockDocument, { stockOutId: Id }>(
  '/system-product/app/stockOut/query/detail',
)
export const fetchStockRecordDetail = namedGet<StockDocument, StockDocumentReference>(
  '/system-product/app/stockRecord/query/selectBy',
)

/** A line of a stock document. */
export interface StockRecord extends StockGoods {
  recordId: Id
  /** Missing on a spare part that the warehouse does not know yet. */
  productCode?: string
  productId?: Id
  num: number
  locationName?: string
  warehouseName?: string
  pathName?: string
  /** 1: a spare part that the warehouse does not know yet. */
  state: number
  isPrint?: number
}

interface StockRecordQuery extends Paging {
  stockId: Id
  /** 0 stock-in, 1 stock-out. */
  state: number
  warehouseId?: Id
  /** As on the document. */
  scanState?: Id
}

export const queryStockRecord = get<PageResult<StockRecord>, StockRecordQuery>(
  '/system-product/app/stockRecord/query/page',
)
export const queryStockRecords = namedGet<PageResult<StockRecord>, StockRecordQuery>(
  '/system-product/api/stockRecord/query/page',
)

/** A stock record as the scan confirms it. */
export interface ScannedStockRecord extends StockRecord {
  /** Where a new spare part is put. */
  locationId?: Id
  /** The codes of its pieces. */
  materialCode?: string[]
}

export const submitScanIn = post<void, { submitInFormList: (ScannedStockRecord & { stockInId: Id })[] }>(
  '/system-product/app/stockIn/submitIn',
)
export const submitScanOut = post<void, { submitOutFormList: (ScannedStockRecord & { stockOutId: Id })[] }>(
  '/system-product/app/stockOut/submitOut',
)

/** An old part on its way back into a warehouse: a known spare part, or a new one with its location. */
export interface RecycledPart extends Partial<WarehouseSpare> {
  productName: string
  num: number
  locationId?: Id
}

export interface Recycling {
  warehouseId: Id
  purchaseId?: Id
  repairOrderId?: Id
  repairOrderType?: Id
  repairOrderUserId?: Id
  recordFromList: RecycledPart[]
  /** A photo of the parts: its address, name and file extension. */
  path: string
  pathName: string
  pathType: string
}

export const submitRecircle = post<void, Recycling>('/system-product/app/stockIn/saveByRecovery')

export interface StockOutRequest {
  warehouseId: Id
  recordFromList: (Pick<WarehouseSpare, 'productId' | 'categoryId' | 'productCategory'> & { num: number })[]
  reason: string
  repairOrderId: Id
  source: Id
}

export const saveStockOut = namedPost<void, StockOutRequest>('/system-product/api/stockOut/save')

/** `state`: 0 stock-in, 1 stock-out. */
export const stockAudit = post<void, ApprovalFormDecision & { state: number }>(
  '/system-product/app/stockRecord/audit',
)
export const stockAuditWithdraw = namedPut<void, StockDocumentReference>(
  '/system-product/api/stockRecord/withdraw/{stockId}/{recordType}',
)
