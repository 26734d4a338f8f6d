/*
 * Turns repair orders of the sandbox world into the answers of the api: a short row for lists, and
 * the order in full for one user. The full view combines the order with its device, the original
 * request, bills, invoice and log, and works out from the user's tenant and the order's state
 * which buttons to show. Helpers are looked up among the world's help orders and spares through
 * sparesOf, so the answer depends on more than the order itself. Nothing here changes an order.
 */
import dayjs from 'dayjs'
import type * as api from '@/common/api'
import { billStateMap, invoiceStateMap } from '@/common/constant/bill'
import { outRepairStatusEnu } from '@/common/constant/repairStatus'
import { company } from './world/company'
import { helpState } from './world/helpOrders'
import { nameOf } from './world/lookups'
import {
  ended,
  owedByCustomer,
  serviceEvents,
  underRepair,
  underWarranty,
  type Bill,
  type OutRepair,
} from './world/outRepairs'
import { sparesOf } from './purchaseView'
import type { User, World } from './world'

/** An order in a list of its customer, or of those who work for him. */
export const outRepairRow = (order: OutRepair): api.OutRepairRow => ({
  id: order.id,
  repNumber: order.repNumber,
  state: order.state,
  orderType: order.orderType,
  afterSales: order.afterSales,
  subType: order.subType,
  deviceName: order.deviceName,
  faultDesc: order.faultDesc,
  createdTime: order.createdTime,
  organName: order.organName,
  repExpEndTime: order.repExpEndTime,
  companyName: order.companyName,
  unpaid: Number(owedByCustomer(order).length > 0),
  totalPrice: order.bill && Number(order.bill.totalPrice),
  quotationNum: order.quotations.length,
})

/**
 * The bill of the repair and those of spares go out in this same shape; whatever else a Bill holds
 * stays behind.
 */
const summary = ({ id, state, quotationNumber, totalPrice, createdTime }: Bill): api.BillSummary => ({
  id,
  state,
  quotationNumber,
  totalPrice,
  createdTime,
})

/**
 * Callers name an event, and timeBetween looks up its state code in serviceEvents, so a misspelt
 * name fails to compile.
 */
type Event = keyof typeof serviceEvents

/** What the provider took from one step to another; nothing before both are done. */
function timeBetween(log: OutRepair['log'], first: Event, second: Event) {
  // The search takes the first log entry with the state, so when an order reaches a state twice,
  // the earlier time in the log counts.
  const [start, end] = [first, second].map(
    event => log.find(({ state }) => state === serviceEvents[event])?.time,
  )
  if (!start || !end) return
  // Parts of a minute are dropped: 59 seconds give 0.
  const minutes = dayjs(end).diff(start, 'minute')
  const hours = Math.floor(minutes / 60)
  // 135 minutes become 2小时15分钟 and 45 become 45分钟. Zero hours are left out but zero minutes are
  // not, so 120 gives 2小时0分钟.
  return `${hours ? `${hours}小时` : ''}${minutes % 60}分钟`
}

/** An order in full, with what the user may do about it. */
export function outRepairDetail(world: World, order: OutRepair, user: User): api.OutRepairOrder {
  const { device, request, reporter, contact, hangInfo, bill, spareBills, log } = order
  // Anybody of the tenant that the order belongs to counts as its customer, not just the reporter.
  const isCustomer = user.tenantId === order.tenantId
  const { paid, settling } = billStateMap.codes
  // Without a bill both comparisons are false, so the button to apply for an invoice stays hidden.
  const isPaid = bill?.state === paid || bill?.state === settling
  const { applied, issued } = invoiceStateMap.codes
  // An invoice in any other state allows a new application, while the button to view it appears as
  // soon as there is an invoice at all.
  const isInvoiced = order.invoice?.state === applied || order.invoice?.state === issued
  // Cancel is ruled out by itself, so a cancelled order cannot ask for a score even if one of the
  // two lists holds its state.
  const isDone =
    order.state !== outRepairStatusEnu.cancel && [...underWarranty, ...ended].includes(order.state)
  // The two score buttons exclude each other, as one needs order.score to be missing and the other
  // to be there. Where a device field uses ??, the request steps in only if the device has no
  // value; cnc uses ||, so an empty controlSystem falls back as well. Ids without a name are
  // dropped from repairTypes but kept in repairTypeIds, so their places need not match. toReversed
  // makes a copy, which leaves the log in the order that timeBetween searches. The button to audit
  // a hang needs isAsked, and a customer or an admin user.
  return {
    id: order.id,
    orderId: order.orderId,
    repNumber: order.repNumber,
    state: order.state,
    orderType: order.orderType,
    afterSales: order.afterSales,
    subType: order.subType,
    reportUserId: reporter.userId,
    contactUserId: contact?.userId,
    repExpEndTime: order.repExpEndTime,
    warrantyEndTime: order.warrantyEndTime,
    estimatedArrival: order.estimatedArrival,
    rejectReason: order.rejectReason,
    cancelReason: order.cancelReason,
    transferFlag: Number(Boolean(order.transferReason)),
    transferReason: order.transferReason,
    isAfterSalesMan: user.tenantId === order.mftrTenantId && user.manager,
    showScoreButton: isCustomer && isDone && !order.score,
    showUpdateScoreButton: isCustomer && Boolean(order.score),
    showToRetailButton:
      isCustomer && order.orderType === 1 && Boolean(order.repairer) && underRepair.includes(order.state),
    showApplyInvoiceButton: isCustomer && isPaid && !isInvoiced,
    showViewInvoiceButton: Boolean(order.invoice),
    customerInfo: {
      companyName: order.companyName,
      companyAreaCode: request.companyAreaCode ?? company.areaCode,
      companyAddress: request.companyAddress ?? company.address,
      tags: ['响应及时', '信用良好'],
      tenantId: order.tenantId,
      organId: reporter.organId,
      createdTime: order.createdTime,
      reportUserId: reporter.userId,
      reportUserName: reporter.nickname,
      reportUserPhone: reporter.phone,
      // Nobody is named for an individual customer: he accepts the repair himself.
      principals: order.principals.map(one => ({
        principalUserId: one.userId,
        principalUserName: one.nickname,
        principalUserPhone: one.phone,
      })),
      contactUserName: order.contact?.nickname ?? request.contactUserName,
      contactUserPhone: order.contact?.phone ?? request.contactUserPhone,
      expectedArrivalHours: request.expectedArrivalHours,
    },
    deviceInfo: {
      assetId: device?.assetId,
      deviceName: order.deviceName,
      drawPath: device?.drawPath,
      organName: order.organName,
      assetNumber: device?.assetNumber,
      deviceType: device?.typeName ?? nameOf(request.retailDeviceTypeId),
      deviceTypeId: device?.deviceTypeId ?? request.retailDeviceTypeId ?? undefined,
      cnc: device?.controlSystem || nameOf(request.cncId),
      cncIdStr: device?.controlSystemIdStr,
      manufacturer: device?.equFactory ?? nameOf(request.manufacturerId),
      manufacturerIdStr: device?.equFactoryIdStr,
      deviceModel: device?.deviceModel ?? request.deviceModel,
      repairTypes: order.repairType.flatMap(id => nameOf(id) ?? []),
      repairTypeIds: order.repairType,
      faultDesc: order.faultDesc,
      mftrTenantId: order.mftrTenantId,
      mftrCompanyName: order.mftrTenantId ? company.companyName : undefined,
      beyond: !order.afterSales,
      voiceFiles: request.voiceFiles,
      picFiles: request.picFiles,
      videoFiles: request.videoFiles,
    },
    repairer: order.repairer,
    // Whoever is to help comes as soon as the operators agree on it.
    assistants: world.helpOrders
      .filter(help => help.order === order && help.state === helpState.completed)
      .flatMap(help => help.assistants),
    repairRecords: order.repairRecords,
    rectifyRecords: order.rectifyRecords,
    serveRecord: {
      records: log.toReversed(),
      responseTime: timeBetween(log, 'reported', 'taken'),
      arriveTime: timeBetween(log, 'taken', 'arrived'),
      startRepairTime: timeBetween(log, 'arrived', 'started'),
      repairTime: timeBetween(log, 'started', 'finished'),
      hangTime: hangInfo && !hangInfo.isAsked ? '1小时30分钟' : undefined,
    },
    hangInfo: hangInfo && {
      ...hangInfo,
      showAuditHangButton: hangInfo.isAsked && (isCustomer || user.system === 'admin'),
    },
    billInfos: { base: bill && summary(bill), products: spareBills.map(summary) },
    quotationInfos: order.quotations,
    invoiceInfo: order.invoice && { invoiceId: order.invoice.id },
    orderScore: order.score,
    productInfo: sparesOf(world, order),
  }
}
