import type { AssistFile, AssistHandling, AssistOrder, OutsideAssistant, Repairer } from '@/common/api'
import { helpStateMap } from '@/common/constant/assist'
import { billTypeEnu } from '@/common/constant/documents'
import { missing, refuse } from '../envelope'
import {
  decideFlow,
  eitherOfThem,
  flowsOf,
  isRunning,
  startFlow,
  type Flow,
  type FlowDecision,
} from './flows'
import type { OutRepair } from './outRepairs'
import { documentNumber, hoursAgo, now } from './time'
import type { PlatformRepairer } from './repairers'
import { decidingOperators, type User } from './users'

export const helpState = helpStateMap.codes
const billType = billTypeEnu.help

/** What a repair team asks the park's operators for, and what they did. */
export interface HelpOrder {
  id: number
  num: string
  state: number
  order: OutRepair
  applicant: PlatformRepairer
  reason: string
  createdTime: string
  confirmedBy?: User
  /** Who has submitted what was done. */
  handledBy?: User
  recommend?: string
  remark?: string
  handling?: Omit<AssistHandling, 'helpUser' | 'outRepairManInfoVOS'>
  assistants: Repairer[]
}

interface Help {
  users: User[]
  flows: Flow[]
  repairers: PlatformRepairer[]
  helpOrders: HelpOrder[]
}

/** The operators who confirm and handle what is asked for. */
export const helpersOf = decidingOperators

export const flowOfHelp = ({ flows }: Pick<Help, 'flows'>, { id }: HelpOrder) =>
  flowsOf(flows, billType, id).find(isRunning)

const expect = (order: HelpOrder, state: number) =>
  order.state === state || refuse('该协助单已进入其他状态，请刷新')

function checkRight(world: Help, user: User) {
  if (!helpersOf(world.users).includes(user)) refuse('您没有处理该协助单的权限')
}

export function confirmHelp(
  world: Help,
  order: HelpOrder,
  user: User,
  answer: { recommend: string; remark?: string } | { refusal: string },
) {
  checkRight(world, user)
  expect(order, helpState.confirming)
  if ('refusal' in answer) {
    if (!answer.refusal) refuse('请输入拒绝原因')
    Object.assign(order, { state: helpState.cancelled, remark: answer.refusal, confirmedBy: user })
  } else Object.assign(order, { ...answer, state: helpState.handling, confirmedBy: user })
}

/** Users of the platform are named by their ids, others by what is known of them. */
const findAssistants = (
  { repairers }: Help,
  userIds: readonly unknown[] = [],
  outsiders: readonly OutsideAssistant[] = [],
): Repairer[] => [
  ...userIds.map(id => repairers.find(({ userId }) => userId === Number(id)) ?? missing('维修员')),
  ...outsiders.map(({ helperName, phone, repUserType }) => ({
    nickname: helperName,
    phone,
    type: 3,
    repUserType: repUserType.map(Number),
  })),
]

export interface Handling extends AssistHandling {
  repUserId?: readonly unknown[]
  outRepairManBackForms?: readonly OutsideAssistant[]
}

export function handleHelp(world: Help, order: HelpOrder, user: User, handling: Handling, time = now()) {
  checkRight(world, user)
  expect(order, helpState.handling)
  const { repUserId, outRepairManBackForms, ...rest } = handling
  if (!rest.money) refuse('请填写金额')
  if (!Number.isInteger(rest.money) || !Number.isInteger(rest.price ?? 0)) refuse('金额应为整数（分）')
  Object.assign(order, {
    state: helpState.auditing,
    handledBy: user,
    handling: rest,
    assistants: findAssistants(world, repUserId, outRepairManBackForms),
  })
  const steps = eitherOfThem(world.users)
  startFlow(world.flows, { billType, billId: order.id, startedBy: user, steps, time, version: 1 })
}

export function auditHelp(world: Help, order: HelpOrder, user: User, decision: FlowDecision) {
  expect(order, helpState.auditing)
  if (decideFlow(flowOfHelp(world, order), user, decision))
    order.state = decision.agrees ? helpState.completed : helpState.handling
}

export function cancelHelp(order: HelpOrder) {
  expect(order, helpState.handling)
  order.state = helpState.cancelled
}

export function supplyHelp(world: Help, order: HelpOrder, user: User, added: Handling) {
  checkRight(world, user)
  expect(order, helpState.completed)
  order.assistants.push(...findAssistants(world, added.repUserId, added.outRepairManBackForms))
}

const reasons: [reason: string, state: keyof typeof helpState][] = [
  ['现场缺少主轴拆装专用工装，需要平台协调供应商到场支援', 'confirming'],
  ['伺服驱动器参数丢失，请协助联系厂家工程师远程恢复', 'confirming'],
  ['设备自重 12 吨，需要吊装团队配合更换导轨滑块', 'handling'],
  ['液压站需要清洗换油，请协助安排 2 名液压维修员', 'auditing'],
  ['几何精度复检需要激光干涉仪及检测人员', 'completed'],
  ['需要电气维修员协助排查接地故障', 'cancelled'],
]

/** Repairmen who can't go on by themselves have asked; each request has got as far as its colleagues took it. */
export function createHelpOrders(world: Omit<Help, 'helpOrders'>, orders: OutRepair[]): HelpOrder[] {
  const help: Help = { ...world, helpOrders: [] }
  const [lead, second] = helpersOf(world.users) as [User, User]
  const underWay = orders.filter(({ repairer }) => repairer)
  return reasons.map(([reason, aim], index) => {
    const order = underWay[index % underWay.length]!
    const createdTime = hoursAgo(3 + index * 20)
    const request: HelpOrder = {
      id: 540001 + index,
      num: documentNumber('XZ', createdTime, index + 1, 3),
      state: helpState.confirming,
      order,
      applicant: order.repairer!,
      reason,
      createdTime,
      assistants: [],
    }
    if (aim === 'confirming') return request
    confirmHelp(help, request, lead, { recommend: '恒沛工业服务有限公司', remark: '请于两日内到场' })
    if (aim === 'cancelled') cancelHelp(request)
    if (aim === 'handling' || aim === 'cancelled') return request
    const [first, next] = world.repairers.filter(one => one !== request.applicant) as [
      PlatformRepairer,
      PlatformRepairer,
    ]
    handleHelp(
      help,
      request,
      lead,
      {
        projectName: `${order.deviceName}协助项目`,
        price: 60000,
        num: 2,
        money: 120000,
        supplierName: '恒沛工业服务有限公司',
        supplierPhone: '051988120017',
        confirmRemark: '含差旅及工具费用',
        repUserId: [first.userId, next.userId],
      },
      hoursAgo(2 + index * 19),
    )
    if (aim === 'completed')
      auditHelp(help, request, second, { agrees: true, time: hoursAgo(1 + index * 18) })
    return request
  })
}

export function helpView(world: Help, { order, applicant, ...request }: HelpOrder): AssistOrder {
  const deciders = helpersOf(world.users).map(({ userId }) => userId)
  return {
    orderHelpId: request.id,
    helpNumber: request.num,
    state: request.state,
    billTypeId: billType,
    supplyUserId: applicant.userId,
    supplyUserName: applicant.realName!,
    repairTeamName: applicant.teamName!,
    createdTime: request.createdTime,
    helpReason: request.reason,
    attachmentImages: [] as AssistFile[],
    id: order.id,
    orderType: order.orderType,
    repNumber: order.repNumber,
    companyName: order.companyName,
    deviceName: order.deviceName,
    assetNumber: order.device?.assetNumber ?? '',
    faultDesc: order.faultDesc,
    recommend: request.recommend,
    remark: request.remark,
    assistantConfirms: deciders,
    assistantHandlers: deciders,
  }
}
