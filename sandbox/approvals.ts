import type { Id, TodoApproval } from '@/common/api'
import { pendingTypeEnu } from '@/common/constant/common'
import { billTypeEnu } from '@/common/constant/documents'
import { deviceStatusEnu } from '@/common/constant/device'
import { taskItemStatusEnu } from '@/common/constant/plan'
import { outRepairStatusEnu, repairStatusEnu } from '@/common/constant/repairStatus'
import { coverApproveTaskTitle } from '@/common/help/modules/codeText'
import type { Records, User } from './world'
import { settleAcceptance, settleTransfer, type InspectionTask } from './world/inspections'
import { approveRequest, settleWork } from './world/outRepairs'
import { acceptRepair, approveRepair, canHelp, isHangAsked, settleHang, settleHelp } from './world/repairs'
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
  /** Who may decide; where nobody is named, every manager of the company. */
  approvers?: User[]
  createdBy: string
  createdTime: string
  /** Who hears of the decision; whoever has created the document where nobody is named. */
  applicant?: User
  repNumber?: string
  card: NonNullable<TodoApproval['extJson']>
  /** Absent where the decision needs more than a yes or no. */
  decide?: (approved: boolean, reason?: string) => void
}

/** Its title follows from what it is and what it waits for. */
type Untitled = Omit<WaitingDocument, 'title'>

type Description = Pick<Untitled, 'billType' | 'subject' | 'createdBy' | 'createdTime' | 'card'>

/** New entries of a ledger, a catalogue or a plan: they all wait in one state and go to one of the same two others. */
function newEntries<T extends { id: Id; tenantId: number }, K extends keyof T>(
  records: T[],
  field: K,
  describe: (record: T) => Description,
  approve?: (record: T) => void,
): Untitled[] {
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
      subject: planName,
      createdBy: membName,
      createdTime,
      card: { planName, deviceName, assetNumber },
    }),
  ),
  ...newEntries(plans, 'state', ({ type, planName, device, createdBy, createdTime }) => ({
    billType: type,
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
function waitingItems({ tasks, users }: Records): Untitled[] {
  const { transferring, pendingAcceptance } = taskItemStatusEnu
  const steps = [
    {
      state: transferring,
      pendingType: pendingTypeEnu.transfer,
      // Whoever decides in the app names the successor.
      decide: (task: InspectionTask, approved: boolean) =>
        settleTransfer(task, approved ? users.find(user => isFree(user, task)) : undefined),
    },
    {
      state: pendingAcceptance,
      pendingType: pendingTypeEnu.acceptance,
      decide: (task: InspectionTask, approved: boolean) => settleAcceptance(tasks, task, approved),
    },
  ]
  return steps.flatMap(({ state, decide, ...step }) => {
    const waiting = tasks.filter(task => task.itemState === state)
    return [...new Set(waiting.map(task => task.plan))].map(plan => {
      const items = waiting.filter(task => task.plan === plan)
      const { transfer, executor, actFinishTime } = items[0]
      const { deviceName, assetNumber, organName } = plan.device
      return {
        ...step,
        billType: plan.type,
        id: plan.id,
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

type Step = Pick<Untitled, 'pendingType' | 'approvers' | 'applicant' | 'decide'>

const waitingRepairs = ({ repairs, users }: Records): Untitled[] =>
  repairs.flatMap(order => {
    const steps: [due: unknown, step: Step][] = [
      [
        order.state === repairStatusEnu.approving,
        {
          pendingType: pendingTypeEnu.pending,
          decide: (approved, reason) => approveRepair(order, approved, reason),
        },
      ],
      [order.state === repairStatusEnu.assigning, { pendingType: pendingTypeEnu.distribution }],
      [
        order.state === repairStatusEnu.accepting,
        {
          pendingType: pendingTypeEnu.acceptance,
          approvers: [order.acceptor],
          applicant: order.repairman,
          decide: (approved, reason) => acceptRepair(order, approved, reason),
        },
      ],
      [
        isHangAsked(order),
        {
          pendingType: pendingTypeEnu.hang,
          applicant: order.repairman,
          decide: approved => settleHang(order, approved),
        },
      ],
      [
        order.helpReason,
        {
          pendingType: pendingTypeEnu.support,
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

const waitingOutRepairs = ({ outRepairs }: Records): Untitled[] =>
  outRepairs.flatMap(order => {
    const steps: Record<number, Step> = {
      [outRepairStatusEnu.wait_audit]: {
        pendingType: pendingTypeEnu.pending,
        decide: (approved, reason) => approveRequest(order, approved, reason),
      },
      [outRepairStatusEnu.wait_assign]: { pendingType: pendingTypeEnu.distribution },
      [outRepairStatusEnu.wait_check]: {
        pendingType: pendingTypeEnu.acceptance,
        approvers: order.principals,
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
      approvers: reporter.userType === '2' ? [reporter] : step.approvers,
      billType: billTypeEnu.out_repair,
      ...reported(order, { deviceName, assetNumber, organName, orderType }),
    }
  })

/** What the orders of both kinds of repair have in common. */
function reported(
  order: Records['repairs'][number] | Records['outRepairs'][number],
  card: WaitingDocument['card'],
): Omit<Untitled, keyof Step | 'billType'> {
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
export const waitingDocuments = (world: Records) =>
  sources
    .flatMap(source => source(world))
    .map((document): WaitingDocument => ({
      ...document,
      title: coverApproveTaskTitle(document.pendingType, document.billType) ?? '单据待处理',
    }))

export const approversOf = (world: Records, document: Pick<WaitingDocument, 'approvers' | 'tenantId'>) =>
  document.approvers?.length
    ? document.approvers
    : world.users.filter(user => user.manager && user.enable && user.tenantId === document.tenantId)
