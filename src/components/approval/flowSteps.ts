import type { ApprovalFlowItem, ApprovalStep, Id } from '@/common/api'
import { auditStateMap } from '@/common/constant'

const { started, pendding: running, rejected: refused, approved, waiting } = auditStateMap.codes

interface Approver {
  name: string
  /** A code of `auditStateMap`. */
  state: number
}

/** One stop of an approval's timeline. */
export interface FlowStep {
  name: string
  time?: string
  /** A code of `auditStateMap`; none for the end. */
  state?: number
  /** The state in words. */
  result?: string
  position?: string
  approvers: Approver[]
  /** How the votes of several approvers count. */
  rule?: string
  comments: { name: string; comments: string }[]
  /** What the flow service says of it; nothing for start and end. */
  node?: ApprovalStep
}

interface Options {
  /** Only the approvers' own decisions count for them, not the one of their step. */
  ownDecisionsOnly?: boolean
}

const stateOf = ({ auditTime, approved: agreed }: Pick<ApprovalStep, 'auditTime' | 'approved'>) =>
  auditTime ? (agreed ? approved : refused) : waiting

const unnamed = '未命名'

function toStep(node: ApprovalStep, state: number, { ownDecisionsOnly }: Options): FlowStep {
  const names = node.name ? node.name.split('|') : [unnamed]
  const decisions = node.taskInstances?.length ? node.taskInstances : ownDecisionsOnly ? [] : [node]
  const states = new Map(decisions.map(decision => [decision.name, stateOf(decision)]))
  const isMany = names.length > 1
  return {
    name: isMany ? '多人审批' : names[0]!,
    time: node.auditTime,
    state,
    result: auditStateMap.label(state)?.title,
    approvers: names.map(name => ({ name, state: states.get(name) ?? waiting })),
    rule: isMany && node.mode ? (node.mode === 'AND' ? '全票通过制' : '一票通过制') : undefined,
    comments: decisions.flatMap(({ name, comments }) =>
      comments ? { name: name || unnamed, comments } : [],
    ),
    node,
  }
}

/** The starter, who may have acted for somebody else. */
function startOf({ createdName, additionalName, createdTime }: ApprovalFlowItem): FlowStep {
  const name = additionalName || createdName
  const isForAnother = additionalName && additionalName !== createdName
  return {
    name: isForAnother ? `${additionalName}(${createdName}代)` : name,
    time: createdTime,
    state: started,
    result: auditStateMap.label(started)?.title,
    approvers: [{ name, state: waiting }],
    comments: [],
  }
}

/** The way of an approval from its start to its end: one undecided step at most is the current one. */
export function flowSteps(flow: Partial<ApprovalFlowItem> | undefined, options: Options = {}): FlowStep[] {
  if (!flow?.auditVOS) return []
  let goesOn = true
  let hasCurrent = false
  const steps = flow.auditVOS.map(node => {
    const state = stateOf(node)
    if (state !== waiting) goesOn = state === approved
    else if (goesOn && !hasCurrent) {
      hasCurrent = true
      return toStep(node, running, options)
    }
    return toStep(node, state, options)
  })
  const start = startOf({
    ...(flow as ApprovalFlowItem),
    ...(options.ownDecisionsOnly && { additionalName: undefined }),
  })
  const end: FlowStep = { name: '结束', approvers: [], comments: [] }
  return [start, ...steps, ...(flow.approveStatus === approved ? [end] : [])]
}

/** The steps of a past approval, of which its start is the first. */
export function pastSteps(flow: ApprovalFlowItem): FlowStep[] {
  const { createdName, createdPositionsName, createdTime, auditVOS } = flow
  const start = {
    name: createdName,
    position: createdPositionsName,
    time: createdTime,
    state: started,
    result: '已发起',
    approvers: [{ name: createdName, state: started }],
    comments: [],
  }
  const steps = (auditVOS ?? []).map((node): FlowStep => {
    const state = stateOf(node)
    const names = node.approvedUserName ? [node.approvedUserName] : (node.name ?? '').split('|')
    return {
      name: names.join(', '),
      position: node.positionsName,
      time: node.auditTime,
      state,
      result: auditStateMap.label(state)?.title,
      approvers: names.map(name => ({ name, state })),
      comments: [],
    }
  })
  return [start, ...steps]
}

/** The approvers of a step who have not decided yet, as an urge names them. */
export function openApprovers({ approvedUsers, taskInstances }: ApprovalStep) {
  const decided = new Set<Id>(taskInstances?.map(({ approvedUser }) => String(approvedUser)))
  return (approvedUsers ?? '')
    .split(',')
    .filter(id => id && !decided.has(id))
    .join(',')
}
