import type { Id, TodoApproval } from '@/common/api'
import { pendingTypeEnu } from '@/common/constant/common'
import { billTypeEnu, documentKind } from '@/common/constant/documents'
import { deviceStatusEnu } from '@/common/constant/device'
import { taskItemStatusEnu } from '@/common/constant/plan'
import { outRepairStatusEnu, repairStatusEnu } from '@/common/constant/repairStatus'
import type { Records, User } from './world'
import { settleAcceptance, settleTransfer, type InspectionTask } from './world/inspections'
import { approveRequest, settleWork } from './world/outRepairs'
import { acceptRepair, approveRepair, canHelp, settleBreak, settleHelp, wordOf } from './world/repairs'
import { moveStock } from './world/stock'

/** A document that waits for somebody's decision. */
export interface WaitingDocument {
  billType: number
  pendingType: number
  id: Id
  title: string
  /** One line about it, for messages and the control page. */
  subject: string
  tenantId: number
  /** Who decides; without a name every manager of the company. */
  approver?: User
  createdBy: string
  createdTime: string
  /** Who hears of the decision; whoever has created the document where nobody is named. */
  applicant?: User
  repNumber?: string
  card: NonNullable<TodoApproval['extJson']>
  /** Absent where the decision needs more than a yes or no. */
  decide?: (approved: boolean, reason?: string) => void
}

type Description = Pick<
  WaitingDocument,
  'billType' | 'title' | 'subject' | 'createdBy' | 'createdTime' | 'card'
>

/** New entries of a ledger, a catalogue or a plan: they all wait in one state and go to one of the same two others. */
function newEntries<T extends { id: Id; tenantId: number }, K extends keyof T>(
  records: T[],
  field: K,
  describe: (record: T) => Description,
  approve?: (record: T) => void,
): WaitingDocument[] {
  const { pending, enable, refused } = deviceStatusEnu
  return records
    .filter(record => record[field] === pending)
    .map(record => ({
      ...describe(record),
      id: record.id,
      tenantId: record.tenantId,
      pendingType: pendingTypeEnu.pending,
      decide(approved) {
        if (approved) approve?.(record)
        record[field] = (approved ? enable : refused) as T[K]
      },
    }))
}

const waitingEntries = ({ devices, verifications, plans, spares, stockDocuments }: Records) => [
  ...newEntries(devices, 'state', ({ deviceName, assetNumber, responsible, createdTime }) => ({
    billType: billTypeEnu.device,
    title: '设备台账待审批',
    subject: `${deviceName}（${assetNumber}）`,
    createdBy: responsible,
    createdTime,
    card: { deviceName, assetNumber },
  })),
  ...newEntries(
    verifications,
    'planState',
    ({ planName, deviceName, assetNumber, membName, createdTime }) => ({
      billType: billTypeEnu.verification,
      title: '检定计划待审批',
      subject: planName,
      createdBy: membName,
      createdTime,
      card: { planName, deviceName, assetNumber },
    }),
  ),
  ...newEntries(plans, 'state', ({ type, planName, device, createdBy, createdTime }) => ({
    billType: type,
    title: `${documentKind(type)!.word}计划待审批`,
    subject: planName,
    createdBy,
    createdTime,
    card: {
      planName,
      deviceName: device.deviceName,
      assetNumber: device.assetNumber,
      organName: device.organName,
    },
  })),
  ...newEntries(spares, 'state', ({ productName, productModel, createdBy, createdTime }) => ({
    billType: billTypeEnu.product,
    title: '备件录入审批',
    subject: `${productName} ${productModel}`,
    createdBy,
    createdTime,
    card: { applicant: createdBy, applicationTime: createdTime },
  })),
  ...newEntries(
    stockDocuments,
    'state',
    ({ kind, orderNum, reason, applicant, applicationTime }) => ({
      billType: kind === 'in' ? billTypeEnu.stock_in : billTypeEnu.stock_out,
      title: kind === 'in' ? '备件入库审批' : '备件出库审批',
      subject: `${orderNum}：${reason}`,
      createdBy: applicant,
      createdTime: applicationTime,
      card: { orderNum, applicant, applicationTime },
    }),
    moveStock,
  ),
]

const isFree = (user: User, { plan, members }: InspectionTask) =>
  user.tenantId === plan.tenantId && !user.manager && !members.includes(user)

/** Inspected items that wait for a manager: a worker wants to hand them over, or has preserved them. */
function waitingItems({ tasks, users }: Records): WaitingDocument[] {
  const { transferring, pendingAcceptance } = taskItemStatusEnu
  const steps = [
    {
      state: transferring,
      pendingType: pendingTypeEnu.transfer,
      word: '计划转派待审批',
      // Whoever decides in the app names the successor.
      decide: (task: InspectionTask, approved: boolean) =>
        settleTransfer(task, approved ? users.find(user => isFree(user, task)) : undefined),
    },
    {
      state: pendingAcceptance,
      pendingType: pendingTypeEnu.acceptance,
      word: '结果待验收',
      decide: (task: InspectionTask, approved: boolean) => settleAcceptance(tasks, task, approved),
    },
  ]
  return steps.flatMap(({ state, word, decide, ...step }) => {
    const waiting = tasks.filter(task => task.itemState === state)
    return [...new Set(waiting.map(task => task.plan))].map(plan => {
      const items = waiting.filter(task => task.plan === plan)
      const { transfer, executor, actFinishTime } = items[0]
      const { deviceName, assetNumber, organName } = plan.device
      return {
        ...step,
        billType: plan.type,
        id: plan.id,
        title: `${documentKind(plan.type)!.word}${word}`,
        subject: plan.planName,
        tenantId: plan.tenantId,
        createdBy: (transfer?.applicant ?? executor)!.nickname,
        createdTime: (transfer?.time ?? actFinishTime)!,
        card: {
          planName: plan.planName,
          deviceName,
          assetNumber,
          organName,
          applicantId: transfer?.applicant.userId,
          taskItemIds: items.map(task => task.taskItemId),
        },
        decide: approved => items.forEach(task => decide(task, approved)),
      }
    })
  })
}

type Step = Pick<WaitingDocument, 'pendingType' | 'title' | 'approver' | 'applicant' | 'decide'>

const waitingRepairs = ({ repairs, users }: Records): WaitingDocument[] =>
  repairs.flatMap(order => {
    const word = wordOf(order)
    const steps: [due: unknown, step: Step][] = [
      [
        order.state === repairStatusEnu.approving,
        {
          pendingType: pendingTypeEnu.pending,
          title: `新建${word}待审批`,
          decide: (approved, reason) => approveRepair(order, approved, reason),
        },
      ],
      [
        order.state === repairStatusEnu.assigning,
        { pendingType: pendingTypeEnu.distribution, title: `${word}单待分配` },
      ],
      [
        order.state === repairStatusEnu.accepting,
        {
          pendingType: pendingTypeEnu.acceptance,
          title: `${word}单待验收`,
          approver: order.acceptor,
          applicant: order.repairman,
          decide: (approved, reason) => acceptRepair(order, approved, reason),
        },
      ],
      [
        order.hangReason,
        {
          pendingType: pendingTypeEnu.hang,
          title: `${word}单挂起待审批`,
          applicant: order.repairman,
          decide: approved => settleBreak(order, approved),
        },
      ],
      [
        order.helpReason,
        {
          pendingType: pendingTypeEnu.support,
          title: '内部维修协助申请',
          applicant: order.repairman,
          // Whoever decides in the app names the assistants.
          decide: approved =>
            settleHelp(order, approved ? users.filter(user => canHelp(user, order)).slice(0, 1) : []),
        },
      ],
    ]
    const { deviceName, assetNumber, organName } = order.device
    return steps
      .filter(([due]) => due)
      .map(([, step]) => ({
        ...step,
        billType: order.billType,
        ...reported(order, { deviceName, assetNumber, organName, helpReason: order.helpReason }),
        ...(step.applicant && { createdBy: step.applicant.nickname }),
      }))
  })

const waitingOutRepairs = ({ outRepairs }: Records): WaitingDocument[] =>
  outRepairs.flatMap(order => {
    const steps: Record<number, Step> = {
      [outRepairStatusEnu.wait_audit]: {
        pendingType: pendingTypeEnu.pending,
        title: '委外维修审批',
        decide: (approved, reason) => approveRequest(order, approved, reason),
      },
      [outRepairStatusEnu.wait_assign]: {
        pendingType: pendingTypeEnu.distribution,
        title: '指定委外维修验收人',
      },
      [outRepairStatusEnu.wait_check]: {
        pendingType: pendingTypeEnu.acceptance,
        title: '委外维修验收',
        decide: (approved, reason) => settleWork(order, approved, reason),
      },
    }
    const step = steps[order.state]
    if (!step) return []
    const { deviceName, organName, orderType, reporter } = order
    const assetNumber = order.device?.assetNumber
    return {
      ...step,
      // A lightweight user has no colleagues who could decide.
      approver: reporter.userType === '2' ? reporter : undefined,
      billType: billTypeEnu.out_repair,
      ...reported(order, { deviceName, assetNumber, organName, orderType }),
    }
  })

/** What the orders of both kinds of repair have in common. */
function reported(
  order: Records['repairs'][number] | Records['outRepairs'][number],
  card: WaitingDocument['card'],
): Omit<WaitingDocument, keyof Step | 'billType'> {
  const { id, tenantId, faultDesc, createdTime, repExpEndTime, repNumber, reporter } = order
  return {
    id,
    subject: `${card.deviceName}：${faultDesc}`,
    tenantId,
    createdBy: reporter.nickname,
    createdTime,
    repNumber,
    card: { ...card, faultDesc, reportTime: createdTime, repExpEndTime, createdBy: reporter.nickname },
  }
}

const sources = [waitingEntries, waitingItems, waitingRepairs, waitingOutRepairs]

/** Everything that waits for a decision, in all companies. */
export const waitingDocuments = (world: Records) => sources.flatMap(source => source(world))

export const approversOf = (world: Records, document: Pick<WaitingDocument, 'approver' | 'tenantId'>) =>
  document.approver
    ? [document.approver]
    : world.users.filter(user => user.manager && user.enable && user.tenantId === document.tenantId)
