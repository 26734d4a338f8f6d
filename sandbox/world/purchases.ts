import type * as api from '@/common/api'
import { approveStatusEnu } from '@/common/constant/approval'
import { billTypeEnu, documentKinds } from '@/common/constant/documents'
import {
  onlineStatusMap,
  purchaseApprovals,
  purchaseSources,
  purchaseStateMap,
  purchaseWays,
} from '@/common/constant/purchase'
import { refuse } from '../envelope'
import {
  decideFlow,
  flowsOf,
  isRunning,
  oneAfterTheOther,
  startFlow,
  withdrawFlow,
  type Flow,
  type FlowDecision,
} from './flows'
import { toWholeCents } from './money'
import { billId, createBill, type OutRepair } from './outRepairs'
import { dateOn, documentNumber, hoursAgo, now } from './time'
import { decidingOperators, type User } from './users'
import {
  requestMove,
  stockSources,
  stockState,
  type Stores,
  type Warehouse,
  type WarehouseDocument,
} from './warehouse'

/*
 * What is bought through the platform, and every step by which a purchase gets on. Requests come from companies, from
 * their orders to outside providers, from the operators and from the mall.
 *
 *   8000 confirm → 8010 price the lines → 8020 approvals → 8040 goods on their way → 8050 arrived → 8060 done
 *
 * A scattered purchase is paid first: 8010 → 8030 bill → 8020. Its goods go straight to the customer.
 */

export const purchaseState = purchaseStateMap.codes
const state = purchaseState
const { wholePackage, independent, scattered, operations } = purchaseSources
const { request, seal, payment, writeOff } = purchaseApprovals

const [packageType, independentType, scatteredType] = documentKinds.purchase.types
/** The type under which the approvals of a purchase run, by its source. */
const billTypes: Record<number, number> = {
  [wholePackage]: packageType,
  [independent]: independentType,
  [scattered]: scatteredType,
  [operations]: billTypeEnu.own_purchase,
}

/** `auditState`: how far the approvals are that come before the order. */
const audit = { none: 0, requestRuns: 10, sealDue: 20, sealRuns: 30, passed: 40 } as const
/** `financeAuditState`: how far those are that come after it. */
export const finance = {
  none: 0,
  paymentRuns: 10,
  writeOffDue: 20,
  writeOffRuns: 30,
  passed: 40,
  refused: 50,
} as const

type Quotation = api.SupplierQuotation & { deviceInfoId: number }

export interface PurchaseLine extends api.PurchaseItem {
  id: number
  deviceInfoId: number
  quotations: Quotation[]
  /** The order in the mall by which it is bought. */
  mallOrderId?: number
  /** The stock-in document that it has come with. */
  stockInId?: number
  isReceived?: boolean
}

/** An order placed with one channel of the mall, which its purchase keeps. */
export interface PlacedOrder extends api.MallOrder, api.MallOrderDetail {
  orderId: number
  commodities: (api.OrderedCommodity & { deviceInfoId?: api.Id })[]
  transportOrder?: string
}

type Told = Pick<
  api.PurchaseRequest,
  | 'urgency'
  | 'organId'
  | 'organName'
  | 'customerCostCenter'
  | 'remarks'
  | 'cancelReason'
  | 'rejectReason'
  | 'waitPurchaseTime'
  | 'purchaseTime'
  | 'confirmName'
>

export interface Purchase extends Told {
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

function moveTo(purchase: Purchase, next: number, time: string) {
  purchase.state = next
  purchase.since = time
}

const stale = '该采购单已处理，请刷新'
const mustBe = (purchase: Purchase, ...states: number[]) => {
  if (!states.includes(purchase.state)) refuse(stale)
}
const mustBeAmong = (user: User, people: User[], message: string) => {
  if (!people.includes(user)) refuse(message)
}

/* Asking for it */

interface Application extends Pick<
  api.PurchaseApplication,
  'organId' | 'organName' | 'products' | 'urgency' | 'remarks' | 'customerCostCenter'
> {
  applyType: 1 | 2 | 3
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
    id: purchase.id * 100 + index + 1,
    deviceInfoId: purchase.purchaseId * 100 + index + 1,
    purchaseId: purchase.purchaseId,
  }))
}

export function applyForPurchase(market: Market, user: User, application: Application): Purchase {
  const { applyType, order, products, edited, organId, organName, remarks, time = now() } = application
  if (!products?.length) refuse('备件不能为空')
  if (products.some(({ productName, productModel, stockNum }) => !productName || !productModel || !stockNum))
    refuse('请填写备件名称、规格型号和数量')
  if (edited) {
    mustBe(edited, state.returned)
    mustBeAmong(user, [edited.applicant], '只有申请人可以修改')
    Object.assign(edited, { organId, organName, remarks: undefined, lines: createLines(edited, products) })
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
      application.purchaseFrom ??
      (applyType === 3 ? operations : order?.orderType === 2 ? scattered : wholePackage),
    subPurchaseFrom: application.subPurchaseFrom,
    applicant: user,
    applicationTime: time,
    organId: organId || user.organId,
    organName: organName || user.organName,
    urgency: Number(application.urgency) || undefined,
    remarks,
    customerCostCenter: application.customerCostCenter,
    destination: application.destination,
    order,
    lines: createLines({ id, purchaseId }, products),
    confirmers: [operators[0]],
    buyers: application.buyers ?? [operators[0]],
    receivers: operators,
    version: application.version ?? 2,
    auditState: audit.none,
    financeAuditState: finance.none,
    mallOrders: [],
  }
  market.purchases.push(purchase)
  return purchase
}

export type Confirmation = Omit<api.PurchaseConfirmation, 'id' | 'destinationId'> & {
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
    Object.assign(purchase, { urgency: Number(urgency), destination, waitPurchaseTime: time })
  } else if (!remarks) refuse('请输入原因')
  Object.assign(purchase, { remarks, confirmName: user.nickname, rejectReason: undefined })
  if (next === state.cancelled) purchase.cancelReason = remarks
  moveTo(purchase, next, time)
}

/** Takes over what the app has entered for some lines; it names them by either of their ids. */
function updateLines(purchase: Purchase, products: api.PricedLine[] = []) {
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
  Object.assign(purchase, { rejectReason, auditState: audit.none })
  moveTo(purchase, state.confirming, time)
}

export function cancelPurchase(market: Market, purchase: Purchase, cancelReason: string, time = now()) {
  mustBe(purchase, state.waiting, state.auditing, state.refused)
  const flow = runningApproval(market, purchase)
  if (flow)
    Object.assign(flow, { approveStatus: approveStatusEnu.rejected, comments: '采购已取消', auditTime: time })
  purchase.cancelReason = cancelReason
  for (const order of purchase.mallOrders) order.status = onlineStatusMap.codes.cancelled
  moveTo(purchase, state.cancelled, time)
}

/* Quotations */

/** A supplier offers to deliver a line. */
export function quote(line: PurchaseLine, supplierName: string, price: number, createdTime = now()) {
  line.quotations.push({
    quotationId: line.deviceInfoId * 10 + line.quotations.length + 1,
    deviceInfoId: line.deviceInfoId,
    supplierName,
    state: quotationStates.offered,
    price: toWholeCents(price),
    expectedArrival: dateOn(3 + line.quotations.length * 2),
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

/* Approvals */

export interface Submission {
  products?: api.PricedLine[]
  paymentType?: api.Id
  ccUserIds?: api.Id[]
  fileArchives?: string[]
  time?: string
}

/** Which of the four approvals a submission starts, which doesn't say so itself. */
function nextApproval({ state: at, auditState, financeAuditState }: Purchase) {
  if (at === state.buying || at === state.done)
    return financeAuditState === finance.writeOffDue ? writeOff : payment
  return auditState === audit.sealDue ? seal : request
}

const checkLines = ({ lines }: Purchase) => {
  for (const { productName, purchaseWay, truePrice, mallOrderId } of lines) {
    if (purchaseWay === purchaseWays.mall && !mallOrderId) refuse(`${productName}还没有在商城下单`)
    if (purchaseWay !== purchaseWays.mall && !(Number(truePrice) >= 0.01))
      refuse(`请输入${productName}的含税单价`)
  }
}

function startApproval(market: Market, purchase: Purchase, user: User, auditType: number, sent: Submission) {
  const { ccUserIds = [], fileArchives = [], time } = sent
  purchase.submittedBy = user
  startFlow(market.flows, {
    billType: billTypeOfPurchase(purchase),
    billId: purchase.id,
    startedBy: user,
    steps: oneAfterTheOther(market.users),
    time,
    auditType,
    // What the mall delivers is settled by the month: later approvals are about the rest.
    price: auditType === request ? totalOf(purchase) : totalOf(purchase, purchaseWays.offline),
    version: purchase.version,
    ccUsers: market.users
      .filter(({ userId }) => ccUserIds.map(Number).includes(userId))
      .map(({ userId, nickname }) => ({ userId, nickname })),
    files: fileArchives.map(path => ({ viewPath: path, archivePath: path })),
  })
}

export function submitApproval(market: Market, purchase: Purchase, user: User, sent: Submission) {
  const { time = now() } = sent
  mustBeAmong(user, purchase.buyers, '您不是该采购单的采购人')
  if (runningApproval(market, purchase)) refuse('审批正在进行，请刷新')
  const kind = nextApproval(purchase)
  if (kind === request) {
    mustBe(purchase, state.waiting, state.refused, state.auditing)
    if (purchase.purchaseFrom === scattered && !purchase.bill?.payTime) refuse('请先发送账单')
    updateLines(purchase, sent.products)
    checkLines(purchase)
    purchase.paymentType = Number(sent.paymentType) || purchase.paymentType || 1
    purchase.auditState = audit.requestRuns
  } else if (purchase.paymentType !== 2) refuse('合作供方月结，无需该审批')
  if (kind === seal) purchase.auditState = audit.sealRuns
  if (kind === payment) {
    if (![finance.none, finance.refused].some(due => due === purchase.financeAuditState)) refuse(stale)
    purchase.financeAuditState = finance.paymentRuns
  }
  if (kind === writeOff) purchase.financeAuditState = finance.writeOffRuns
  if (kind === request || kind === seal) moveTo(purchase, state.auditing, time)
  startApproval(market, purchase, user, kind, sent)
}

/** The suppliers get their orders. */
function order(market: Market, purchase: Purchase, time: string) {
  Object.assign(purchase, { auditState: audit.passed, purchaseTime: time })
  for (const placed of purchase.mallOrders) {
    Object.assign(placed, { status: onlineStatusMap.codes.confirmed, messageState: 4 })
    placed.transportOrder ??= `JD${placed.orderId}86`
    market.parcels.set(placed.transportOrder, [
      { msgTime: time, operator: '仓库', content: '商家已接单，正在备货' },
    ])
  }
  moveTo(purchase, state.buying, time)
}

export function decidePurchase(market: Market, purchase: Purchase, user: User, decision: FlowDecision) {
  const { agrees, time = now() } = decision
  const flow = runningApproval(market, purchase)
  if (!decideFlow(flow, user, decision)) return
  const kind = flow!.auditType
  if (kind === payment) purchase.financeAuditState = agrees ? finance.writeOffDue : finance.refused
  else if (kind === writeOff) purchase.financeAuditState = agrees ? finance.passed : finance.writeOffDue
  else if (!agrees) {
    purchase.auditState = kind === seal ? audit.sealDue : audit.none
    moveTo(purchase, state.refused, time)
  } else if (kind === request && purchase.paymentType === 2) purchase.auditState = audit.sealDue
  else order(market, purchase, time)
}

export function withdrawApproval(market: Market, purchase: Purchase, user: User, time = now()) {
  const flow = runningApproval(market, purchase)
  withdrawFlow(market.flows, flow, user)
  if (flow!.auditType === payment) purchase.financeAuditState = finance.none
  else if (flow!.auditType === writeOff) purchase.financeAuditState = finance.writeOffDue
  else if (flow!.auditType === seal) purchase.auditState = audit.sealDue
  else {
    purchase.auditState = audit.none
    // What has been paid for or ordered already isn't priced again.
    const isPriced = [independent, scattered].some(source => source === purchase.purchaseFrom)
    moveTo(purchase, isPriced ? state.auditing : state.waiting, time)
  }
}

/* The bill of a scattered purchase */

export type BillSubmission = Omit<api.AccountBillSubmission, 'id' | 'purchaseId'> & { time?: string }

export function sendBill(purchase: Purchase, user: User, sent: BillSubmission) {
  const { products, items, totalPrice, totalTruePrice, paymentType, time = now() } = sent
  mustBe(purchase, state.waiting, state.refused)
  mustBeAmong(user, purchase.buyers, '您不是该采购单的采购人')
  if (purchase.purchaseFrom !== scattered) refuse('只有零散采购需要发送账单')
  if (purchase.bill?.payTime) refuse('账单已支付，请直接提交审批')
  updateLines(purchase, products)
  checkLines(purchase)
  const factor = Number(totalTruePrice) / (Number(totalPrice) || 1)
  purchase.paymentType = Number(paymentType) || 1
  purchase.bill = {
    offline: items
      .filter(({ purchaseWay }) => purchaseWay === purchaseWays.offline)
      .map(({ commodityName = '', purchaseNumber = 1, price, truePrice }) => ({
        commodityName,
        purchaseNumber,
        price: Number(price),
        truePrice: Number(truePrice),
      })),
    online: purchase.mallOrders.map(({ orderId, channelId, extOrderId, commodities, totalPrice: price }) => ({
      orderId,
      channelId,
      extOrderId,
      commodities,
      price,
      truePrice: toWholeCents(price * factor),
    })),
    totalPrice: Number(totalPrice),
    totalTruePrice: Number(totalTruePrice),
    payBillNum: `ZD${purchase.purchaseId}`,
    createdTime: time,
  }
  if (purchase.order) {
    const bill = createBill(
      billId(purchase.order),
      3,
      items.map(({ commodityName = '', modelType, purchaseNumber: number = 1, truePrice }) => ({
        item: commodityName,
        model: modelType,
        number,
        fee: Number(truePrice),
      })),
      time,
    )
    purchase.order.spareBills.push(bill)
    purchase.customerBillId = bill.id
  }
  moveTo(purchase, state.paying, time)
}

/** The customer has paid: the request approval starts by itself. */
export function payPurchase(
  market: Market,
  purchase: Purchase,
  { paymentType, payPerson, time = now() }: { paymentType: number; payPerson: string; time?: string },
) {
  mustBe(purchase, state.paying)
  Object.assign(purchase.bill!, {
    paymentType,
    payPerson,
    payTime: time,
    payWater: `${Date.now()}${purchase.id}`,
  })
  purchase.auditState = audit.requestRuns
  moveTo(purchase, state.auditing, time)
  startApproval(market, purchase, purchase.buyers[0], request, { time })
}

/* Goods on their way */

export function trackPurchase(purchase: Purchase, user: User, products: Partial<api.PurchaseItem>[]) {
  mustBe(purchase, state.buying)
  mustBeAmong(user, purchase.buyers, '您不是该采购单的采购人')
  updateLines(
    purchase,
    products.map(({ id, expectedArrival, transportOrder }) => ({ id, expectedArrival, transportOrder })),
  )
}

/** The suppliers send what has been ordered. */
export function shipPurchase(market: Market, purchase: Purchase, time = now()) {
  mustBe(purchase, state.buying)
  const transportOrder = `SF${purchase.purchaseId}0918`
  const offline = purchase.lines.filter(({ mallOrderId }) => !mallOrderId)
  for (const line of offline)
    Object.assign(line, { transportOrder, expectedArrival: line.expectedArrival || dateOn(1) })
  const parcels = [
    ...(offline.length ? [transportOrder] : []),
    ...purchase.mallOrders.map(one => one.transportOrder!),
  ]
  for (const parcel of parcels) {
    market.parcels.set(parcel, [
      { msgTime: time, operator: '包正阳', content: '快件已到达常州武进营业点，正在派送' },
      { msgTime: hoursAgo(5), operator: '无锡转运中心', content: '快件离开无锡转运中心，发往常州' },
      { msgTime: hoursAgo(11), operator: '商家', content: '商家已发货，快件已揽收' },
      ...(market.parcels.get(parcel) ?? []),
    ])
  }
  for (const placed of purchase.mallOrders)
    Object.assign(placed, { status: onlineStatusMap.codes.completed, messageState: 1 })
}

/** Whether a line can be received now. */
const hasArrived = ({ mallOrders }: Purchase, { mallOrderId, transportOrder, isReceived }: PurchaseLine) =>
  !isReceived &&
  (mallOrderId
    ? mallOrders.find(({ orderId }) => orderId === mallOrderId)?.messageState === 1
    : Boolean(transportOrder))

export const canReceive = (purchase: Purchase) =>
  purchase.state === state.buying && purchase.lines.some(line => hasArrived(purchase, line))

/** What can still be received. */
export const receivableLines = (purchase: Purchase) => purchase.lines.filter(line => !line.isReceived)

export type Receipt = Omit<api.ReceiptConfirmation, 'purchaseId' | 'warehouseName'> & { time?: string }

/** Files what has arrived into a warehouse, whose keepers then have to take it in. */
export function receivePurchase(market: Market, purchase: Purchase, user: User, receipt: Receipt) {
  const { warehouseId, offline, online, image, fileName, time } = receipt
  if (!canReceive(purchase)) refuse('该采购单没有可收的货品，请刷新')
  mustBeAmong(user, purchase.receivers, '您不是该采购单的收货人')
  const warehouse =
    market.warehouses.find(one => one.warehouseId === Number(warehouseId)) ?? refuse('请先选择备件库')
  if (!image) refuse('请拍照确认')

  const deviceInfoOf = (orderItemId: api.Id) =>
    purchase.mallOrders
      .flatMap(({ commodities }) => commodities)
      .find(({ itemId }) => String(itemId) === String(orderItemId))?.deviceInfoId
  const chosen = [
    ...offline,
    ...online.map(({ orderItemId, productId }) => ({ deviceInfoId: deviceInfoOf(orderItemId), productId })),
  ].map(({ deviceInfoId, productId }) => {
    const line = receivableLines(purchase).find(one => one.deviceInfoId === Number(deviceInfoId))
    return { line: line ?? refuse('备件已收货，请刷新'), productId }
  })
  if (!chosen.length) refuse('请选择要入库的备件')

  const document = requestMove(market, {
    kind: 'in',
    source: purchase.order ? stockSources.purchase : stockSources.byHand,
    warehouse,
    applicant: user,
    tenantId: purchase.applicant.system === 'company' ? purchase.applicant.tenantId : undefined,
    order: purchase.order,
    purchaseId: purchase.purchaseId,
    photo: { path: image, pathName: fileName, pathType: fileName.split('.').at(-1) },
    time,
    lines: chosen.map(({ line, productId }) => {
      const {
        productName,
        productModel,
        brand,
        deviceTypeId,
        picFiles,
        stockNum,
        truePrice,
        taxRate,
        invoiceType,
      } = line
      return {
        spare: market.storedSpares.find(
          spare => spare.warehouse === warehouse && spare.productId === Number(productId),
        ),
        productName,
        productModel,
        productBrand: brand,
        categoryId: deviceTypeId,
        path: picFiles?.[0]?.viewPath,
        num: stockNum,
        cost: {
          purchasePrice: Number(truePrice),
          taxRate,
          invoiceType: Number(invoiceType ?? 1),
          purchaseId: purchase.purchaseId,
        },
      }
    }),
  })
  for (const { line } of chosen) Object.assign(line, { isReceived: true, stockInId: document.id })
  purchase.warehouse = warehouse
  if (!receivableLines(purchase).length) moveTo(purchase, state.arrived, time ?? now())
}

export const stockDocumentsOf = ({ warehouseDocuments }: Stores, { purchaseId }: Purchase) =>
  warehouseDocuments.filter(document => document.purchaseId === purchaseId)

/** A purchase gets on when its goods do. Called whenever a stock document has taken a step. */
export function followStock(market: Market, document: WarehouseDocument, time = now()) {
  const purchase = market.purchases.find(one => one.purchaseId === document.purchaseId)
  if (!purchase) return
  const { kind, state: step, lines, warehouse, order: repair } = document
  if (kind === 'in' && step === stockState.refused) {
    // The goods are still there: somebody has to file them again.
    for (const line of purchase.lines)
      if (line.stockInId === document.id) Object.assign(line, { isReceived: false, stockInId: undefined })
    if (purchase.state === state.arrived) moveTo(purchase, state.buying, time)
  }
  if (kind === 'in' && step === stockState.done && repair && document.source === stockSources.purchase)
    requestMove(market, {
      kind: 'out',
      source: stockSources.purchase,
      warehouse,
      applicant: purchase.applicant,
      reason: `${repair.repNumber} ${repair.deviceName}`,
      order: repair,
      purchaseId: purchase.purchaseId,
      time,
      lines: lines.map(({ spare, num }) => ({ spare: spare!, num })),
    })
  const isOpen = stockDocumentsOf(market, purchase).some(
    one => one.state === stockState.pending || one.state === stockState.waiting,
  )
  if (purchase.state === state.arrived && !isOpen) moveTo(purchase, state.done, time)
}

/** Hands the spares of a purchase out at once, and takes old parts back for them. */
export function issuePurchase(market: Market, purchase: Purchase, user: User, returned: api.ReturnedPart[]) {
  mustBe(purchase, state.arrived, state.done)
  if (purchase.isUsed) refuse('备件已发放，请刷新')
  if (returned.length)
    requestMove(market, {
      kind: 'in',
      source: stockSources.recycled,
      warehouse: purchase.warehouse ?? market.warehouses[0],
      applicant: user,
      order: purchase.order,
      purchaseId: purchase.purchaseId,
      lines: returned.map(({ productName, productModel, stockNum }) => ({
        productName,
        productModel,
        num: Number(stockNum),
      })),
    })
  purchase.isUsed = true
  if (purchase.state === state.arrived) moveTo(purchase, state.done, now())
}

/* Goods that go straight to the customer */

export const isForCustomer = ({ purchaseFrom, order: repair }: Purchase) =>
  purchaseFrom === scattered && Boolean(repair)

export function deliverToCustomer(purchase: Purchase, time = now()) {
  if (!canReceive(purchase) || !isForCustomer(purchase)) refuse(stale)
  moveTo(purchase, state.arrived, time)
}

/** The customer has them all, or confirms nothing. */
export function confirmDelivery(purchases: Purchase[]) {
  if (!purchases.every(purchase => purchase.state === state.arrived && isForCustomer(purchase)))
    refuse('备件已收货，请刷新')
  for (const purchase of purchases) moveTo(purchase, state.done, now())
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
    target.paymentType = 1
    moveTo(target, state.auditing, time)
  }
  return target
}
