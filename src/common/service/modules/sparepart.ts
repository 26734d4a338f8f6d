import * as api from '@/common/api'
import { billTypeEnu } from '@/common/constant'
import {
  coverProductType,
  coverSparepartStatus,
  coverSparepartStockStatus,
  coverUsageType,
} from '@/common/help'
import { displayed, rows, type DisplayRow } from '../display'
import { existing } from '../existing'
import { getBillModel } from './approve'
import { inHouseKind } from './repair'

/* Spares for an order */

/** Where a spare comes from. */
export const spareSources = { catalogue: 0, erp: 1 } as const
export type SpareSource = (typeof spareSources)[keyof typeof spareSources]

const catalogueList = async (query: api.SparePartQuery, header?: api.Header) => {
  const page = await api.getSparepartList(query, header)
  return {
    ...page,
    records: page.records.map(spare => ({ ...spare, productSourcesType: spareSources.catalogue })),
  }
}

/** The ERP system has names of its own for everything, and counts also in fractions. */
const erpList = async (query: api.SparePartQuery, header?: api.Header) => {
  const page = await api.getErpList(query, header)
  return {
    ...page,
    records: (page?.records ?? []).map(spare => ({
      ...spare,
      productId: spare.erpProductId,
      productName: spare.erpProductName,
      productModel: spare.erpProductModel,
      stockNum: Number.parseInt(String(spare.currentStock), 10) || 0,
      productSourcesType: spareSources.erp,
    })),
  }
}

/** A spare that an order can draw on. */
export type OrderSpare = api.SparePart & { productSourcesType: SpareSource }

/** Those from one source. */
export const getSpareparts = (
  query: api.SparePartQuery & { currentTab: SpareSource },
  header?: api.Header,
): Promise<api.PageResult<OrderSpare>> =>
  (query.currentTab === spareSources.erp ? erpList : catalogueList)(query, header)

/** A spare and how many of it an order needs. */
export interface ChosenSpare extends api.SparePart {
  count: number
}

interface OrderSpares {
  /** The order and its bill type. */
  id: api.Id
  type?: api.Id
  spares: readonly ChosenSpare[]
}

export const applySpareparts = async ({ id, type, spares }: OrderSpares) => {
  const application = { id, products: spares.map(spare => ({ ...spare, stockOutNum: spare.count })) }
  if (Number(type) === billTypeEnu.out_repair) await api.applyOutRepairSpareparts(application)
  else await inHouseKind(type).applyParts(application)
}

/* What managers decide on */

/** Whether the user decides on a document of the store. */
const findApprover =
  (billType: number) =>
  ({ id }: api.ById) =>
    getBillModel({ billType, id, authType: 'approve' })

export const getSpareApprover = /* @__PURE__ */ findApprover(billTypeEnu.product)

/** A spare that is being entered into the catalogue. */
export const getSparepartDetail = async (params: api.ById) => {
  const spare = existing(await api.getSparepartDetail(params), '备件')
  return {
    ...spare,
    labelInfo: coverSparepartStatus(spare.state),
    contentList: rows({
      备件名称: spare.productName,
      备件编号: spare.productNumber,
      规格型号: spare.productModel,
      类别: coverProductType(spare.productType),
      归属部门: spare.organName,
      '通用/专用': coverUsageType(spare.usageType),
      单价: { type: 'amount', content: spare.productPrice },
      '设计/承制方': spare.designer,
      保存地点: spare.location,
      品牌: spare.brand,
      供应商: spare.supplier,
      库存报警下限: spare.bottomLimit,
      库存报警上限: spare.topLimit,
    }),
  }
}

/** The devices that a spare is meant for. */
export const getSupplyDeviceList = displayed(api.getSupplyDeviceList, device => ({
  contentList: rows({
    设备名称: device.deviceName,
    设备编号: device.assetNumber,
    使用部门: device.organName,
    设备分类: device.typeName,
  }),
}))

/** What tells stock-in orders from stock-out orders. */
interface Movement {
  type: number
  /** 入库 or 出库. */
  word: string
  getDetail: typeof api.getSparepartStockInDetail
  getList: typeof api.getStockInSparepartList
  approve: typeof api.approveSparepartStockIn
  /** Under which id the order keeps its lines. */
  listKey: 'stockInId' | 'stockOutId'
  numKey: 'stockInNum' | 'stockOutNum'
  sources: readonly SpareSource[]
  rowsOf: (order: api.StockOrder) => DisplayRow[]
}

const mostLines = 1000

/* @__NO_SIDE_EFFECTS__ */
function operations(movement: Movement) {
  const { type, word, listKey, numKey, sources, rowsOf } = movement

  return {
    type,
    word,
    getDetail: async (params: api.ById) => {
      const order = existing(await movement.getDetail(params), `${word}单`)
      return { ...order, labelInfo: coverSparepartStockStatus(order.state), contentList: rowsOf(order) }
    },
    getApprover: findApprover(type),
    sources,
    /** The spares of an order that come from one source. */
    getLines: async ({ [listKey]: id }: api.StockOrder, productSourcesType: SpareSource) => {
      const page = id && (await movement.getList({ id, current: 1, size: mostLines, productSourcesType }))
      return ((page && page.records) || []).map(line => ({
        id: line.id,
        contentList: rows({
          备件名称: line.productName,
          备件编号: line.productNumber,
          当前库存: line.stockNum,
          [`${word}数量`]: line[numKey],
        }),
      }))
    },
    approve: movement.approve,
  }
}

/** Orders that bring spares into the company's store, and that take them out. */
export const stockOrders = {
  in: operations({
    type: billTypeEnu.stock_in,
    word: '入库',
    getDetail: api.getSparepartStockInDetail,
    getList: api.getStockInSparepartList,
    approve: api.approveSparepartStockIn,
    listKey: 'stockInId',
    numKey: 'stockInNum',
    sources: [spareSources.catalogue],
    rowsOf: order =>
      rows({ 入库单号: order.orderNum, 入库申请人: order.applicant, 申请时间: order.applicationTime }),
  }),
  out: operations({
    type: billTypeEnu.stock_out,
    word: '出库',
    getDetail: api.getSparepartStockOutDetail,
    getList: api.getStockOutSparepartList,
    approve: api.approveSparepartStockOut,
    listKey: 'stockOutId',
    numKey: 'stockOutNum',
    sources: [spareSources.catalogue, spareSources.erp],
    rowsOf: order =>
      rows({
        出库单号: order.orderNum,
        领用人: order.terrier,
        领用原因: order.reason,
        申请时间: order.applicationTime,
      }),
  }),
}
