import type { CollectPoint, PlanGroupDetail, PlanItem } from '@/common/api/inspection'
import type { UploadedFile } from '@/common/api/types'
import { deviceStatusEnu } from '@/common/constant/device'
import { billTypeEnu } from '@/common/constant/documents'
import { planStatusEnu, taskItemResultEnu, taskItemStatusEnu } from '@/common/constant/plan'
import { ownFiles } from '../paths'
import { company } from './company'
import type { Device } from './devices'
import { dateOn, earlierToday, hoursAgo, now, onDay } from './time'
import { extra } from './size'
import type { User } from './users'

/** Bill type of check, patrol and preserve. */
type InspectionType = 3 | 4 | 5

export interface InspectionItem extends PlanItem {
  planItemId: number
  reasonRule: number
  remarkRule: number
  schematic?: string
  /** Where vibration has to be measured. */
  deviceCollectors?: CollectPoint[]
  /** What is written down when the item is found abnormal. */
  complaint: string
}

export interface InspectionGroup extends PlanGroupDetail {
  planGroupId: number
  items: InspectionItem[]
}

export interface Inspection {
  type: InspectionType
  id: number
  planId: number
  tenantId: number
  planName: string
  state: number
  device: Device
  /** 0 people, 1 a whole department. */
  membType: number
  members: User[]
  groups: InspectionGroup[]
  createdBy: string
  createdTime: string
}

/** One item of one run of a group: open, executed or missed. */
export interface InspectionTask {
  taskItemId: number
  id: number
  /** Names the run; a temporary task belongs to none. */
  runId?: number
  plan: Inspection
  group: InspectionGroup
  item: InspectionItem
  /** Who may execute it: the members of the plan, until one of them hands it over. */
  members: User[]
  dueStartTime: string
  dueEndTime: string
  itemState: number
  /** -1 not executed, 0 normal, 1 abnormal. */
  resultState: number
  annotation?: string
  executor?: User
  actFinishTime?: string
  /** Minutes. */
  taskUsedTime?: number
  picList?: UploadedFile[]
  videoList?: UploadedFile[]
  /** The worker's request to hand the item over. */
  transfer?: { applicant: User; reason: string; time: string }
}

type Outline = Record<string, string[]>

/** part, content, standard, method, complaint */
const machineTool: Record<InspectionType, Outline> = {
  3: {
    开机点检: [
      '主轴|运转声音与外壳温度|无异响，温度不高于60℃|听、触摸|主轴高速运转时有周期性异响',
      '液压站|油位与系统压力|油位在刻度线内，压力4.0～5.0 MPa|看压力表|压力只有3.2 MPa，低于下限',
      '导轨|润滑与清洁|油膜均匀，无切屑堆积|目视|X轴导轨局部缺油',
      '安全防护|防护门联锁与急停按钮|动作灵敏可靠|操作试验|防护门联锁偶尔不起作用',
    ],
    收工点检: [
      '工作台|切屑与冷却液|清理干净，无积液|目视|排屑口堵塞，切屑未排净',
      '冷却系统|冷却液液位与浓度|液位高于下限，浓度5%～8%|折光仪测量|冷却液浓度偏低，只有3%',
    ],
  },
  4: {
    机械巡检: [
      '主轴电机|振动与温升|振动平稳，温升不高于40℃|测振仪、测温枪|驱动端振动值明显升高',
      '传动机构|皮带张紧与磨损|无打滑、无裂纹|按压检查|皮带边缘起毛，需要更换',
      '气动三联件|气压与积水|气压0.5～0.7 MPa，无积水|看压力表|过滤杯积水过半',
    ],
    电气巡检: [
      '电气柜|温度、积尘与接线|柜内温度不高于40℃，端子无松动|测温枪、目视|柜内风扇停转，温度偏高',
      '接地|接地线连接|连接牢固，无锈蚀|目视|接地端子锈蚀',
    ],
  },
  5: {
    月度保养: [
      '导轨与丝杠|清洁并加注润滑油|表面无划伤，油路畅通|擦拭、加油|丝杠防护罩破损，有切屑进入',
      '液压站|清洗滤芯，检查油质|油液清亮，滤芯无堵塞|拆洗|油液发黑，需要整体更换',
      '电气柜|除尘，紧固端子|无积尘，端子无松动|吸尘器、螺丝刀|一只接触器触点烧蚀',
      '冷却系统|清洗水箱与过滤网|无油泥、无异味|清洗|水泵密封处渗漏',
    ],
  },
}

const lifting: Record<InspectionType, Outline> = {
  3: {
    班前点检: [
      '制动器|制动性能|空载制动无下滑|操作试验|制动后下滑约5厘米',
      '钢丝绳与吊钩|磨损与断丝|无断丝、无明显变形|目视|钢丝绳有两处断丝',
      '限位开关|上下限位|动作准确|操作试验|上限位动作迟滞',
      '警示装置|声光报警|工作正常|操作试验|警示灯不亮',
    ],
  },
  4: {
    安全巡检: [
      '行走机构|轨道与车轮|无啃轨、无异响|目视、听|东侧车轮有啃轨痕迹',
      '电气系统|电缆与滑线|绝缘完好，滑动顺畅|目视|电缆外皮磨损',
      '操作手柄|按钮与标识|标识清晰，复位可靠|操作试验|下降按钮复位不畅',
    ],
  },
  5: {
    季度保养: [
      '减速机|检查油位，更换润滑油|油位在视窗中线|放油、加油|输出轴油封渗油',
      '制动器|调整间隙|间隙0.5～0.8毫米|塞尺测量|制动片已磨到下限',
      '钢丝绳|清洁并涂抹防锈脂|表面均匀有油|涂抹|绳端卡扣松动',
    ],
  },
}

const utilities: Record<InspectionType, Outline> = {
  3: {
    运行点检: [
      '仪表|压力、温度与电流示值|在铭牌规定范围内|读数|排气温度达到102℃',
      '管路|渗漏|无漏油、漏气、漏水|目视、听|排气管法兰处漏气',
      '自动排污阀|排水|每班排水正常|目视|排污阀堵塞，不排水',
    ],
  },
  4: {
    站房巡检: [
      '配电|指示灯与散热风扇|无报警，风扇运转|目视|二号风扇异响',
      '环境|通风与室温|室温不高于40℃|温度计|排风口被杂物遮挡',
      '消防器材|压力与有效期|压力在绿区，未过期|目视|一只灭火器压力不足',
    ],
  },
  5: {
    月度保养: [
      '空气滤芯|清洁或更换|压差不高于5 kPa|吹扫|滤芯破损，需要更换',
      '冷却器|清洁散热片|翅片无堵塞|压缩空气吹扫|翅片倒伏影响散热',
      '紧固件|检查地脚与联轴器螺栓|无松动|扭力扳手|联轴器弹性块磨损',
    ],
  },
}

/** What a line of 50 stations has beside its machine. */
const stations: Outline = Object.fromEntries(
  extra(50, index => [
    `${index + 1}号工位`,
    '夹具 气路 传感器 防护罩 照明 标识'
      .split(' ')
      .map(part => `${part}|外观与动作|完好，动作灵敏|目视|${part}有损伤`),
  ]),
)

function outlineFor({ typeName }: Device, type: InspectionType) {
  if (typeName === '桥式起重机' || typeName === '电动叉车') return lifting[type]
  return /空压机|干燥机|配电柜|冷却塔|冷水机/.test(typeName) ? utilities[type] : machineTool[type]
}

const words = { 3: '日常点检', 4: '周巡检', 5: '定期保养' }

const schedules: Record<InspectionType, Partial<PlanGroupDetail>> = {
  3: { dailyPeriod: 1, dailyPeriodType: 0, dailySkipDays: '1', dailyDuration: 24 },
  4: { dailyPeriod: 1, dailyPeriodType: 1, dailyDuration: 7 * 24 },
  5: { dailyPeriod: 1, dailyPeriodType: 2, dailyDuration: 30 * 24, preserveType: 2 },
}

/** Which drawing shows how an item is inspected; what is only looked at has none. */
const schematics: [method: RegExp, name: string][] = [
  [/油|涂抹/, 'oiling'],
  [/洗|吹|吸尘/, 'cleaning'],
  [/表|仪|计|枪|读数/, 'measuring'],
  [/试验/, 'operating'],
]

function schematicOf(method: string) {
  const name = schematics.find(([pattern]) => pattern.test(method))?.[1]
  return name && `${ownFiles}pictures/schematics/${name}.svg`
}

/** The one machine whose vibration is measured on patrol. */
const measuredDevice = '卧式加工中心 1号'
const collectPoint: CollectPoint = {
  collectorName: '主轴电机驱动端',
  collectorId: 8101,
  mainDoa: 'x',
  collectorTypeId: '010001',
  rate: '416Hz',
  times: 3,
}

/** The item of each family that can't do without a photo. */
const photographed: Record<InspectionType, number | undefined> = { 3: undefined, 4: 1, 5: 0 }

/** A task that waits to be executed. */
export const createTask = (
  task: Pick<
    InspectionTask,
    'taskItemId' | 'runId' | 'plan' | 'group' | 'item' | 'dueStartTime' | 'dueEndTime'
  >,
): InspectionTask => ({
  ...task,
  id: task.taskItemId + 30000,
  members: task.plan.members,
  itemState: taskItemStatusEnu.running,
  resultState: taskItemResultEnu.running,
})

/** Gives the applicant's place to the successor; without one the task goes back to where it was. */
export function settleTransfer(task: InspectionTask, successor?: User) {
  const applicant = task.transfer?.applicant
  if (successor) {
    task.members = [...new Set(task.members.map(user => (user === applicant ? successor : user)))]
  }
  task.transfer = undefined
  task.itemState = taskItemStatusEnu.running
}

/** What keeps the numbers of a repetition clear of all others. */
const repetition = 100_000

/** Ends an executed item. One that was not done well is due once more, together with others of its run. */
export function settleAcceptance(tasks: InspectionTask[], task: InspectionTask, accepted: boolean) {
  task.itemState = accepted ? taskItemStatusEnu.completed : taskItemStatusEnu.unqualified
  if (accepted) return
  const { taskItemId, runId = taskItemId, plan, group, item, dueEndTime, members } = task
  const repeated = createTask({
    taskItemId: taskItemId + repetition,
    runId: runId + repetition,
    plan,
    group,
    item,
    dueStartTime: now(),
    dueEndTime,
  })
  tasks.push({ ...repeated, members })
}

/** A number below `range` that looks random and is the same at every start. */
const scatter = (seed: number, range: number) => ((seed * 2654435761) >>> 8) % range

export function createInspections(devices: Device[], users: User[]) {
  const [lead, manager] = users.filter(user => user.manager && user.system === 'company')
  const repairmen = users.filter(user => user.adeptDomain)
  const inUse = devices.filter(device => device.state === deviceStatusEnu.enable)
  const plans: Inspection[] = []
  const tasks: InspectionTask[] = []
  let groupId = 20000
  let itemId = 30000
  let runId = 90000
  let taskItemId = 40000

  function addPlan(type: InspectionType, device: Device, index: number) {
    const operators = users.filter(user => user.organId === device.organId && !user.adeptDomain)
    const worker =
      type === billTypeEnu.check
        ? operators[index % operators.length]
        : repairmen[(index * 3) % repairmen.length]
    // The lead takes part in the first plans of each family: those are the to-dos of the demo account.
    const leads = index < { 3: 22, 4: 12, 5: 11 }[type]
    const id = type * 1000 + index + 1
    const groups = Object.entries({ ...outlineFor(device, type), ...(!index && stations) }).map(
      ([planGroupName, items]): InspectionGroup => ({
        planGroupId: ++groupId,
        planGroupName,
        planPeriodType: 0,
        dailyStartTime: onDay(-90, '00:00'),
        dailyFrequency: 1,
        ...schedules[type],
        items: items.map((text, position) => {
          const [part, content, standard, method, complaint] = text.split('|')
          return {
            planItemId: ++itemId,
            part,
            content,
            standard,
            method,
            complaint,
            schematic: schematicOf(method),
            deviceCollectors:
              type === billTypeEnu.patrol && device.deviceName === measuredDevice && part === '主轴电机'
                ? [collectPoint]
                : undefined,
            upPicFlag: position === photographed[type] ? 2 : position % 2,
            upVideoFlag: type === billTypeEnu.patrol && position === 0 ? 1 : 0,
            reasonRule: 0,
            remarkRule: 1,
          }
        }),
      }),
    )
    const plan: Inspection = {
      type,
      id,
      planId: id + 50000,
      tenantId: company.tenantId,
      planName: `${device.deviceName}${words[type]}`,
      state: index < 24 ? planStatusEnu.enable : index === 24 ? planStatusEnu.pending : planStatusEnu.disable,
      device,
      membType: Number(device.organName === '动力站'),
      members: [
        leads && lead,
        leads && index % 5 === 0 && manager,
        worker,
        ...(index ? [] : extra(50, place => repairmen.at(-1 - place))),
      ].filter(user => !!user),
      groups,
      createdBy: manager.nickname,
      createdTime: onDay(-90 - index, '10:20'),
    }
    plans.push(plan)
    return plan
  }

  /** One run of a group; without an executor it is still open. */
  function addRun(
    plan: Inspection,
    group: InspectionGroup,
    daysAgo: number,
    length: number,
    executor?: User,
  ) {
    const { completed, pendingAcceptance, timeout } = taskItemStatusEnu
    const picture = { viewPath: plan.device.drawPath, archivePath: plan.device.drawPath }
    const day = dateOn(-daysAgo)
    const due = { dueStartTime: `${day} 00:00:00`, dueEndTime: onDay(length - daysAgo, '23:59') }
    runId++
    for (const item of group.items) {
      const luck = scatter(++taskItemId, 40)
      const task = createTask({ taskItemId, runId, plan, group, item, ...due })
      tasks.push(task)
      if (executor && daysAgo && luck === 0) task.itemState = timeout
      else if (executor) {
        const abnormal = luck === 1
        const clock = `${String(9 + (taskItemId % 8)).padStart(2, '0')}:${10 + (taskItemId % 45)}`
        Object.assign(task, {
          itemState: plan.type === billTypeEnu.preserve && !daysAgo ? pendingAcceptance : completed,
          resultState: abnormal ? taskItemResultEnu.abnormal : taskItemResultEnu.normal,
          annotation: abnormal ? item.complaint : undefined,
          executor,
          actFinishTime: daysAgo ? `${day} ${clock}:00` : earlierToday(0.5),
          taskUsedTime: 2 + (taskItemId % 9),
          picList: abnormal || item.upPicFlag === 2 ? [picture] : undefined,
        })
      }
    }
  }

  /** What has been done so far and what is open now. */
  function addHistory(plan: Inspection, index: number) {
    const { days, runs } = { 3: { days: 1, runs: 14 }, 4: { days: 7, runs: 6 }, 5: { days: 30, runs: 3 } }[
      plan.type
    ]
    for (const [position, group] of plan.groups.entries()) {
      for (let run = runs; run > 0; run--) {
        addRun(plan, group, run * days, days - 1, plan.members[(run + index) % plan.members.length])
      }
      // What is due today is partly done already.
      const done = {
        3: index % 3 === 0 && position === 0 && plan.groups.length > 1,
        4: index % 3 === 0 && position === 1,
        5: index % 8 === 7 && !plan.members.includes(lead),
      }[plan.type]
      if (plan.state === planStatusEnu.enable)
        addRun(plan, group, 0, days - 1, done ? plan.members[0] : undefined)
    }
  }

  for (const type of [3, 4, 5] as const) {
    // Each family starts with other devices, so that every device has some inspection.
    const offset = (type - 3) * 6
    for (let index = 0; index < 27; index++) {
      const plan = addPlan(type, inUse[(index + offset) % inUse.length], index)
      if (plan.state !== planStatusEnu.pending) addHistory(plan, index)
    }
  }

  // Workers who cannot do their task have asked to hand it over.
  const requests: [planId: number, reason: string][] = [
    [3023, '明天请假，请安排同事代检'],
    [4014, '本周支援装配车间'],
  ]
  for (const [planId, reason] of requests) {
    for (const task of tasks.filter(
      one => one.plan.id === planId && one.itemState === taskItemStatusEnu.running,
    )) {
      task.itemState = taskItemStatusEnu.transferring
      task.transfer = { applicant: task.plan.members[0], reason, time: hoursAgo(planId % 7) }
    }
  }

  // Taken out of a task that is under way: the round goes on without it.
  const dropped = tasks.find(
    ({ plan, itemState }) => plan.id === 3018 && itemState === taskItemStatusEnu.running,
  )!
  dropped.itemState = taskItemStatusEnu.cancel
  return { plans, tasks }
}
