import { get, nothing, put, type ById, type Id, type PageResult, type Paging } from '../operation'
import type { ApprovalDecision } from './approve'

/* Catalogue */

/** A spare part of the company's catalogue, or of its ERP system. */
export interface SparePart {
  id: Id
  /** 0 catalogue, 1 ERP system. */
  productSourcesType?: number
  productId?: Id
  productName: string
  productModel: string
  stockNum: number
  productNumber?: string
  /** 0 made here, 1 bought. */
  productType?: number
  organName?: string
  /** 0 for any device, 1 only for some. */
  usageType?: number
  productPrice?: number
  designer?: string
  location?: string
  brand?: string
  supplier?: string
  /** Stock alarms. */
  bottomLimit?: number
  topLimit?: number
  /** 10 draft, 11 awaits approval, 12 refused, 13 in use. */
  state?: number
}

export interface SparePartQuery extends Paging {
  productName?: string
  erpProductName?: string
  assetId?: Id
  usageType?: Id
}

export const getSparepartList = get<PageResult<SparePart>, SparePartQuery>(
  '/device/api/deviceProduct/query/page',
)
export const getSparepartDetail = get<SparePart, ById>('/device/api/deviceProduct/query/{id}', {
  send: nothing,
})
export const approveSparepart = put<void, ApprovalDecision>('/device/api/deviceProduct/audit')

export interface ErpSparePart {
  id: Id
  erpProductId: Id
  erpProductName: string
  erpProductModel: string
  /** A number, perhaps with a fraction. */
  currentStock: Id
}

export const getErpList = get<PageResult<ErpSparePart>, SparePartQuery>('/device-erp/app/product/queryPage')

/** A device that a spare part is meant for. */
export interface SupplyDevice {
  deviceName: string
  assetNumber: string
  organName?: string
  typeName?: string
}

export const getSupplyDeviceList = get<PageResult<SupplyDevice>, Paging & ById>(
  '/device/api/deviceProduct/query/asset/page/{id}',
)

/* Stock-in and stock-out */

/** A stock-in or stock-out order of the company's own stock. */
export interface StockOrder {
  id: Id
  /** 11 awaits approval, 12 refused, 13 approved. */
  state: number
  orderNum: string
  /** Who brings the goods in. */
  applicant?: string
  /** Who receives them. */
  terrier?: string
  reason?: string
  applicationTime: string
  /** One of these two lists its lines. */
  stockInId?: Id
  stockOutId?: Id
}

export const getSparepartStockInDetail = get<StockOrder, ById>('/stock/api/stockIn/query/detail/{id}', {
  send: nothing,
})
export const approveSparepartStockIn = put<void, ApprovalDecision>('/stock/api/stockIn/audit')
export const getSparepartStockOutDetail = get<StockOrder, ById>('/stock/api/stockOut/query/detail/{id}', {
  send: nothing,
})
export const approveSparepartStockOut = put<void, ApprovalDecision>('/stock/api/stockOut/audit')

export interface StockOrderLine {
  id: Id
  productName: string
  productNumber: string
  stockNum: number
  stockInNum?: number | string
  stockOutNum?: number | string
}

type StockOrderLineQuery = Paging & ById & { productSourcesType?: Id }

export const getStockInSparepartList = get<PageResult<StockOrderLine>, StockOrderLineQuery>(
  '/stock/api/stockIn/query/product/page/{id}',
)
export const getStockOutSparepartList = get<PageResult<StockOrderLine>, StockOrderLineQuery>(
  '/stock/api/stockOut/query/product/page/{id}',
)
