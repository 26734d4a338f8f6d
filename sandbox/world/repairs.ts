/*
 * Builds the sandbox's in-house repair and maintenance orders and holds the rules by which they
 * move from state to state. `createRepairs` turns seeds into orders through `createRepair`, which
 * fills in what a bare report lacks. The step functions then change an order in place: it is
 * assigned, started, completed and accepted, with side paths for hanging, help and cancelling. An
 * open request to hang or for help is no state of its own but a reason left on the order, so steps
 * that end the request have to clear it. Users are compared as objects, not by id.
 */
import type { CompletionRecord, Id, UploadedFile } from '@/common/api'
import { billTypeEnu, documentKind } from '@/common/constant/documents'
import { repairStatusEnu } from '@/common/constant/repairStatus'
import { refuse } from '../envelope'
import type { Device } from './devices'
import { idOf } from './lookups'
import { documentNumber, hoursAgo, now } from './time'
import type { User } from './users'

type State = keyof typeof repairStatusEnu

type Seed = [
  deviceName: string,
  faultDesc: string,
  repairType: string,
  faultLevel: string,
  state: State,
  reportedHoursAgo: number,
  /** Hours from now until the repair is due; below 0 it is late. Finished work was due around its end. */
  dueIn?: number,
]

/**
 * Each device name must exist in the list given to `createRepairs`. The place in the list matters
 * too: it gives the order its number and, by remainders, its people, pictures and spare parts, so
 * a line put in the middle changes those after it.
 */
const repairs: Seed[] = [
  ['数控车床 4号', '主轴高速运转时异响，加工面有振纹', '主轴异响', '较重', 'running', 5, 3],
  ['立式加工中心 2号', '换刀时机械手卡住，刀库无法回零', '刀库卡刀', '严重', 'pending', 3, 6],
  ['外圆磨床 2号', '砂轮架快进时油压不稳，动作迟缓', '油压不足', '一般', 'pending', 26, -2],
  ['螺杆空压机 2号', '排气温度高报警停机', '电机过载', '紧急', 'running', 30, -4],
  ['数控车床 2号', '卡盘夹紧力不足，工件打滑', '卡盘夹不紧', '较重', 'running', 20, 5],
  ['平面磨床 1号', '工作台换向时有冲击', '液压系统漏油', '一般', 'pending', 9, 20],
  ['焊接机器人 1号', '第四轴编码器报警，无法示教', '编码器报警', '严重', 'pending', 7, 10],
  ['桥式起重机 5吨', '大车运行时有啃轨声', '轴承损坏', '较重', 'running', 49, 8],
  ['光纤激光切割机', '切割头气压报警，断面挂渣', '气压不足', '一般', 'approving', 2],
  ['龙门加工中心', 'Y轴伺服驱动器报警 AL-52', '伺服驱动器报警', '严重', 'approving', 1],
  ['数控折弯机', '后挡料定位偏差超过1毫米', '丝杠间隙过大', '较重', 'approving', 18],
  ['立式加工中心 4号', '主轴温升过快，半小时升到65℃', '主轴过热', '较重', 'assigning', 4],
  ['电动叉车 2号', '起升缓慢，油缸处渗油', '液压系统漏油', '一般', 'assigning', 6],
  ['卧式加工中心 2号', '开机后系统黑屏，面板无响应', '系统黑屏', '紧急', 'assigning', 1],
  ['数控车床 1号', '冷却泵不出水', '冷却液泄漏', '一般', 'accepting', 28],
  ['立式加工中心 1号', 'X轴反向间隙偏大，孔距超差', '丝杠间隙过大', '较重', 'accepting', 52],
  ['四柱液压机', '保压阶段压力下降', '油压不足', '较重', 'accepting', 75],
  ['无心磨床', '导轮电机皮带断裂', '传动皮带断裂', '一般', 'hang', 96],
  ['冷却塔', '风机振动大，噪声明显', '轴承损坏', '一般', 'hang', 140],
  ['数控车床 3号', '润滑泵不工作，导轨缺油', '润滑泵不工作', '较重', 'completed', 6],
  ['斜床身数控车床', '刀塔换刀不到位', '传感器失灵', '较重', 'completed', 150],
  ['立式加工中心 3号', '气缸不动作，刀具松不开', '气缸不动作', '一般', 'completed', 170],
  ['外圆磨床 1号', '尾架顶尖跳动超差', '轴承损坏', '一般', 'completed', 210],
  ['平面磨床 2号', '电磁吸盘吸力不足', '线路短路', '较重', 'completed', 245],
  ['焊接机器人 2号', '送丝不畅，电弧不稳', '传感器失灵', '一般', 'completed', 290],
  ['螺杆空压机 1号', '自动排污阀常开漏气', '电磁阀故障', '一般', 'completed', 330],
  ['低压配电柜', '二号回路接触器烧毁', '接触器烧毁', '严重', 'completed', 380],
  ['三坐标测量机', 'Z轴气浮压力低报警', '气压不足', '较重', 'completed', 430],
  ['数控车床 5号', '系统参数丢失，坐标偏移', '参数丢失', '严重', 'timeout', 470],
  ['桥式起重机 10吨', '起升制动器打滑', '传动皮带断裂', '紧急', 'timeout', 520],
  ['卧式加工中心 1号', '与上位机通讯中断', '通讯中断', '一般', 'timeout', 560],
  ['冷冻干燥机', '露点偏高，出口带水', '冷却液泄漏', '一般', 'cancel', 600],
  ['电动叉车 1号', '转向时仪表断电', '线路短路', '较重', 'refused', 34],
  ['数控车床 2号', '照明灯闪烁', '线路短路', '一般', 'draft', 8],
]

const maintenances: Seed[] = [
  ['立式加工中心 1号', '更换主轴润滑油并检查油路', '润滑泵不工作', '一般', 'pending', 22, 30],
  ['螺杆空压机 1号', '运行满4000小时，更换油气分离芯', '油压不足', '一般', 'approving', 12],
  ['龙门加工中心', '校正横梁水平', '导轨磨损', '一般', 'running', 46, 4],
  ['桥式起重机 10吨', '年检前更换钢丝绳', '轴承损坏', '较重', 'accepting', 90],
  ['外圆磨床 1号', '修整砂轮并做动平衡', '主轴异响', '一般', 'completed', 200],
  ['低压配电柜', '停电检修，紧固母排', '线路短路', '一般', 'completed', 400],
]

/** Why some orders hang, or are to. */
const hangReasons: Record<string, string | undefined> = {
  '桥式起重机 5吨': '等待轨道配件到货',
  无心磨床: '等待传动皮带到货',
  冷却塔: '等待停产检修',
}

/**
 * Seeds in these states get a repairman. Without one, `mustWork` would turn everybody away from a
 * pending or running order.
 */
const withRepairman: State[] = ['running', 'pending', 'accepting', 'hang', 'completed', 'timeout']
const finished: State[] = ['accepting', 'completed', 'timeout']
/** When finished work was due, as a share of the time since its report; it was finished at 0.6. */
const dueAfter = (state: State) => (state === 'timeout' ? 0.7 : 0.5)

/** What somebody reports. */
interface Report {
  /** 1 repair, 2 maintenance, as the reporter sees it. */
  subtype: number
  device: Device
  faultDesc: string
  /** 0 the device is stopped, 1 it still runs. */
  haltFlag: number
  repairFiles: UploadedFile[]
  voiceFiles: UploadedFile[]
}

/** An in-house order, be it repair or maintenance. */
export interface Repair extends Report {
  id: number
  orderId: number
  billType: number
  repNumber: string
  /**
   * Taken from the reporter; `canHelp` admits only users of the same tenant.
   */
  tenantId: number
  state: number
  deviceName: string
  reporter: User
  /** Accepts the finished work. */
  acceptor: User
  createdTime: string
  /** What the repairman has found. */
  repairType: Id[]
  faultType: string
  faultLevel: string
  /**
   * Unset until the order is assigned.
   */
  repairman?: User
  helpers: User[]
  repExpEndTime?: string
  finishedTime?: string
  /**
   * Newest first: `acceptRepair` writes its remark to the first one.
   */
  records: CompletionRecord[]
  /** Names of spare parts, one text for each application. */
  supplyInfos: string[]
  /** Why the approval was refused. */
  comments?: string
  cancelReason?: string
  cancelTime?: string
  /** Why it hangs, or why the repairman wants it to. */
  hangReason?: string
  /** Why the repairman wants assistants, until a manager has decided. */
  helpReason?: string
}

type Beginning = Report & Pick<Repair, 'state' | 'reporter' | 'createdTime'>

/** `count` numbers the orders of each kind. */
export function createRepair(billType: number, count: number, report: Beginning): Repair {
  const [prefix, firstId] = billType === billTypeEnu.repair ? ['WX', 7000] : ['WH', 7500]
  // The first repair gets id 7001 and order id 17001, the first maintenance 7501 and 17501. The
  // ids of the two kinds stay apart up to 500 repairs.
  const id = firstId + count
  return {
    ...report,
    id,
    orderId: id + 10000,
    billType,
    repNumber: documentNumber(prefix, report.createdTime, count, 3),
    tenantId: report.reporter.tenantId,
    deviceName: report.device.deviceName,
    acceptor: report.reporter,
    repairType: [],
    faultType: '待诊断',
    faultLevel: '待诊断',
    helpers: [],
    records: [],
    supplyInfos: [],
  }
}

export const wordOf = ({ billType }: Repair) => documentKind(billType)!.word

/** What a repairman has to do. */
export const repairsOf = ({ repairs }: { repairs: Repair[] }, repairman: User) =>
  repairs.filter(
    order => order.repairman === repairman && (order.state === pending || order.state === running),
  )

/* Every step of an order */

const { assigning, refused, pending, running, hang, accepting } = repairStatusEnu
const stale = '该单据已处理，请刷新'

/** Only the repairman moves the work on, and only from these states. */
function mustWork(order: Repair, user: User, ...states: number[]) {
  // The user must be the very object stored on the order. These guards hold a step back only if
  // `refuse` doesn't return, as the callers go straight on to change the order.
  if (order.repairman !== user) refuse('您不是该单据的维修员')
  if (!states.includes(order.state)) refuse(stale)
}

export function approveRepair(order: Repair, approved: boolean, reason?: string) {
  order.state = approved ? assigning : refused
  // Set on approval as well, so that an approval without a reason leaves no earlier comment
  // behind.
  order.comments = reason
}

export function assignRepair(order: Repair, repairman: User) {
  // A hanging order can be assigned anew, to the same repairman or another, and so gets back to
  // work.
  if (order.state !== assigning && order.state !== hang) refuse('该单据已分配，请刷新')
  // The reason has to go together with the state: once the order no longer hangs, `isHangAsked`
  // would take a leftover reason for a new request.
  Object.assign(order, { repairman, state: pending, hangReason: undefined })
}

export function startRepair(order: Repair, user: User, repExpEndTime: string) {
  mustWork(order, user, pending)
  Object.assign(order, { repExpEndTime, state: running })
}

export function askForHelp(order: Repair, user: User, reason: string) {
  mustWork(order, user, pending, running)
  // Only one request may be open at a time, be it for help or to hang; `askToHang` makes the same
  // two checks in reverse. An empty reason would count as no request at all.
  if (order.helpReason) refuse('已提交协助申请')
  if (order.hangReason) refuse('当前维修单有审批中的挂起审批，请于审批完成后申请')
  order.helpReason = reason
}

/** A manager has to decide whether the order is to hang. */
export const isHangAsked = ({ hangReason, state }: Repair) => Boolean(hangReason) && state !== hang

export function askToHang(order: Repair, user: User, reason: string) {
  mustWork(order, user, pending, running)
  if (order.hangReason) refuse('您已提交过挂起申请，请耐心等待')
  if (order.helpReason) refuse('当前维修单有审批中的协助审批，请于审批完成后申请')
  // The state stays as it is, so the repairman can still start or complete the order while the
  // manager decides.
  order.hangReason = reason
}

export function settleHang(order: Repair, approved: boolean) {
  // On approval the reason stays to explain why the order hangs. On refusal it is removed, which
  // lets the repairman ask again, for either thing.
  if (approved) order.state = hang
  else order.hangReason = undefined
}

export function completeRepair(
  order: Repair,
  user: User,
  record: Pick<CompletionRecord, 'repRecordDesc' | 'files'>,
) {
  // The list of tasks leads past the start.
  mustWork(order, user, pending, running)
  // Put in front, so that the first record belongs to the round of work that is up for acceptance.
  // Work that was sent back and done again leaves one record for each round.
  order.records.unshift({ recordId: Date.now(), createdTime: now(), ...record })
  // Finishing the work also drops an undecided request. Otherwise `isHangAsked` would still report
  // one for an order that awaits acceptance.
  Object.assign(order, {
    finishedTime: now(),
    hangReason: undefined,
    helpReason: undefined,
    state: accepting,
  })
}

/** The acceptor lets the work pass or sends it back. */
export function acceptRepair(order: Repair, approved: boolean, reason?: string) {
  const { completed, timeout } = repairStatusEnu
  // Compares texts, so both times need the same format with the largest unit first. Without a due
  // time, '9' stands in, which sorts after a year such as 2030, so the work isn't late. Finishing
  // exactly on time isn't late either.
  const isLate = (order.finishedTime ?? '') > (order.repExpEndTime ?? '9')
  if (approved) order.state = isLate ? timeout : completed
  else {
    // Goes back to running, not pending, so the repairman can complete it again without a new
    // start. The due time stays, and the next completion overwrites `finishedTime`.
    order.state = running
    // Relies on at least one record, which `completeRepair` adds before an order awaits
    // acceptance.
    order.records[0].remark = reason
  }
}

export function cancelRepair(order: Repair, cancelReason: string) {
  // Finished work can still be cancelled until it has been accepted. Drafts, orders that await
  // approval and closed ones are refused here.
  if (![assigning, pending, running, hang, accepting].some(state => state === order.state)) refuse(stale)
  Object.assign(order, { state: repairStatusEnu.cancel, cancelReason, cancelTime: now() })
  // Cancelling closes open requests too, or `isHangAsked` would go on reporting one.
  order.hangReason = undefined
  order.helpReason = undefined
}

export const canHelp = (user: User, order: Repair) =>
  Boolean(user.adeptDomain) &&
  user.tenantId === order.tenantId &&
  user !== order.repairman &&
  !order.helpers.includes(user)

export function settleHelp(order: Repair, helpers: User[]) {
  // An empty list adds nobody and just closes the request. Nothing is filtered here, so callers
  // should check with `canHelp` first to keep the same helper from being added twice.
  order.helpers.push(...helpers)
  order.helpReason = undefined
}

export function createRepairs(devices: Device[], users: User[]) {
  // Takes the first two managers of the company in the order of `users`, so that order decides who
  // leads. Both have to exist, since seeds name them as acceptors.
  const [lead, manager] = users.filter(user => user.manager && user.system === 'company')
  const repairmen = users.filter(user => user.adeptDomain)

  const create = (seed: Seed, index: number, subtype: 1 | 2): Repair => {
    const [deviceName, faultDesc, repairType, faultLevel, state, reported, dueIn] = seed
    const device = devices.find(one => one.deviceName === deviceName)!
    // Whoever shares the device's department may have reported it. A department without users
    // would leave some orders without a reporter, and `createRepair` reads the reporter's tenant.
    const operators = users.filter(user => user.organId === device.organId)
    // The lead lends a hand: the demo account has repairs to do, and some behind it.
    const byLead = state === 'pending' || state === 'running' || index % 3 === 1
    const repairman = byLead ? lead : repairmen[index % repairmen.length]
    const picture = { viewPath: device.drawPath, archivePath: device.drawPath }
    // A repair reported 470 hours ago was finished 282 hours ago. As `timeout` it was due 329
    // hours ago, so it came 47 hours late; had it been `completed`, it would have been due 235
    // hours ago, well after its end.
    const finishedTime = finished.includes(state) ? hoursAgo(reported * 0.6) : undefined
    const order = createRepair(subtype === 1 ? billTypeEnu.repair : billTypeEnu.maintenance, index + 1, {
      state: repairStatusEnu[state],
      subtype,
      device,
      faultDesc,
      haltFlag: faultLevel === '一般' ? 1 : 0,
      repairFiles: index % 3 ? [picture] : [],
      voiceFiles: [],
      reporter: state === 'draft' || index % 4 === 0 ? lead : operators[index % operators.length],
      createdTime: hoursAgo(reported),
    })
    // Replaces the placeholders of a fresh order with what the seed knows. A negative argument to
    // `hoursAgo` lies ahead: `dueIn` 3 becomes `hoursAgo(-3)`. Seeds with neither `dueIn` nor an
    // end get no due time.
    return Object.assign(order, {
      repairType: [idOf(repairType)],
      faultType: repairType,
      faultLevel,
      repairman: withRepairman.includes(state) ? repairman : undefined,
      acceptor: index % 2 ? lead : manager,
      repExpEndTime:
        dueIn === undefined ? finishedTime && hoursAgo(reported * dueAfter(state)) : hoursAgo(-dueIn),
      finishedTime,
      records: finishedTime
        ? [
            {
              recordId: order.id,
              createdTime: finishedTime,
              repRecordDesc: `${repairType}已排除，试机正常`,
              files: [picture],
            },
          ]
        : [],
      supplyInfos: finishedTime && index % 2 ? ['深沟球轴承、导轨油'] : [],
      comments: state === 'refused' ? '仪表已由供应商更换，无需再修' : undefined,
      cancelReason: state === 'cancel' ? '与前一张维修单重复' : undefined,
      cancelTime: state === 'cancel' ? hoursAgo(reported - 2) : undefined,
      hangReason: hangReasons[deviceName],
      helpReason: deviceName === '螺杆空压机 2号' ? '需要电修人员一起排查电机' : undefined,
    })
  }

  // The index starts from 0 for each list, so repairs and maintenances are numbered separately.
  return [
    ...repairs.map((seed, index) => create(seed, index, 1)),
    ...maintenances.map((seed, index) => create(seed, index, 2)),
  ]
}
