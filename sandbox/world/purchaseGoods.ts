import dayjs from 'dayjs'
import type * as api from '@/common/api'
import { onlineStatusMap, purchaseSources } from '@/common/constant/purchase'
import { refuse } from '../envelope'
import {
  moveTo,
  mustBe,
  mustBeAmong,
  openOrders,
  purchaseState,
  stale,
  updateLines,
  type Market,
  type Purchase,
  type PurchaseLine,
} from './purchases'
import { now } from './time'
import type { User } from './users'
import {
  goodsOf,
  requestMove,
  stockLine,
  stockSources,
  stockState,
  type Goods,
  type Stores,
  type WarehouseDocument,
} from './warehouse'

/* What has been ordered: on its way, into a warehouse or straight to the customer. */

const state = purchaseState

export function trackPurchase(purchase: Purchase, user: User, products: api.PricedLine[]) {
  mustBe(purchase, state.buying)
  mustBeAmong(user, purchase.buyers, '您不是该采购单的采购人')
  updateLines(
    purchase,
    products.map(({ id, expectedArrival, transportOrder }) => ({ id, expectedArrival, transportOrder })),
  )
}

/** Whether something of it is still with its supplier. */
export const isToBeSent = ({ parcels }: Market, purchase: Purchase) =>
  purchase.state === state.buying &&
  (purchase.lines.some(
    ({ mallOrderId, transportOrder = '' }) => !mallOrderId && !parcels.has(transportOrder),
  ) ||
    openOrders(purchase).some(({ messageState }) => messageState !== 1))

/** The suppliers send what has been ordered. */
export function shipPurchase(market: Market, purchase: Purchase, time = now()) {
  mustBe(purchase, state.buying)
  const offline = purchase.lines.filter(({ mallOrderId }) => !mallOrderId)
  for (const line of offline) {
    // The buyer may have recorded what the supplier has told him.
    line.transportOrder ||= `SF${purchase.purchaseId}0918`
    line.expectedArrival ||= dayjs(time).add(1, 'day').format('YYYY-MM-DD')
  }
  const { purchaseTime = time } = purchase.told
  const hours = Math.min(11, dayjs(time).diff(purchaseTime, 'hour', true))
  /** When that part of the way was left behind. */
  const after = (share: number) =>
    dayjs(time)
      .subtract(hours * (1 - share), 'hour')
      .format('YYYY-MM-DD HH:mm:ss')
  const ordered = openOrders(purchase)
  for (const parcel of new Set([...offline, ...ordered].map(one => one.transportOrder!))) {
    market.parcels.set(parcel, [
      { msgTime: time, operator: '包正阳', content: '快件已到达常州武进营业点，正在派送' },
      { msgTime: after(0.6), operator: '无锡转运中心', content: '快件离开无锡转运中心，发往常州' },
      { msgTime: after(0.2), operator: '商家', content: '商家已发货，快件已揽收' },
      ...(market.parcels.get(parcel) ?? []),
    ])
  }
  for (const placed of ordered)
    Object.assign(placed, { status: onlineStatusMap.codes.completed, messageState: 1 })
}

/** Whether a line can be received now. */
const hasArrived = ({ mallOrders }: Purchase, { mallOrderId, transportOrder, stored }: PurchaseLine) =>
  !stored &&
  (mallOrderId
    ? mallOrders.find(({ orderId }) => orderId === mallOrderId)?.messageState === 1
    : Boolean(transportOrder))

export const canReceive = (purchase: Purchase) =>
  purchase.state === state.buying && purchase.lines.some(line => hasArrived(purchase, line))

/** What can still be received. */
export const receivableLines = (purchase: Purchase) => purchase.lines.filter(({ stored }) => !stored)

/** What a purchase says of a spare, in the words of the warehouse. */
const boughtGoods = (line: PurchaseLine): Goods => ({
  productName: line.productName,
  productModel: line.productModel,
  productBrand: line.brand,
  categoryId: line.deviceTypeId,
  path: line.picFiles?.[0]?.viewPath,
})

type Receipt = Omit<api.ReceiptConfirmation, 'purchaseId' | 'warehouseName'> & { time?: string }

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
    lines: chosen.map(({ line, productId }) => ({
      ...boughtGoods(line),
      spare: market.storedSpares.find(
        spare => spare.warehouse === warehouse && spare.productId === Number(productId),
      ),
      num: line.stockNum,
      cost: {
        purchasePrice: Number(line.truePrice),
        taxRate: line.taxRate,
        invoiceType: Number(line.invoiceType ?? 1),
        purchaseId: purchase.purchaseId,
      },
    })),
  })
  for (const [index, { line }] of chosen.entries()) line.stored = document.lines[index]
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
    for (const line of purchase.lines) if (lines.includes(line.stored!)) line.stored = undefined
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
      lines: lines.map(({ spare, num }) => stockLine(spare!, num)),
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
      lines: returned.map(part => ({ ...goodsOf(part), num: Number(part.stockNum) })),
    })
  purchase.isUsed = true
  if (purchase.state === state.arrived) moveTo(purchase, state.done, now())
}

/* Goods that go straight to the customer */

export const isForCustomer = ({ purchaseFrom, order: repair }: Purchase) =>
  purchaseFrom === purchaseSources.scattered && Boolean(repair)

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
