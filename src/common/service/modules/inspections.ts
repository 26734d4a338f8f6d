import * as api from '@/common/api'
import { billTypeEnu, documentKind, taskStateEnu } from '@/common/constant'
import {
  coverItemStatus,
  coverTaskItemResult,
  executeStatusIcon,
  formatPlanStatus,
  formatTaskItemStatus,
  timeObjFormat,
} from '@/common/help'
import { useCommonStore } from '@/store/modules/commonStore'
import { displayed, rows, type DisplayRow } from '../display'
import { existing } from '../existing'
import * as show from '../inspectionRows'
import {
  inspectionServers,
  type DueResult,
  type GroupKey,
  type InspectionServer,
  type ItemResult,
  type TempResult,
} from '../inspectionServers'
import { getBillModel } from './approve'

/* What check, patrol and preserve make of the server's answers: `service.inspections.check.getProList(…)`. */

export type InspectionType = (typeof billTypeEnu)['check' | 'patrol' | 'preserve']

export type { ExecutionItem, GroupKey } from '../inspectionServers'

/** The `mode` of a plan that is no advanced one. */
const standardPlan = 19

/** What a worker has found on an item. Its files still lie on the phone. */
export interface Finding extends ItemResult {
  imageList: api.LocalFile[]
  videoUrl: string
}

/**
 * Puts the video and then the photos into object storage; a failure stops the submission that they belong to. Most items
 * have neither, and wait for no signature.
 */
async function storeFiles({ imageList, videoUrl }: Pick<Finding, 'imageList' | 'videoUrl'>) {
  const videoList = videoUrl ? await api.uploadFile({ fileList: [{ url: videoUrl }] }) : undefined
  const picList = imageList.length ? await api.uploadFile({ fileList: imageList }) : []
  return { videoList, picList }
}

interface ItemCard {
  title?: string
  contentList: DisplayRow[]
  /** The item asks for pictures, or for a video. */
  showImg?: boolean
  showVideo?: boolean
}

/** What a family shows in its own way. */
interface OwnDisplay {
  /** The card of an item that a to-do is about. */
  taskCard?: (item: api.TaskItem) => ItemCard
  /** The badge of an execution. */
  executionLabel?: typeof formatTaskItemStatus
  /** When an abnormal item was done. */
  finishTime?: (time?: string) => string | undefined
}

/** An item as it was planned, with what it asks for. */
const itemCard = (word: string, item: api.PlanItem): ItemCard => ({
  contentList: show.pointRows(word, item),
  showImg: item.upPicFlag > 0,
  showVideo: item.upVideoFlag > 0,
})

/* @__NO_SIDE_EFFECTS__ */
function operations(type: InspectionType, server: InspectionServer, own: OwnDisplay = {}) {
  const { word } = documentKind(type)!
  const planItemCard = (item: api.PlanItem) => itemCard(word, item)
  const { taskCard = planItemCard, executionLabel = coverItemStatus, finishTime = timeObjFormat } = own

  return {
    ...server,
    getList: displayed(server.getList, plan => ({
      contentList: rows({ 设备名称: plan.deviceName, 设备编码: plan.assetNumber }),
    })),

    getDetail: async (params: api.ById, header?: api.Header) => {
      const plan = existing(await server.getDetail(params, header), `${word}计划`)
      const { organName, planRefDevice: device, state, membType } = plan
      const department = organName ? rows({ 指定部门: organName }) : undefined
      return {
        ...plan,
        planInfo: {
          planId: plan.planId,
          state,
          labelInfo: formatPlanStatus(state),
          contentList: rows({ 计划名称: plan.planName }),
        },
        deviceInfo: {
          contentList: [...show.deviceRows(device), ...rows({ 使用部门: device?.useOrganName })],
        },
        membInfoList: membType === 1 ? department : plan.userInfos,
        planGroups: (plan.planGroups ?? []).map(group => ({
          ...group,
          contentList: rows({ 分组名称: group.planGroupName, 项目数: group.itemSum }),
        })),
      }
    },
    /** Whether the user may decide on transfers of a plan and accept its executed items. */
    getApprover: ({ id, planRefDevice }: Pick<api.InspectionPlan, 'id' | 'planRefDevice'>) =>
      getBillModel({ billType: type, organId: planRefDevice?.useOrganId, id, authType: 'Hang' }),
    getGroupList: ({ planId }: Pick<api.GroupListQuery, 'planId'>) =>
      server.getGroupList({ planId, app: true }),
    /** A group with its schedule. */
    getGroupDetail: async (params: api.ById) => {
      const group = existing(await server.getGroupDetail(params), `${word}分组`)
      return { ...group, groupInfo: { contentList: show.scheduleRows(group) } }
    },
    getItemList: displayed(server.getItemList, planItemCard),

    getPendingGroups: async (plan: api.ById) => (await server.getPendingGroups(plan)) ?? [],
    /** The items to execute, each with the icon of its result. */
    getProList: async (query: api.ExecuteItemQuery) => {
      const list = existing(await server.getProList(query), `${word}任务`)
      const taskItems = list.taskItems ?? []
      return {
        ...list,
        taskItemIds: taskItems.map(({ taskItemId }) => taskItemId),
        taskItems: taskItems.map(item => ({ ...item, statusImg: executeStatusIcon(item.resultState) })),
      }
    },
    getTempList: async (group: GroupKey) => existing(await server.getTempList(group), `${word}分组`),
    submitPro: async (result: DueResult & Finding) =>
      server.submitPro({ ...result, ...(await storeFiles(result)) }),
    submitTempPro: async ({ imageList, videoUrl, ...result }: TempResult & Finding) =>
      server.submitTempPro({ ...result, ...(await storeFiles({ imageList, videoUrl })) }),

    /** The items that a to-do is about. */
    getTaskList: displayed(server.getTaskList, item => ({
      ...taskCard(item),
      statusLabel: formatTaskItemStatus(item.itemState),
    })),
    /** The items that have been executed. */
    getRecordList: displayed(server.getRecordList, point => ({ contentList: show.pointRows(word, point) })),
    /** The executions of one item. */
    getRecordDetailList: displayed(server.getRecordDetailList, execution => ({
      title: coverTaskItemResult(execution.resultState)?.title,
      statusLabel: executionLabel(execution.itemState),
      contentList: show.executionRows(word, execution),
    })),
    /** An abnormal item and its device, for the notice about it; nothing when the item is gone. */
    getAbnormalPro: async (params: api.ById) => {
      const item = await server.getAbnormalPro(params)
      if (!item) return undefined
      return {
        projectInfo: { faultDesc: item.annotation, contentList: show.abnormalRows(word, item) },
        deviceInfo: { assetId: item.deviceInfo?.assetId, contentList: show.deviceRows(item.deviceInfo) },
      }
    },
    /** The abnormal items in the history of a device. */
    getTaskHisList: displayed(server.getTaskHisList, item => ({
      imageList: item.pic?.viewPath ? [item.pic.viewPath] : undefined,
      videoSrc: item.video?.viewPath,
      contentList: rows({
        项目名称: item.part,
        执行结果: show.abnormal,
        异常原因: item.annotation,
        实际完成: finishTime(item.actFinishTime),
      }),
    })),
    /** The plans by which a device was inspected. */
    getDeviceRecordList: displayed(server.getDeviceRecordList, plan => ({
      contentList: rows({
        计划名称: plan.planName,
        [`${word}员`]: plan.membName || '-',
        计划模式: plan.mode === standardPlan ? '标准' : '高级',
      }),
    })),
  }
}

const check = operations(billTypeEnu.check, inspectionServers.check, {
  // These cards leave out the method.
  taskCard: item => ({ ...itemCard('点检', item), contentList: show.pointRows('点检', item).slice(0, 3) }),
  finishTime: time => time,
})

/** Marks an execution that has vibration data. Nobody waits for it, and one that can't be asked stays unmarked. */
async function markCollected(taskId: api.Id) {
  const enable = await api.fetchCollectEnable({ taskId }, api.background).catch(() => false)
  if (enable) useCommonStore().setPatrolCollectIcons({ id: taskId, enable: true })
}

const patrolOperations = operations(billTypeEnu.patrol, inspectionServers.patrol)
const patrol: typeof patrolOperations = {
  ...patrolOperations,
  async getRecordDetailList(query) {
    const page = await patrolOperations.getRecordDetailList(query)
    for (const { taskItemId } of page.records) void markCollected(taskItemId)
    return page
  },
}

const preserve = {
  ...operations(billTypeEnu.preserve, inspectionServers.preserve, {
    taskCard: item => ({
      title: coverTaskItemResult(item.resultState)?.title,
      contentList: show.resultRows('保养', item),
    }),
    executionLabel: formatTaskItemStatus,
  }),

  /** Accepts an executed item; a number above 0 tells that the whole task is thereby accepted. */
  confrimTaskItem: api.inspections.preserve.confrimTaskItem,
  getTaskDetail: async (params: api.ById) => {
    const task = existing(await api.inspections.preserve.getTaskDetail(params), '保养任务')
    return { ...task, isTranferring: task.taskState === taskStateEnu.transferring }
  },
  /** The tasks in progress, as options to choose from. */
  getTaskWorkingList: async () =>
    (await api.inspections.preserve.getTaskWorkingList()).map(({ id, taskCreatedTime }) => ({
      value: String(id),
      name: `任务生成时间: ${timeObjFormat(taskCreatedTime)}`,
    })),
}

/** What all families can do; only preserve has items accepted. */
export type InspectionOperations = ReturnType<typeof operations> &
  Partial<Pick<typeof preserve, 'confrimTaskItem'>>

export const inspections = { check, patrol, preserve }
