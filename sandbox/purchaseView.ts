/*
 * Turns purchases of the sandbox world into the answers of the api, and works out what their state
 * implies: how long they are overdue, whose turn it is, and which approvals lie behind and ahead.
 * purchaseView gathers all of this for one user, and sparesOf reuses lineView for the spares of a
 * repair order. The approval cards take responsibleFor, urgencyName and applyUnitOf from here, so
 * a change to them shows there too. Everything is derived at the time of the call, and no purchase
 * is changed.
 */
import dayjs from 'dayjs'
import type * as api from '@/common/api'
import { purchaseApprovals, purchasePayments, purchaseStateMap, urgencyMap } from '@/common/constant/purchase'
import type { User } from './world'
import { departmentPath, platform } from './world/company'
import { approversNow, flowView } from './world/flows'
import type { OutRepair } from './world/outRepairs'
import { canReceive, isForCustomer, stockDocumentsOf } from './world/purchaseGoods'
import {
  billTypeOfPurchase,
  purchaseFlows,
  purchaseState as state,
  runningApproval,
  totalOf,
  type Market,
  type Purchase,
  type PurchaseLine,
} from './world/purchases'
import { categoryPath } from './world/spareCategories'
import { contentOf, documentView, goodsOf } from './world/warehouse'

/** How many hours a purchase may stay in a state. */
const patience: Partial<Record<number, number>> = {
  [state.confirming]: 24,
  [state.waiting]: 48,
  [state.auditing]: 24,
  [state.paying]: 72,
  [state.buying]: 168,
  [state.returned]: 72,
  [state.refused]: 48,
}

/** Seconds beyond that. */
export function overdueSeconds({ state: at, since }: Purchase) {
  const hours = patience[at]
  // A state without a limit is never overdue. Confirming allows 24 hours: after 25 hours 90000 -
  // 86400 gives 3600 seconds, and after 23 the negative difference becomes 0.
  return hours ? Math.max(0, dayjs().diff(since, 'second') - hours * 3600) : 0
}

/** Who has to do something with a purchase now. */
export function responsibleFor(market: Market, purchase: Purchase): User[] {
  // A running approval decides first, whatever the state says. Only without approvers does the
  // state count.
  const approvers = approversNow(runningApproval(market, purchase), market.users)
  if (approvers.length) return approvers
  if (purchase.state === state.confirming) return purchase.confirmers
  // The buyers also have their turn in auditing when no approver is due, and after a refusal, when
  // the purchase has to be submitted again.
  if ([state.waiting, state.auditing, state.refused].some(one => one === purchase.state))
    return purchase.buyers
  return canReceive(purchase) ? purchase.receivers : []
}

/**
 * Stands for an approval that is still to come: -1 as its status and no steps, so that readers of
 * auditVOS find an empty list.
 */
const notStarted = (auditType: number): api.ApprovalFlowItem => ({
  approveStatus: -1,
  auditType,
  auditVOS: [],
  createdName: '',
  createdTime: '',
})

/** The approvals that a purchase has passed and has before it, kind by kind. */
function auditRecords(market: Market, purchase: Purchase) {
  const flows = purchaseFlows(market, purchase).map(flowView)
  // A refused purchase is not in this list, so it counts as submitted and goes on showing its
  // approvals.
  const isSubmitted = ![state.confirming, state.waiting, state.paying, state.returned, state.cancelled].some(
    one => one === purchase.state,
  )
  const { request, ...later } = purchaseApprovals
  // The request for approval is due for any submitted purchase, the later kinds only if it is paid
  // in a single payment.
  const due = isSubmitted
    ? [request, ...(purchase.paymentType === purchasePayments.single ? Object.values(later) : [])]
    : []
  // The kinds come in the order of purchaseApprovals, not by time. Flows that exist are shown even
  // if their kind is not due, and a kind that is due without a flow gets a placeholder. With
  // single payment and only the request started, that is its flow followed by one placeholder for
  // each later kind.
  return Object.values(purchaseApprovals).flatMap(kind => {
    const own = flows.filter(({ auditType }) => auditType === kind)
    return own.length || !due.includes(kind) ? own : [notStarted(kind)]
  })
}

export const urgencyName = ({ told }: Purchase) => urgencyMap.label(told.urgency)?.title
/** Where the applicant works: a company, or a part of the park. */
export const applyUnitOf = ({ applicant: { system, companyName, organName } }: Purchase) =>
  system === 'company' ? companyName : organName
const ids = (users: User[]) => users.map(({ userId }) => String(userId))

export function lineView(purchase: Purchase, record: PurchaseLine): api.PurchaseItem {
  // Taken out so that they do not reach the answer: of the quotations only the number goes out, of
  // mallOrderId only whether there is one, and stored not at all.
  const { quotations, stored: _, mallOrderId, ...line } = record
  // The line is spread first so that the fields after it win. The state is that of the whole
  // purchase, and an empty deviceTypeName gives way to the path of the category, just as a missing
  // one does.
  return {
    ...line,
    deviceTypeName: line.deviceTypeName || categoryPath(line.deviceTypeId),
    state: purchase.state,
    submitted: Boolean(mallOrderId),
    quotationNum: quotations.length,
    supplyUserId: purchase.applicant.userId,
  }
}

/** A purchase in full, with what the user may do about it. */
export function purchaseView(market: Market, purchase: Purchase, user: User): api.PurchaseRequest {
  const { applicant, order, lines, paymentType, version } = purchase
  // A price of 0 counts as priced; only undefined and empty text do not. A purchase without lines
  // passes as priced too.
  const isPriced = lines.every(({ truePrice }) => truePrice !== undefined && truePrice !== '')
  // Other versions get an empty list, which also leaves auditInstances empty.
  const records = version === 2 ? auditRecords(market, purchase) : []
  const documents = stockDocumentsOf(market, purchase)
  const ofCompany = applicant.system === 'company'
  // What was told comes first, so computed fields of the same name replace it. A wwId of -1 means
  // no repair order, and a totalTruePrice of -1 means that some line has no price yet. The
  // receiver is found by identity, so user must be the very object that the purchase holds. For
  // auditInstances the first record of each kind is kept, which relies on purchaseFlows putting
  // the latest flow first.
  return {
    ...purchase.told,
    id: purchase.id,
    purchaseId: purchase.purchaseId,
    purchaseNum: purchase.purchaseNum,
    state: purchase.state,
    applyType: purchase.applyType,
    purchaseFrom: purchase.purchaseFrom,
    subPurchaseFrom: purchase.subPurchaseFrom,
    urgencyName: urgencyName(purchase),
    supplyUserId: applicant.userId,
    supplyUserName: applicant.nickname,
    applyUnit: applyUnitOf(purchase),
    applicationTime: purchase.applicationTime,
    overdueTime: overdueSeconds(purchase),
    companyName: ofCompany ? applicant.companyName : undefined,
    tenantId: applicant.tenantId,
    assetOrganName: ofCompany ? departmentPath(order?.organName ?? purchase.told.organName) : undefined,
    consignee: purchase.destination?.consignee,
    wwId: order?.id ?? -1,
    repNumber: order?.repNumber,
    repairOrderType: order?.orderType,
    products: lines.map(line => lineView(purchase, line)),
    // These lists arrive as text, whole ids as they are.
    confirmUser: ids(purchase.confirmers),
    notify: ids(purchase.buyers),
    putPrAuditUser: purchase.submittedBy?.nickname,
    putAuditUserId: purchase.submittedBy?.userId,
    isReceivePerson: purchase.receivers.includes(user),
    enableReceive: canReceive(purchase),
    version,
    billTypeId: billTypeOfPurchase(purchase),
    auditScope: platform.tenantId,
    auditState: purchase.auditState,
    financeAuditState: purchase.financeAuditState,
    approveUser: ids(approversNow(runningApproval(market, purchase), market.users)),
    auditRecords: records,
    paymentType,
    totalTruePrice: isPriced ? totalOf(purchase) : -1,
    totalTruePriceOnline: totalOf(purchase, 2),
    totalTruePriceOffline: totalOf(purchase, 1),
    stockIns: documents.filter(({ kind }) => kind === 'in').map(one => documentView(market, one)),
    stockOuts: documents.filter(({ kind }) => kind === 'out').map(one => documentView(market, one)),
    quotationState: quotationState(lines),
    content: contentOf(lines.map(({ productName, stockNum: num }) => ({ productName, num }))),
    pendingUsers: responsibleFor(market, purchase).map(({ realName: name, nickname, phone }) => ({
      name,
      nickname,
      phone,
    })),
    // Each approval as it stands now; what was refused before it lies behind it.
    auditInstances: records
      .filter(({ auditType }, index) => records.findIndex(one => one.auditType === auditType) === index)
      .map(({ auditType = 1, approveStatus }) => ({ subBillType: auditType, approveStatus })),
  }
}

/** 2001 asked for, 2002 quoted, 2003 accepted. */
function quotationState(lines: PurchaseLine[]) {
  // One accepted line is enough for 2003, even if others have no quotation. Two lines with a
  // single open quotation between them give 2002.
  if (lines.some(({ quotationId }) => quotationId)) return 2003
  return lines.some(({ quotations }) => quotations.length) ? 2002 : 2001
}

/**
 * A state that purchaseStateMap does not know makes this throw.
 */
export const stateTitle = (purchase: Purchase) => purchaseStateMap.label(purchase.state)!.title

/** The spares of an order to an outside provider, by who provides them. */
export function sparesOf(market: Market, order: OutRepair): api.OutRepairProductInfo {
  // Orders are compared by identity, so order must come from the same world.
  const own = market.purchases.filter(purchase => purchase.order === order)
  // Documents that belong to a purchase are left out, or goods bought for the order would be
  // listed a second time as warehouse stock.
  const fromWarehouse = market.warehouseDocuments.filter(
    document => document.kind === 'out' && document.order === order && !document.purchaseId,
  )
  // Goods for a customer can be received on arrival, others only once the purchase is done and not
  // yet used.
  return {
    ...order.spares,
    productsBySystem: own.flatMap(purchase => purchase.lines.map(line => lineView(purchase, line))),
    productPageVoList: fromWarehouse.flatMap(({ lines, warehouse, state: step }) =>
      lines.map(({ num, path, ...line }) => ({
        ...goodsOf(line),
        num,
        warehouseName: warehouse.warehouseName,
        state: step,
        picFiles: path ? [{ viewPath: path, archivePath: path }] : undefined,
      })),
    ),
    enableReceive: own.some(
      purchase => !isForCustomer(purchase) && purchase.state === state.done && !purchase.isUsed,
    ),
    isConfirmReceipt: own.some(purchase => isForCustomer(purchase) && purchase.state === state.arrived),
  }
}
