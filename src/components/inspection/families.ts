import type * as api from '@/common/api'
import { billTypeEnu, documentKinds } from '@/common/constant'
import { inspections, type InspectionOperations, type InspectionType } from '@/common/service'
import type { PageKey } from '@/router'
import type { Permission } from '@/store/modules/authStore'

export type { InspectionType }

/**
 * A page of check, patrol and preserve takes its family and never asks which one it is: here stands all in which they
 * differ, and the family's server operations beside it.
 */
export interface InspectionFamily extends InspectionOperations {
  type: InspectionType
  /** 点检, 巡检 or 保养: titles, labels and messages are made of it. */
  word: string
  /** Over a plan that waits for its approval, and over its members. */
  titles: Record<'approval' | 'members', string>
  /** Those that other documents don't have: `documentPage` knows the rest. */
  pages: Record<'group' | 'records' | 'record' | 'notice' | 'tempExecution', PageKey>
  /** What the user may do about an abnormal item: see the offer, order a repair, order one from outside. */
  permissions: Record<'offer' | 'repair' | 'outRepair', Permission>
  /** Names the plan when asking for the reasons of a transfer. */
  reasonKey: keyof api.TransferReasonQuery
  /** Items may demand a vibration measurement. */
  hasCollection?: boolean
  /** The last item may start or end the shift of its device. */
  hasShift?: boolean
  /** The notice about an abnormal item offers its repair also while there is nothing to see. */
  hasSteadyNotice?: boolean
}

const check: InspectionFamily = {
  ...inspections.check,
  type: billTypeEnu.check,
  word: documentKinds.check.word,
  titles: { approval: '点检计划审批', members: '点检员信息' },
  pages: {
    group: 'checkGroupDetail',
    records: 'checkTaskRecord',
    record: 'checkRecordDetail',
    notice: 'checkAbnormalMsg',
    tempExecution: 'executeTempCheck',
  },
  permissions: {
    offer: 'checkRepairPopAuth',
    repair: 'checkRepairBtnAuth',
    outRepair: 'checkOutRepairBtnAuth',
  },
  reasonKey: 'checkId',
  hasShift: true,
  hasSteadyNotice: true,
}

const patrol: InspectionFamily = {
  ...inspections.patrol,
  type: billTypeEnu.patrol,
  word: documentKinds.patrol.word,
  titles: { approval: '巡检计划审批', members: '巡检员信息' },
  pages: {
    group: 'patrolGroupDetail',
    records: 'patrolTaskRecord',
    record: 'patrolRecordDetail',
    notice: 'patrolAbnormalMsg',
    tempExecution: 'executeTempPatrol',
  },
  permissions: {
    offer: 'patrolRepairPopAuth',
    repair: 'patrolRepairBtnAuth',
    outRepair: 'patrolOutRepairBtnAuth',
  },
  reasonKey: 'patrolId',
  hasCollection: true,
}

const preserve: InspectionFamily = {
  ...inspections.preserve,
  type: billTypeEnu.preserve,
  word: documentKinds.preserve.word,
  titles: { approval: '新建保养计划审批', members: '保养员' },
  pages: {
    group: 'preserveGroupDetail',
    records: 'preserveTaskRecord',
    record: 'preserveRecordDetail',
    notice: 'preserveAbnormalMsg',
    tempExecution: 'executeTempPreserve',
  },
  permissions: {
    offer: 'preserveRepairPopAuth',
    repair: 'preserveRepairBtnAuth',
    outRepair: 'preserveOutRepairBtnAuth',
  },
  reasonKey: 'preserveId',
}

export const inspectionFamilies: Readonly<Record<InspectionType, InspectionFamily>> = {
  [billTypeEnu.check]: check,
  [billTypeEnu.patrol]: patrol,
  [billTypeEnu.preserve]: preserve,
}
