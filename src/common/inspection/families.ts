import * as api from '@/common/api'
import { billTypeEnu, pendingCardTitle, planStatusEnu } from '@/common/constant'
import * as service from '@/common/service'
import type { InspectionType } from '@/common/service/inspectionOperations'
import { navigateHelper } from '@/router'
import type { Permission } from '@/store/modules/authStore'

export type { InspectionType }

export interface ExecutionItem extends api.TaskItem {
  /** Address of the part's picture, where the plan has none for all items. */
  picture?: string
}

/** What the worker found. The files still lie on the phone. */
export interface Finding {
  resultState: number
  /** The reason of an abnormal result, the remark on a normal one. */
  annotation: string
  imageList: api.LocalFile[]
  videoUrl: string
}

interface ItemFinding extends Finding {
  item: Pick<api.TaskItem, 'id' | 'taskItemId'>
  /** No other item is open. */
  finish: boolean
}

interface TempFinding extends Finding {
  item: api.TempItemList['tempPlanItems'][number]
}

/** A group of a plan, by the ids that pages pass on. */
interface GroupKey {
  id: api.Id
  planGroupId: api.Id
}

/**
 * All in which check, patrol and preserve differ on the way from a due task to its end: a page takes its family and
 * never asks which one it is. The pages that other documents have too stand in `executeNavigater` and its like.
 */
export interface InspectionFamily {
  type: InspectionType
  /** 点检, 巡检 or 保养: titles, labels and messages are made of it. */
  word: string

  /** Answers something truthy when a task of the plan can be executed now. */
  startCheck: (planId: api.Id) => Promise<unknown>
  getPendingGroups: (plan: api.ById) => Promise<api.PendingGroup[]>

  /** The items of a pending group. */
  getItems: typeof service.getPatrolProList
  getItem: (item: Pick<api.TaskItem, 'id' | 'taskItemId'>) => Promise<ExecutionItem>
  /** Pictures of the plan's parts; without the operation each item has its own `picture`. */
  getPartPictures?: typeof api.getCheckProPartImg
  submit: (finding: ItemFinding, planId: api.Id) => Promise<void>
  transfer: (request: api.TransferRequest) => Promise<void>
  /** Names the plan when asking for the reasons of a transfer. */
  reasonKey: keyof api.TransferReasonQuery
  /** Items may demand a vibration measurement. */
  hasCollection?: boolean
  /** The last item may start or end the shift of its device. */
  hasShift?: boolean
  /** What the user may do about an abnormal item: see the offer, order a repair, order one from outside. */
  permissions: Record<'offer' | 'repair' | 'outRepair', Permission>

  /* Temporary tasks */
  executeTempPage: string
  /** The enabled plans of a device. */
  getDevicePlans: (query: api.Paging & { assetId: api.Id }) => Promise<api.PageResult<api.PlanRow>>
  getGroups: (query: api.GroupListQuery) => Promise<api.PlanGroup[]>
  getTempItems: (group: GroupKey) => Promise<api.TempItemList>
  submitTemp: (finding: TempFinding) => Promise<void>
}

const { enable } = planStatusEnu

/** A temporary item as the services submit it. */
const tempItem = ({ item, imageList, videoUrl, ...result }: TempFinding) => ({
  ...result,
  planItemId: item.planItemId,
  picList: imageList,
  videoSrc: videoUrl,
})

const check: InspectionFamily = {
  type: billTypeEnu.check,
  word: pendingCardTitle[billTypeEnu.check]!,

  startCheck: service.runCheckTask,
  getPendingGroups: service.getCheckPendingGroups,

  getItems: service.getCheckProList,
  getItem: service.getCheckProDetail,
  getPartPictures: api.getCheckProPartImg,
  submit: ({ item, ...result }, planId) =>
    service.submitCheckPro({ id: planId, taskItemId: item.taskItemId, ...result }),
  transfer: service.transferCheckTask,
  reasonKey: 'checkId',
  hasShift: true,
  permissions: {
    offer: 'checkRepairPopAuth',
    repair: 'checkRepairBtnAuth',
    outRepair: 'checkOutRepairBtnAuth',
  },

  executeTempPage: navigateHelper.executeTempCheck,
  getDevicePlans: query => service.getAstCheckList({ ...query, state: enable }),
  getGroups: service.getCheckGroupList,
  getTempItems: ({ id, planGroupId }) => service.getTempCheckList({ id: `${id}/${planGroupId}` }),
  submitTemp: finding => service.submitTempCheckPro(tempItem(finding)),
}

const patrol: InspectionFamily = {
  type: billTypeEnu.patrol,
  word: pendingCardTitle[billTypeEnu.patrol]!,

  startCheck: service.patrolVerification,
  getPendingGroups: service.getPatrolPendingGroups,

  getItems: service.getPatrolProList,
  getItem: service.getPatrolProDetail,
  getPartPictures: api.getPatrolProPartImg,
  submit: ({ item, ...result }, planId) =>
    service.submitPatrolPro({ id: planId, taskItemId: item.taskItemId, ...result }),
  transfer: service.transferPatrolTask,
  reasonKey: 'patrolId',
  hasCollection: true,
  permissions: {
    offer: 'patrolRepairPopAuth',
    repair: 'patrolRepairBtnAuth',
    outRepair: 'patrolOutRepairBtnAuth',
  },

  executeTempPage: navigateHelper.executeTempPatrol,
  getDevicePlans: query => service.getAstPatrolList({ ...query, state: enable }),
  getGroups: service.getPatrolGroupList,
  getTempItems: ({ planGroupId }) => service.getTempPatrolList({ id: planGroupId }),
  submitTemp: finding =>
    service.submitTempPatrolPro({ ...tempItem(finding), taskItemId: finding.item.taskItemId }),
}

const preserve: InspectionFamily = {
  type: billTypeEnu.preserve,
  word: pendingCardTitle[billTypeEnu.preserve]!,

  startCheck: service.preserveVerification,
  getPendingGroups: service.getPreservePendingGroups,

  getItems: service.getPreserveProList,
  getItem: ({ id }) => service.getPreserveProDetail({ id }),
  submit: ({ item, resultState, ...result }) =>
    service.submitPreservePro({ id: item.id, result: resultState, ...result }),
  transfer: service.transferPreserveTask,
  reasonKey: 'preserveId',
  permissions: {
    offer: 'preserveRepairPopAuth',
    repair: 'preserveRepairBtnAuth',
    outRepair: 'preserveOutRepairBtnAuth',
  },

  executeTempPage: navigateHelper.executeTempPreserve,
  getDevicePlans: query => service.getAstPreserveList({ ...query, planState: enable }),
  getGroups: service.getPreserveGroupList,
  getTempItems: ({ planGroupId }) => service.getTempPreserveList({ id: planGroupId }),
  submitTemp: finding => service.submitTempPreservePro(tempItem(finding)),
}

export const inspectionFamilies: Readonly<Record<InspectionType, InspectionFamily>> = {
  [billTypeEnu.check]: check,
  [billTypeEnu.patrol]: patrol,
  [billTypeEnu.preserve]: preserve,
}
