import dayjs from 'dayjs'
import type * as api from '@/common/api'
import { approveStatusEnu } from '@/common/constant/approval'
import { billTypeEnu, documentKinds } from '@/common/constant/documents'
import {
  financeAudits,
  onlineStatusMap,
  purchaseAudits,
  purchasePayments,
  purchaseSources,
  purchaseStateMap,
  purchaseWays,
} from '@/common/constant/purchase'
import { refuse } from '../envelope'
import { flowsOf, isRunning, type Flow } from './flows'
import { toPiecePrice, toWholeCents } from './money'
import type { OutRepair } from './outRepairs'
import { documentNumber, now } from './time'
import { decidingOperators, type User } from './users'
import type { Stores, Warehouse, WarehouseDocument } from './warehouse'

/*
 * What is bought through the platform, from the request to its prices; `purchaseApprovals` and `purchaseGoods` have what
 * follows. Requests come from companies, from their orders to outside providers, from the operators and from the mall.
 *
 *   8000 confirm → 8010 price the lines → 8020 approvals → 8040 goods on their way → 8050 arrived → 8060 done
 *
 * A scattered purchase is paid first: 8010 → 8030 bill → 8020. Its goods go straight to the customer.
 */

export const purchaseState = purchaseStateMap.codes
const state = purchaseState
const { wholePackage, independent, scattered, operations } = purchaseSources

const [packageType, independentType, scatteredType] = documentKinds.purchase.types
/** The type under which the approvals of a purchase run, by its source. */
const billTypes: Record<number, number> = {
  [wholePackage]: packageType,
  [independent]: independentType,
  [scattered]: scatteredType,
  [operations]: billTypeEnu.own_purchase,
}

/** `auditState`: how far the approvals are that come before the order. */
export const audit = { ...purchaseAudits, requestRuns: 10, sealRuns: 30, passed: 40 } as const
/** `financeAuditState`: how far those are that come after it. */
export const finance = { ...financeAudits, paymentRuns: 10, writeOffRuns: 30, passed: 40 } as const

type Quotation = api.SupplierQuotation & { deviceInfoId: number }

export interface PurchaseLine extends api.PurchaseItem {
  id: number
  deviceInfoId: number
  quotations: Quotation[]
  /** The order in the mall by which it is bought. */
  mallOrderId?: number
  /** As the stock-in document has it with which it has been received. */
  stored?: WarehouseDocument['lines'][number]
}

/** An order placed with one channel of the mall, which its purchase keeps. */
export interface PlacedOrder extends api.MallOrder, api.MallOrderDetail {
  orderId: number
  commodities: (api.OrderedCommodity & { deviceInfoId?: api.Id })[]
  transportOrder?: string
}

/** What the applicant says beside the spares. Whatever the app adds to it is kept and shown with the rest. */
type Wishes = Omit<
  api.PurchaseApplication,
  'applyType' | 'products' | 'purchaseId' | 'companyTenantId' | 'destinationId' | 'urgency'
>

/** What people have said of a purchase, as its page shows it. */
type Told = Wishes &
  Pick<
    api.PurchaseRequest,
    'urgency' | 'cancelReason' | 'rejectReason' | 'waitPurchaseTime' | 'purchaseTime' | 'confirmName'
  >

export interface Purchase {
  told: Told
  id: number
  /** From another range than `id`. */
  purchaseId: number
  purchaseNum: string
  state: number
  /** Since when it has been in its state. */
  since: string
  /** 1 an order to an outside provider, 2 a company, 3 an operator. */
  applyType: 1 | 2 | 3
  purchaseFrom: number
  /** 1: refills a warehouse. */
  subPurchaseFrom?: number
  applicant: User
  applicationTime: string
  order?: OutRepair
  lines: PurchaseLine[]
  destination?: api.ShippingAddress

  confirmers: User[]
  buyers: User[]
  receivers: User[]

  /** 2: the new approval flow. */
  version: 1 | 2
  auditState: number
  financeAuditState: number
  /** 1 monthly settlement with a partner, 2 payment to another supplier. */
  paymentType?: number
  submittedBy?: User

  mallOrders: PlacedOrder[]
  bill?: api.AccountBill
  /** The customer's bill for it, among those of his order. */
  customerBillId?: number
  /** Where the first goods went: the others follow. */
  warehouse?: Warehouse
  /** Its spares have been taken for the repair. */
  isUsed?: boolean
}

/** The part of the world in which things are bought. */
export interface Market extends Stores {
  suppliers: api.SupplierAddress[]
  purchases: Purchase[]
  /** Where parcels are, by their number, the latest event first. */
  parcels: Map<string, api.TraceEvent[]>
}

export const billTypeOfPurchase = ({ purchaseFrom }: Pick<Purchase, 'purchaseFrom'>) =>
  billTypes[purchaseFrom]

/** All approvals of a purchase, the latest first. */
export const purchaseFlows = ({ flows }: Pick<Market, 'flows'>, purchase: Purchase) =>
  flowsOf(flows, billTypeOfPurchase(purchase), purchase.id)
export const runningApproval = (market: Pick<Market, 'flows'>, purchase: Purchase): Flow | undefined =>
  purchaseFlows(market, purchase).find(isRunning)

/** Yuan for the lines that are bought in one way, or for all. */
export const totalOf = ({ lines }: Purchase, way?: number) =>
  toWholeCents(
    lines
      .filter(({ purchaseWay }) => !way || purchaseWay === way)
      .reduce((sum, { truePrice, stockNum }) => sum + Number(truePrice ?? 0) * stockNum, 0),
  )

export function moveTo(purchase: Purchase, next: number, time: string) {
  purchase.state = next
  purchase.since = time
}

export const stale = '该采购单已处理，请刷新'
export const mustBe = (purchase: Purchase, ...states: number[]) => {
  if (!states.includes(purchase.state)) refuse(stale)
}
export const mustBeAmong = (user: User, people: User[], message: string) => {
  if (!people.includes(user)) refuse(message)
}

/* Asking for it */

interface Application extends Wishes {
  applyType: 1 | 2 | 3
  products: api.PurchaseApplicationItem[]
  urgency?: api.Id
  purchaseFrom?: number
  subPurchaseFrom?: number
  order?: OutRepair
  destination?: api.ShippingAddress
  /** The request that was sent back and is mended now. */
  edited?: Purchase
  version?: 1 | 2
  buyers?: User[]
  time?: string
}

function createLines(purchase: Pick<Purchase, 'id' | 'purchaseId'>, products: api.PurchaseApplicationItem[]) {
  return products.map((product, index): PurchaseLine => ({
    purchaseWay: -1,
    quotations: [],
    ...product,
    stockNum: Number(product.stockNum),
    id: purchase.id * 1000 + index + 1,
    deviceInfoId: purchase.purchaseId * 1000 + index + 1,
    purchaseId: purchase.purchaseId,
  }))
}

export function applyForPurchase(market: Market, user: User, application: Application): Purchase {
  const { applyType, purchaseFrom, subPurchaseFrom, order, destination, edited, ...rest } = application
  const { version = 2, buyers, products, urgency, time = now(), ...wishes } = rest
  if (!products?.length) refuse('备件不能为空')
  if (products.some(({ productName, productModel, stockNum }) => !productName || !productModel || !stockNum))
    refuse('请填写备件名称、规格型号和数量')
  if (edited) {
    mustBe(edited, state.returned)
    mustBeAmong(user, [edited.applicant], '只有申请人可以修改')
    Object.assign(edited.told, { remarks: undefined, ...wishes })
    edited.lines = createLines(edited, products)
    moveTo(edited, state.confirming, time)
    return edited
  }
  const count = market.purchases.length + 1
  const [id, purchaseId] = [20000 + count, 70500 + count]
  const operators = decidingOperators(market.users)
  const purchase: Purchase = {
    id,
    purchaseId,
    purchaseNum: documentNumber('CG', time, count, 4),
    state: state.confirming,
    since: time,
    applyType,
    purchaseFrom:
      purchaseFrom ?? (applyType === 3 ? operations : order?.orderType === 2 ? scattered : wholePackage),
    subPurchaseFrom,
    applicant: user,
    applicationTime: time,
    told: {
      ...wishes,
      organId: wishes.organId || user.organId!,
      organName: wishes.organName || user.organName,
      urgency: Number(urgency) || undefined,
    },
    destination,
    order,
    lines: createLines({ id, purchaseId }, products),
    confirmers: [operators[0]],
    buyers: buyers ?? [operators[0]],
    receivers: operators,
    version,
    auditState: audit.none,
    financeAuditState: finance.none,
    mallOrders: [],
  }
  market.purchases.push(purchase)
  return purchase
}

type Confirmation = Omit<api.PurchaseConfirmation, 'id' | 'destinationId'> & {
  destination?: api.ShippingAddress
  time?: string
}

/** Where a purchase goes from its confirmation: accepted, sent back or refused. */
const confirmed: Record<string, number> = { 1: state.waiting, 2: state.returned, 3: state.cancelled }

export function confirmPurchase(purchase: Purchase, user: User, confirmation: Confirmation) {
  const { remarks, urgency, products, destination, time = now() } = confirmation
  const next = confirmed[confirmation.state] ?? refuse('请选择确认结果')
  mustBe(purchase, state.confirming)
  mustBeAmong(user, purchase.confirmers, '您不是该采购单的确认人')
  if (next === state.waiting) {
    updateLines(purchase, products)
    if (purchase.lines.some(({ price }) => price === undefined || price === '')) refuse('请输入预估单价')
    purchase.destination = destination
    Object.assign(purchase.told, { urgency: Number(urgency), waitPurchaseTime: time })
  } else if (!remarks) refuse('请输入原因')
  Object.assign(purchase.told, { remarks, confirmName: user.nickname, rejectReason: undefined })
  if (next === state.cancelled) purchase.told.cancelReason = remarks
  moveTo(purchase, next, time)
}

/** Takes over what the app has entered for some lines; it names them by either of their ids. */
export function updateLines(purchase: Purchase, products: api.PricedLine[] = []) {
  const updates = products.map(({ id, deviceInfoId, ...fields }) => {
    const line = purchase.lines.find(
      one => one.id === Number(id) || (id === undefined && one.deviceInfoId === Number(deviceInfoId)),
    )
    return { line: line ?? refuse('备件不存在，请刷新'), fields }
  })
  for (const { line, fields } of updates)
    Object.assign(line, fields, { stockNum: Number(fields.stockNum ?? line.stockNum) })
}

/** Sends a purchase that is being priced back to whoever has confirmed it. */
export function returnToConfirmation(purchase: Purchase, rejectReason: string, time = now()) {
  mustBe(purchase, state.waiting, state.refused)
  purchase.told.rejectReason = rejectReason
  purchase.auditState = audit.none
  moveTo(purchase, state.confirming, time)
}

/** What the mall still delivers. A supplier cancels an order when he has run out. */
export const openOrders = ({ mallOrders }: Purchase) =>
  mallOrders.filter(({ status }) => status !== onlineStatusMap.codes.cancelled)

export function cancelMallOrder({ lines }: Purchase, order: PlacedOrder) {
  order.status = onlineStatusMap.codes.cancelled
  for (const line of lines) if (line.mallOrderId === order.orderId) line.mallOrderId = undefined
}

export function dropPurchase(purchase: Purchase, cancelReason: string, time = now()) {
  purchase.told.cancelReason = cancelReason
  for (const order of purchase.mallOrders) order.status = onlineStatusMap.codes.cancelled
  moveTo(purchase, state.cancelled, time)
}

export function cancelPurchase(market: Market, purchase: Purchase, cancelReason: string, time = now()) {
  mustBe(purchase, state.waiting, state.auditing, state.refused)
  const flow = runningApproval(market, purchase)
  if (flow)
    Object.assign(flow, { approveStatus: approveStatusEnu.rejected, comments: '采购已取消', auditTime: time })
  dropPurchase(purchase, cancelReason, time)
}

/* Quotations */

/** A supplier offers to deliver a line. */
export function quote(line: PurchaseLine, supplierName: string, price: number, createdTime = now()) {
  line.quotations.push({
    quotationId: line.deviceInfoId * 10 + line.quotations.length + 1,
    deviceInfoId: line.deviceInfoId,
    supplierName,
    state: quotationStates.offered,
    price: toPiecePrice(price),
    expectedArrival: dayjs(createdTime)
      .add(3 + line.quotations.length * 2, 'day')
      .format('YYYY-MM-DD'),
    remarks: '含税含运费，现货',
    createdTime,
    link: `https://supplier.invalid/offers/${line.deviceInfoId}`,
  })
}

const quotationStates = { offered: 2002, accepted: 2003 } as const

/** Buys a line as a supplier has offered it; without an offer the line is open again. */
export function acceptQuotation(purchase: Purchase, user: User, line: PurchaseLine, quotationId?: api.Id) {
  mustBe(purchase, state.waiting)
  mustBeAmong(user, purchase.buyers, '您不是该采购单的采购人')
  const offer = line.quotations.find(one => String(one.quotationId) === String(quotationId))
  if (quotationId !== undefined && !offer) refuse('该报价已失效，请刷新')
  for (const one of line.quotations)
    one.state = one === offer ? quotationStates.accepted : quotationStates.offered
  Object.assign(line, {
    quotationId: offer?.quotationId,
    purchaseWay: offer ? purchaseWays.offline : -1,
    channelName: offer?.supplierName,
    truePrice: offer?.price,
    expectedArrival: offer?.expectedArrival,
    introduction: offer?.link,
    remarks: offer?.remarks,
  })
}

/* The mall */

/**
 * Keeps the orders that somebody has placed in the mall, one for each channel: for a purchase whose lines they serve
 * (each commodity names its line by `deviceInfoId`), or as a new purchase, which then waits to be submitted.
 */
export function placeMallOrders(
  market: Market,
  user: User,
  orders: PlacedOrder[],
  purchase?: Purchase,
  time = now(),
): Purchase {
  const goods = orders.flatMap(({ orderId, commodities }) =>
    commodities.map(commodity => ({ ...commodity, orderId, commodity })),
  )
  const lineFor = ({ lines }: Purchase, { deviceInfoId }: { deviceInfoId?: api.Id }) =>
    lines.find(line => line.deviceInfoId === Number(deviceInfoId))
  const ordered = purchase && goods.map(item => lineFor(purchase, item)).find(line => line?.mallOrderId)
  if (ordered) refuse(`${ordered.productName}已经下单`)
  const target =
    purchase ??
    applyForPurchase(market, user, {
      applyType: 3,
      purchaseFrom: independent,
      organId: '',
      buyers: [user],
      time,
      products: goods.map(({ commodityName, modelType, purchaseNumber, image, extSkuId }) => ({
        productName: commodityName,
        productModel: modelType || extSkuId,
        stockNum: purchaseNumber,
        picFiles: image ? [{ viewPath: image, archivePath: image }] : [],
      })),
    })
  for (const [index, { orderId, commodity, price, channelId }] of goods.entries()) {
    if (!purchase) commodity.deviceInfoId = target.lines[index].deviceInfoId
    const line = lineFor(target, commodity)
    const bought = { purchaseWay: purchaseWays.mall, truePrice: price, channelId, taxRate: 0.13 }
    if (line) Object.assign(line, { ...bought, mallOrderId: orderId })
  }
  target.mallOrders.push(...orders)
  if (!purchase) {
    target.paymentType = purchasePayments.monthly
    moveTo(target, state.auditing, time)
  }
  return target
}
