import type { ApprovalFlowItem, ApprovalStep, CopyUser, Id, UploadedFile } from '@/common/api'
import { approveStatusEnu } from '@/common/constant/approval'
import { refuse } from '../envelope'
import { now } from './time'
import { decidingOperators, type User } from './users'

const { pendding: running, approved, rejected } = approveStatusEnu

/**
 * An approval of a document that passes through the hands of the park operators: a purchase, a stock document or a help
 * order. Its steps are decided one after the other. A document that is submitted again gets a new one.
 */
export interface Flow extends ApprovalFlowItem {
  insId: number
  billType: number
  billId: number
  startedBy: User
}

interface FlowStart {
  billType: number
  billId: number
  startedBy: User
  /** Who decides, step by step; of several in one step, one is enough. */
  steps: User[][]
  time?: string
  /** Purchases: 1 request, 2 seal, 3 payment, 4 write-off. */
  auditType?: number
  /** Yuan under approval. */
  price?: number
  /** Approvers stand in other fields in the old flow (1). */
  version?: 1 | 2
  ccUsers?: CopyUser[]
  files?: UploadedFile[]
}

const copyUser = ({ userId, nickname }: User): CopyUser => ({ userId, nickname })

const asStep = (approvers: User[], version: 1 | 2): ApprovalStep => ({
  name: approvers.map(({ nickname }) => nickname).join('|'),
  positionsName: approvers[0].positionName,
  mode: 'OR',
  [version === 2 ? 'approvedUsers' : 'userName']: approvers.map(({ userId }) => userId).join(),
})

/** A purchase needs the approval of both, one after the other. */
export const oneAfterTheOther = (users: User[]) => decidingOperators(users).map(user => [user])
/** Stock documents and help orders need one approval. */
export const eitherOfThem = (users: User[]) => [decidingOperators(users)]

/** The flow that a submission would start. */
export const flowModel = (users: User[], steps: User[][]) => ({
  auditVOS: steps.map((approvers, index) => ({ ...asStep(approvers, 2), nodeId: index + 1 })),
  ccUsers: users.filter(({ userId }) => userId === 9011).map(copyUser),
})

const reach = (step: ApprovalStep | undefined, taskId: string, version: 1 | 2) =>
  step && Object.assign(step, { executed: true, taskId }, version === 2 && { taskInstances: [] })

export function startFlow(flows: Flow[], start: FlowStart): Flow {
  const { billType, billId, startedBy, steps, time = now(), auditType, price, version = 2 } = start
  const insId = 610001 + flows.length
  const flow: Flow = {
    insId,
    billType,
    billId,
    startedBy,
    approveStatus: running,
    createdName: startedBy.nickname,
    createdPositionsName: startedBy.positionName,
    createdTime: time,
    auditType,
    price,
    ccUsers: start.ccUsers,
    fileArchives: start.files,
    auditVOS: steps.map((approvers, index) => ({ ...asStep(approvers, version), nodeId: index + 1 })),
  }
  // Whoever has started an approval may urge its approvers. The old flow has no id to do so by.
  if (version === 2) flow.auditVOS[0].startUserId = startedBy.userId
  reach(flow.auditVOS[0], `${insId}-1`, version)
  flows.push(flow)
  return flow
}

/** The approvals of a document, the latest first. */
export const flowsOf = (flows: Flow[], billType: Id | undefined, billId: Id) =>
  flows.filter(flow => flow.billType === Number(billType) && flow.billId === Number(billId)).toReversed()

/** An approval as the app sees it. Those of the old flow, whose approvers stand in `userName`, have no id. */
export function flowView(record: Flow): ApprovalFlowItem {
  const { startedBy: _, billType: _type, billId: _id, insId, ...flow } = record
  return flow.auditVOS.some(({ userName }) => userName) ? flow : { ...flow, insId }
}

export const isRunning = (flow?: Flow) => flow?.approveStatus === running

/** The step that waits for a decision. */
const openStep = ({ auditVOS }: Flow) => auditVOS.find(step => step.executed && !step.auditTime)

const approverIds = ({ approvedUsers, userName }: ApprovalStep) =>
  (approvedUsers ?? userName ?? '').split(',').map(Number)

/** Who has to decide now. */
export function approversNow(flow: Flow | undefined, users: User[]) {
  const step = flow && isRunning(flow) && openStep(flow)
  return step ? approverIds(step).map(id => users.find(({ userId }) => userId === id)!) : []
}

export interface FlowDecision {
  agrees: boolean
  remark?: string
  /** The task that the app believes to settle. */
  taskId?: Id
  time?: string
}

/** Settles the open step, and answers whether that has settled the whole approval. */
export function decideFlow(flow: Flow | undefined, user: User, decision: FlowDecision) {
  const { agrees, remark, taskId, time = now() } = decision
  const step = flow && isRunning(flow) ? openStep(flow) : undefined
  if (!flow || !step) return refuse('该审批已处理，请刷新')
  if (!approverIds(step).includes(user.userId)) refuse('您不是当前审批人')
  if (taskId !== undefined && String(taskId) !== step.taskId) refuse('该审批已进入下一步，请刷新')
  if (!agrees && !remark) refuse('请输入拒绝审批备注')

  const verdict = { auditTime: time, approved: agrees, comments: remark }
  step.taskInstances?.push({ name: user.nickname, approvedUser: user.userId, ...verdict })
  Object.assign(step, verdict, { approvedUserName: user.nickname })

  const next = agrees && flow.auditVOS[flow.auditVOS.indexOf(step) + 1]
  if (next) {
    reach(next, `${flow.insId}-${next.nodeId}`, next.approvedUsers ? 2 : 1)
    return false
  }
  Object.assign(flow, {
    approveStatus: agrees ? approved : rejected,
    approvedUserName: user.nickname,
    auditTime: time,
    comments: agrees ? undefined : remark,
  })
  return true
}

/** Takes a running approval back, so that the document can be submitted again. */
export function withdrawFlow(flows: Flow[], flow: Flow | undefined, user: User) {
  if (!flow || !isRunning(flow)) return refuse('该审批已处理，请刷新')
  if (flow.startedBy !== user) refuse('只有发起人可以撤回审批')
  flows.splice(flows.indexOf(flow), 1)
}
