import type * as api from '@/common/api'
import { billStateMap, billTypes, payments } from '@/common/constant/bill'
import { outRepairStatusEnu } from '@/common/constant/repairStatus'
import { refuse } from '../envelope'
import { company } from './company'
import type { Device } from './devices'
import { createInvoice } from './invoices'
import { idOf } from './lookups'
import type { PlatformRepairer } from './repairers'
import { documentNumber, hoursAgo, now } from './time'
import type { User } from './users'

const state = outRepairStatusEnu
type State = keyof typeof state

/** Somebody is on his way, or works. */
export const atWork: readonly number[] = [
  state.wait_repair,
  state.repairing,
  state.wait_rectify,
  state.rectifying,
]
/** Somebody else could still take the order over. */
export const underRepair: readonly number[] = [state.wait_receive, state.transferring, state.hang, ...atWork]
/** The work is accepted, and may still turn out to be bad. */
export const underWarranty: readonly number[] = [state.complete_warranty, state.timeout_warranty]
export const ended: readonly number[] = [state.complete, state.timeout, state.repair_fail, state.cancel]

type Seed = [
  deviceName: string,
  faultDesc: string,
  repairType: string,
  state: State,
  /** 1 the company's own repair team, 2 the platform. */
  orderType: 1 | 2,
  reportedHoursAgo: number,
  /** Yuan; the order has a bill that waits to be paid. */
  unpaid?: number,
]

const companyOrders: Seed[] = [
  ['龙门加工中心', '主轴拉刀力不足，重切削时掉刀', '主轴异响', 'wait_audit', 1, 4],
  ['光纤激光切割机', '激光器功率下降，薄板切不透', '传感器失灵', 'wait_audit', 2, 22],
  ['卧式加工中心 2号', '转台定位超差，需要厂家校准', '编码器报警', 'wait_assign', 1, 27],
  ['外圆磨床 2号', '砂轮主轴轴承磨损，需外协更换', '轴承损坏', 'wait_receive', 2, 3],
  ['三坐标测量机', '测头触发不稳定', '传感器失灵', 'wait_receive', 2, 6],
  ['螺杆空压机 2号', '主机转子磨损，产气量下降', '气压不足', 'wait_repair', 2, 30],
  ['数控折弯机', '油缸不同步，折弯角度不一致', '液压系统漏油', 'wait_repair', 1, 33],
  ['桥式起重机 10吨', '减速机齿轮打齿', '轴承损坏', 'repairing', 2, 50],
  ['数控车床 4号', '主轴电机绕组绝缘下降', '电机过载', 'repairing', 2, 56],
  ['立式加工中心 2号', '刀库伺服驱动器损坏', '伺服驱动器报警', 'repairing', 1, 70],
  ['冷冻干燥机', '压缩机不启动，制冷剂泄漏', '接触器烧毁', 'hang', 2, 95],
  ['焊接机器人 2号', '第六轴减速机间隙大', '丝杠间隙过大', 'transferring', 2, 100],
  ['平面磨床 1号', '床身导轨需要刮研', '导轨磨损', 'wait_check', 1, 120],
  ['低压配电柜', '智能电容器损坏，功率因数偏低', '线路短路', 'wait_check', 2, 130, 3260],
  ['四柱液压机', '主油缸密封更换后仍有内漏', '液压系统漏油', 'wait_rectify', 1, 160],
  ['斜床身数控车床', '液压卡盘油路改造', '油压不足', 'rectifying', 1, 180],
  ['立式加工中心 1号', '丝杠与轴承整套更换', '丝杠间隙过大', 'complete_warranty', 2, 320],
  ['数控车床 1号', '数控系统主板维修', '系统黑屏', 'timeout_warranty', 2, 410],
  ['冷却塔', '风机叶轮更换并做动平衡', '轴承损坏', 'complete', 1, 700],
  ['电动叉车 1号', '电池组容量衰减，更换电芯', '电机过载', 'complete', 2, 900],
  ['无心磨床', '导轮修整器丝杠卡滞', '丝杠间隙过大', 'timeout', 2, 1100],
  ['卧式加工中心 1号', '光栅尺损坏，备件停产', '编码器报警', 'repair_fail', 2, 1300],
  ['桥式起重机 5吨', '遥控器改造', '通讯中断', 'audit_fail', 1, 60],
  ['电动叉车 2号', '更换驱动轮', '轴承损坏', 'cancel', 2, 260],
]

/** Orders of the lightweight user, who names his devices himself. */
const personalOrders: Seed[] = [
  ['二手数控车床', '主轴不转，面板报警 E-07', '伺服驱动器报警', 'repairing', 2, 7],
  ['小型空压机', '压力上不去', '气压不足', 'wait_receive', 2, 2],
  ['台式钻床', '主轴晃动', '轴承损坏', 'wait_check', 2, 60, 480],
  ['二手数控车床', '卡盘夹不紧', '卡盘夹不紧', 'complete', 2, 800],
]

/** What a step leaves in the service log. */
export const serviceEvents = {
  reported: 1,
  taken: 2,
  assigned: 3,
  arrived: 4,
  started: 5,
  finished: 6,
  refused: 7,
  accepted: 8,
  rectifying: 9,
  rectified: 10,
  cancelled: 11,
  cancelledByPlatform: 12,
  rectificationAsked: 13,
} as const

type Event = keyof typeof serviceEvents

const underWay: Event[] = ['reported', 'taken', 'arrived', 'started']
const done: Event[] = [...underWay, 'finished', 'accepted']

/** What has happened to an order by the time it stands in a state. */
const courses: Record<State, Event[]> = {
  wait_audit: ['reported'],
  wait_assign: ['reported'],
  audit_fail: ['reported'],
  wait_receive: ['reported'],
  wait_repair: ['reported', 'taken'],
  transferring: underWay,
  repairing: underWay,
  hang: underWay,
  wait_check: [...underWay, 'finished'],
  wait_rectify: [...underWay, 'finished', 'refused'],
  rectifying: [...underWay, 'finished', 'refused', 'rectifying'],
  complete_warranty: done,
  timeout_warranty: done,
  complete: done,
  timeout: done,
  repair_fail: [...underWay, 'finished', 'refused'],
  cancel: ['reported', 'cancelled'],
}

export interface Bill extends api.QuotationBill {
  id: number
  state: number
  /** Where an e-bank payment is made. */
  corpPayUrl?: string
}

interface BillItem {
  item: string
  fee: number
  number: number
  model?: string
}

export function createBill(id: number, type: number, items: BillItem[], createdTime = now()): Bill {
  return {
    id,
    type,
    state: billStateMap.codes.unpaid,
    quotationNumber: documentNumber('ZD', createdTime, id),
    createdTime,
    updateTime: createdTime,
    // The backend writes amounts as text.
    totalPrice: items.reduce((sum, { fee, number }) => sum + fee * number, 0).toFixed(2),
    otherFee: JSON.stringify({ billItem: items }),
    content: type === billTypes.spares ? '价格含税，付款后开始采购。' : '含上门与工时，更换的旧件留给客户。',
    supportedPaymentType: [3, 4, 6],
  }
}

/** A repairman's offer for an order that waits for one. */
export function createQuotation(repairer: PlatformRepairer, id: number): api.Quotation {
  const otherFees = { 上门费: 200, 检测费: 150 + (id % 3) * 50, 预估维修费: 450 + (id % 7) * 110 }
  return {
    id,
    state: 1,
    totalPrice: Object.values(otherFees).reduce((sum, fee) => sum + fee),
    otherFees,
    content: '最终费用以现场检测为准。',
    estimatedArrivalMinutes: [30, 60, 120, 240][id % 4],
    repairerCardVO: repairer,
  }
}

const workRecord = (repRecordDesc: string, repEndTime: string): api.RepairRecord => ({
  repRecordDesc,
  repEndTime,
  staticAccuracyCheck: '合格',
  dynamicCuttingTest: '试切正常',
  files: [],
})

/** A repairman wants the order to hang, or a colleague to take over. */
interface Wish {
  kind: 'hang' | 'transfer'
  reason: string
  time: string
  decidedBy?: User
}

interface OrderReport {
  orderType: number
  reporter: User
  deviceName: string
  faultDesc: string
  createdTime: string
  state: number
  device?: Device
  repairType: number[]
  faultType?: string
  organName?: string
}

/** An order as it stands right after its report; what happens later is laid over it. */
export function createOutRepair(id: number, report: OrderReport) {
  const { createdTime, reporter } = report
  return {
    id,
    // Ratings, quotations and transfers know the order by another number.
    orderId: id + 10000,
    repNumber: documentNumber('WW', createdTime, id - 8000, 3),
    tenantId: reporter.tenantId,
    companyName: reporter.companyName,
    subType: 1,
    afterSales: 0,
    organName: report.device?.organName ?? reporter.organName,
    repExpEndTime: undefined as string | undefined,
    /** When the repairman has promised to be there. */
    estimatedArrival: undefined as string | undefined,
    rejectReason: undefined as string | undefined,
    cancelReason: undefined as string | undefined,
    principals: [] as User[],
    contact: undefined as User | undefined,
    repairer: undefined as PlatformRepairer | undefined,
    log: [{ state: serviceEvents.reported as number, time: createdTime }],
    quotations: [] as api.Quotation[],
    bill: undefined as Bill | undefined,
    spareBills: [] as Bill[],
    repairRecords: [] as api.RepairRecord[],
    rectifyRecords: [] as api.RectifyRecord[],
    /** The repairman wants the order to hang, or to go to a colleague. */
    hangInfo: undefined as { reason: string; hangTime: string; isAsked: boolean } | undefined,
    transferReason: undefined as string | undefined,
    /** What the repairman has asked for, with whoever decided about it. */
    wishes: [] as Wish[],
    score: undefined as api.OrderScore | undefined,
    spares: {} as api.OutRepairProductInfo,
    invoice: undefined as (api.Invoice & { id: number }) | undefined,
    /** Where the repairman goes, and the device as the request describes it. */
    request: {} as Partial<api.RepairRequest> & Partial<api.OutRepairRequest>,
    warrantyEndTime: undefined as string | undefined,
    /** The company that built the device repairs it. */
    mftrTenantId: undefined as number | undefined,
    ...report,
  }
}

export type OutRepair = ReturnType<typeof createOutRepair>

/** The people of the customer who have to do with an order. */
export const customersOf = ({ reporter, contact, principals }: OutRepair) =>
  new Set([reporter, contact, ...principals])

/* The repairman's wishes */

export function askToHang(order: OutRepair, reason: string, time = now()) {
  order.hangInfo = { reason, hangTime: time, isAsked: true }
  order.wishes.push({ kind: 'hang', reason, time })
}

export function askForSuccessor(order: OutRepair, reason: string, time = now()) {
  order.transferReason = reason
  order.wishes.push({ kind: 'transfer', reason, time })
}

const settleWish = (order: OutRepair, kind: Wish['kind'], decidedBy: User) =>
  Object.assign(order.wishes.findLast(wish => wish.kind === kind && !wish.decidedBy) ?? {}, { decidedBy })

export function decideHang(order: OutRepair, user: User, agrees: boolean) {
  if (!order.hangInfo?.isAsked || !atWork.includes(order.state)) refuse('该挂起申请已处理，请刷新')
  settleWish(order, 'hang', user)
  order.hangInfo = agrees ? { ...order.hangInfo!, isAsked: false } : undefined
  if (agrees) order.state = outRepairStatusEnu.hang
}

/** Without a successor the repairman keeps the order. */
export function decideSuccessor(order: OutRepair, user: User, successor?: PlatformRepairer) {
  if (!order.transferReason || !atWork.includes(order.state)) refuse('该转单申请已处理，请刷新')
  settleWish(order, 'transfer', user)
  order.transferReason = undefined
  if (successor) order.repairer = successor
}

/** Once the work is done, nothing is left to interrupt or to hand over. */
function dropWishes(order: OutRepair) {
  Object.assign(order, { hangInfo: undefined, transferReason: undefined })
  order.wishes = order.wishes.filter(({ decidedBy }) => decidedBy)
}

/* Every other step of an order */

const stale = '该单据已处理，请刷新'
const note = (order: OutRepair, event: Event) => order.log.push({ state: serviceEvents[event], time: now() })

export function approveRequest(order: OutRepair, approved: boolean, reason?: string) {
  order.state = approved ? state.wait_assign : state.audit_fail
  order.rejectReason = reason
}

/** Names who accepts the work, and whom the repairman calls. */
export function appoint(order: OutRepair, principals: User[], contact = order.reporter) {
  if (order.state !== state.wait_assign) refuse(stale)
  Object.assign(order, { principals, contact, state: state.wait_receive })
}

/** Nothing can be done any more with an order that has gone on to another state. */
export function mustBeIn(order: OutRepair, states: readonly number[], otherwise = stale) {
  if (!states.includes(order.state)) refuse(order.state === state.cancel ? '该订单已取消，请刷新' : otherwise)
}

/** Who offers no time of his own comes when he is expected. */
export function takeOrder(
  order: OutRepair,
  repairer: PlatformRepairer,
  minutes = 60 * (order.request.expectedArrivalHours || 1),
) {
  mustBeIn(order, [state.wait_receive, state.transferring], '该订单已指派，请刷新')
  const estimatedArrival = hoursAgo(-minutes / 60)
  Object.assign(order, { repairer, estimatedArrival, repExpEndTime: hoursAgo(-24), state: state.wait_repair })
  note(order, 'taken')
}

export function startWork(order: OutRepair) {
  const isRectified = order.state === state.wait_rectify
  if (order.state === state.wait_repair) note(order, 'arrived')
  order.state = isRectified ? state.rectifying : state.repairing
  order.hangInfo = undefined
  note(order, isRectified ? 'rectifying' : 'started')
}

/** Leaves a record of the work and, where the platform has done it, its bill. */
export function finishWork(order: OutRepair) {
  const isRectified = order.state === state.rectifying
  note(order, isRectified ? 'rectified' : 'finished')
  dropWishes(order)
  if (isRectified)
    order.rectifyRecords.unshift({ repRecordDesc: '重新调整并试机，运行正常。', recEndTime: now() })
  else order.repairRecords.unshift({ repRecordDesc: '更换磨损件后试机正常。', repEndTime: now() })
  if (order.orderType === 2 && !order.bill) {
    const items = [
      { item: '人工费', fee: 480, number: 2 },
      { item: '配件费', fee: 365.5, number: 2 },
    ]
    order.bill = createBill(billId(order), 1, items)
    if (order.afterSales) order.bill.supportedPaymentType = [3, 4, 6, 8]
  }
  order.state = state.wait_check
}

export function cancelOrder(order: OutRepair, cancelReason: string) {
  Object.assign(order, { state: state.cancel, cancelReason })
  for (const bill of unpaidBills(order)) bill.state = billStateMap.codes.closed
  dropWishes(order)
  note(order, 'cancelled')
}

/** Something is wrong again while the work is under warranty. */
export function askForRectification(order: OutRepair, remark: string) {
  if (!underWarranty.includes(order.state)) refuse('该单据不在质保期内')
  order.state = state.wait_rectify
  note(order, 'rectificationAsked')
  order.rectifyRecords.unshift({ remark })
}

const warrantyDays = 30

/** Accepts the finished work, or sends it back. */
export function settleWork(order: OutRepair, isPassed: boolean, remark?: string) {
  const [record] = order.rectifyRecords.length ? order.rectifyRecords : order.repairRecords
  if (record) Object.assign(record, { checkStatus: isPassed ? 1 : 2, remark: isPassed ? undefined : remark })
  note(order, isPassed ? 'accepted' : 'refused')
  order.state = isPassed ? state.complete_warranty : state.wait_rectify
  if (isPassed) order.warrantyEndTime = hoursAgo(-24 * warrantyDays)
}

export const billsOf = ({ bill, spareBills }: OutRepair) => [...(bill ? [bill] : []), ...spareBills]

/** The next bill of an order. */
export const billId = (order: OutRepair) => order.id * 10 + billsOf(order).length

export const unpaidBills = (order: OutRepair) =>
  billsOf(order).filter(({ state }) => state === billStateMap.codes.unpaid)

/** What a customer has to pay: after a sale its maker does. */
export const owedByCustomer = (order: OutRepair) => (order.afterSales ? [] : unpaidBills(order))

export function createOutRepairs(devices: Device[], users: User[], repairers: PlatformRepairer[]) {
  const lead = users.find(user => user.manager)!
  const owner = users.find(user => user.userType === '2')!
  const reporters = users.filter(user => user.positionName === '车间主任')

  const create = (seed: Seed, index: number, reporter: User): OutRepair => {
    const [deviceName, faultDesc, repairType, state, orderType, reported, unpaid] = seed
    const events = courses[state]
    const has = (event: Event) => events.includes(event)
    /** A repair takes some days at the most, however long ago it was. */
    const hours = Math.min(reported, events.length * 6)
    const after = (part: number) => hoursAgo(reported - hours * part)
    const order = createOutRepair(8001 + index, {
      orderType,
      reporter,
      deviceName,
      faultDesc,
      state: outRepairStatusEnu[state],
      device: devices.find(one => one.deviceName === deviceName),
      repairType: [idOf(repairType)],
      faultType: repairType,
      createdTime: hoursAgo(reported),
    })
    order.log = events.map((event, step) => ({
      state: serviceEvents[event],
      time: after(step / events.length),
    }))
    if (!['wait_audit', 'wait_assign', 'audit_fail'].includes(state)) {
      order.principals = reporter.userType === '2' ? [] : [lead]
      order.contact = reporter
    }
    if (state === 'wait_receive' && orderType === 2)
      order.quotations = [1, 2, 3].map(step =>
        createQuotation(repairers[(index + step) % repairers.length], id(index, step)),
      )
    if (has('taken')) {
      order.repairer = repairers[index % repairers.length]
      order.estimatedArrival = hoursAgo(reported - 48)
      order.repExpEndTime = hoursAgo(reported - 72)
    }
    if (has('finished')) {
      const finished = order.log[events.indexOf('finished')].time
      order.repairRecords = [workRecord(`${repairType}已排除，更换磨损件后试机正常。`, finished)]
      if (orderType === 2) {
        const price = unpaid ?? 900 + (index % 8) * 260
        order.bill = createBill(
          billId(order),
          1,
          [
            { item: '人工费', fee: price / 2, number: 1 },
            { item: '配件费', fee: price / 4, number: 2 },
          ],
          after(3 / 4),
        )
        if (!unpaid)
          Object.assign(order.bill, {
            state: billStateMap.codes.paid,
            paymentType: 4,
            paymentTime: after(4 / 5),
          })
      }
    }
    if (state === 'hang')
      order.hangInfo = { reason: '等待原厂备件到货', hangTime: after(1 / 2), isAsked: false }
    if (state === 'audit_fail') order.rejectReason = '先由内部电修班检查'
    if (state === 'cancel') order.cancelReason = '问题已经解决了，不需要了'
    if (state === 'complete' && orderType === 2 && reporter.userType === '1')
      order.invoice = createInvoice(order)
    if (state.endsWith('warranty')) order.warrantyEndTime = hoursAgo(-24 * (20 + index))
    return order
  }
  const id = (index: number, step: number) => 6001 + index * 10 + step

  const orders = [
    ...companyOrders.map((seed, index) =>
      create(seed, index, index % 3 ? lead : reporters[index % reporters.length]),
    ),
    ...personalOrders.map((seed, index) => create(seed, companyOrders.length + index, owner)),
  ]
  // Some repairmen wait for an answer of the platform.
  const underWay = orders.filter(
    ({ state, orderType }) =>
      orderType === 2 && (state === outRepairStatusEnu.wait_repair || state === outRepairStatusEnu.repairing),
  )
  askToHang(underWay[0], '等待轨道配件到货', hoursAgo(6))
  askForSuccessor(underWay[1], '客户现场较远，申请转给就近的维修员', hoursAgo(17))
  askToHang(underWay[2], '主轴电机送修，预计三天返回', hoursAgo(29))
  // A battery was offered along with a repair, and nobody has paid for it in time.
  const repaired = orders.find(({ state }) => state === outRepairStatusEnu.timeout_warranty)!
  const battery = { item: '存储器后备电池', fee: 86, number: 2, model: 'ER17505' }
  repaired.spareBills.push({
    ...createBill(billId(repaired), billTypes.spares, [battery], repaired.bill!.createdTime),
    state: billStateMap.codes.expired,
  })
  // The company built some of its customers' machines, and repairs those under warranty itself.
  for (const order of orders.filter(one => one.reporter === owner)) {
    order.mftrTenantId = company.tenantId
    order.afterSales = Number(order.deviceName.startsWith('二手') === false)
    if (order.afterSales) order.bill?.supportedPaymentType?.push(payments.account)
  }
  return orders
}
