import type * as api from '@/common/api'
import {
  onlineStatusMap,
  purchaseApprovals,
  purchasePayments,
  purchaseSources,
  purchaseWays,
} from '@/common/constant/purchase'
import { refuse } from '../envelope'
import { decideFlow, oneAfterTheOther, startFlow, withdrawFlow, type FlowDecision } from './flows'
import { toWholeCents } from './money'
import { billId, createBill } from './outRepairs'
import {
  audit,
  billTypeOfPurchase,
  finance,
  moveTo,
  mustBe,
  mustBeAmong,
  openOrders,
  purchaseState,
  runningApproval,
  stale,
  totalOf,
  updateLines,
  type Market,
  type Purchase,
} from './purchases'
import { now } from './time'
import type { User } from './users'

/* What has to be agreed to before a purchase is ordered, and before its suppliers are paid. */

const state = purchaseState
const { request, seal, payment, writeOff } = purchaseApprovals
const { independent, scattered } = purchaseSources
const { monthly, single } = purchasePayments

interface Submission {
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
    purchase.paymentType = Number(sent.paymentType) || purchase.paymentType || monthly
    purchase.auditState = audit.requestRuns
  } else if (purchase.paymentType !== single) refuse('合作供方月结，无需该审批')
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
  purchase.auditState = audit.passed
  purchase.told.purchaseTime = time
  for (const placed of openOrders(purchase)) {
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
  } else if (kind === request && purchase.paymentType === single) purchase.auditState = audit.sealDue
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

type BillSubmission = Omit<api.AccountBillSubmission, 'id' | 'purchaseId'> & { time?: string }

export function sendBill(purchase: Purchase, user: User, sent: BillSubmission) {
  const { products, items, totalPrice, totalTruePrice, paymentType, time = now() } = sent
  mustBe(purchase, state.waiting, state.refused)
  mustBeAmong(user, purchase.buyers, '您不是该采购单的采购人')
  if (purchase.purchaseFrom !== scattered) refuse('只有零散采购需要发送账单')
  // The old flow has no other way on than a new bill.
  if (purchase.version === 2 && purchase.bill?.payTime) refuse('账单已支付，请直接提交审批')
  updateLines(purchase, products)
  checkLines(purchase)
  // It has one decimal, which the rounded sums don't give exactly.
  const factor = Math.round((Number(totalTruePrice) / (Number(totalPrice) || 1)) * 10) / 10
  purchase.paymentType = Number(paymentType) || monthly
  for (const placed of openOrders(purchase)) placed.totalTruePrice = toWholeCents(placed.totalPrice * factor)
  purchase.bill = {
    offline: items
      .filter(({ purchaseWay }) => purchaseWay === purchaseWays.offline)
      .map(({ commodityName = '', purchaseNumber = 1, price, truePrice }) => ({
        commodityName,
        purchaseNumber,
        price: Number(price),
        truePrice: Number(truePrice),
      })),
    online: openOrders(purchase).map(
      ({ orderId, channelId, extOrderId, commodities, totalPrice: price }) => ({
        orderId,
        channelId,
        extOrderId,
        commodities,
        price,
        truePrice: toWholeCents(price * factor),
      }),
    ),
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
    // The parts of an order in the mall come to some cents more or less than the whole.
    bill.totalPrice = Number(totalTruePrice).toFixed(2)
    purchase.bill.payBillNum = bill.quotationNumber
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
  const paid = purchase.order?.spareBills.find(({ id }) => id === purchase.customerBillId)
  Object.assign(purchase.bill!, {
    paymentType,
    payPerson,
    payTime: time,
    payWater: paid?.paymentNumber ?? `${Date.now()}${purchase.id}`,
  })
  purchase.auditState = audit.requestRuns
  moveTo(purchase, state.auditing, time)
  startApproval(market, purchase, purchase.buyers[0], request, { time })
}
