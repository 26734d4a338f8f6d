import * as api from '@/common/api'
import { pendingCardTitle, planPeriodTypeEnu, type billTypeEnu } from '@/common/constant'
import {
  coverDailyPeriodType,
  coverDailySkipDays,
  coverItemStatus,
  coverPlanPeriodType,
  coverTaskItemResult,
  executeStatusIcon,
  formatDailyTimeConfigs,
  formatPlanStatus,
  formatTaskItemStatus,
  timeObjFormat,
} from '@/common/help'
import { rpx } from '@/runtime'
import { displayed, rows, type DisplayRow } from './display'
import { getBillModel, noOrganisation } from './modules/approve'

/*
 * What check, patrol and preserve make of the server's answers stands here once. Each family wraps its server
 * operations in it: `withoutSpinner(patrol.plans(api.getPatrolList))`. Where a family's records differ, its operation
 * turns them into the common ones first.
 */

export type InspectionType = (typeof billTypeEnu)['check' | 'patrol' | 'preserve']

type Run<Args extends unknown[], R> = (...args: Args) => Promise<R>
type RunPages<Args extends unknown[], T> = Run<Args, api.PageResult<T>>

/** An execution whose duration may be a dash. */
type Execution = Omit<api.ItemExecution, 'taskUsedTime'> & { taskUsedTime?: number | string }

export const oneLine = (content?: string) => ({ content, props: { line: 1 } })

const abnormal = { content: '异常', fontStyle: { fontSize: rpx(32), color: '#FC153B' } }

export const deviceRows = (device?: Partial<api.ItemDevice>) =>
  rows({
    设备主图: { type: 'image', content: device?.drawPath ? [device.drawPath] : undefined },
    设备名称: device?.deviceName,
    设备编号: device?.assetNumber,
  })

/** Photos and video of an executed item, as far as there are any. */
export const mediaRows = ({ picList, videoList }: Pick<api.TaskItem, 'picList' | 'videoList'>) =>
  rows({
    ...(picList?.length && { 图片: { type: 'image', content: picList.map(({ viewPath }) => viewPath) } }),
    ...(videoList?.length && {
      视频: { type: 'videoUploader', content: videoList[0]!.viewPath, props: { disabled: true } },
    }),
  })

export const planCards = (plan: api.InspectionPlan | api.PreservePlan, state: number) => ({
  planInfo: {
    planId: plan.planId,
    state,
    labelInfo: formatPlanStatus(state),
    contentList: rows({ 计划名称: plan.planName }),
  },
  planGroups: (plan.planGroups ?? []).map(group => ({
    ...group,
    contentList: rows({ 分组名称: group.planGroupName, 项目数: group.itemSum }),
  })),
})

function formatRuns(group: api.PlanGroupDetail) {
  if (group.planPeriodType !== planPeriodTypeEnu.daily) return undefined
  if (!group.enableDetailedConfig) return '未配置'
  return formatDailyTimeConfigs(group.dailyTimeConfigs, group.dailyPeriodType ?? -1, group.dailyPeriod ?? 1)
}

function scheduleRows(group: api.PlanGroupDetail) {
  const { regularStartTime, regularEndTime, dailyPeriod, dailyFrequency, dailyDuration } = group
  return rows({
    计划分组名称: group.planGroupName,
    计划周期类别: coverPlanPeriodType(group.planPeriodType),
    计划开始时间:
      regularStartTime && regularEndTime
        ? `${timeObjFormat(regularStartTime)}至 ${timeObjFormat(regularEndTime)}`
        : timeObjFormat(group.dailyStartTime),
    任务周期:
      dailyPeriod && dailyFrequency
        ? `${dailyPeriod}${coverDailyPeriodType(group.dailyPeriodType)}${dailyFrequency}次`
        : undefined,
    详细执行时间: formatRuns(group),
    跳过日期: coverDailySkipDays(group.dailySkipDays),
    任务有效时长: dailyDuration ? `${dailyDuration}小时` : undefined,
  })
}

/** Files of an item that still lie on the phone. */
interface PhoneFiles {
  imageList?: api.LocalFile[]
  videoUrl?: string
}

type StoredFiles = Pick<api.TaskItem, 'picList' | 'videoList'>

/** Puts the video and then the photos into object storage; a failure stops the submission that they belong to. */
async function storeFiles({ imageList, videoUrl }: PhoneFiles): Promise<StoredFiles> {
  const videoList = videoUrl ? await api.uploadFile({ fileList: [{ url: videoUrl }] }) : undefined
  const picList = imageList && (await api.uploadFile({ fileList: imageList }))
  return { videoList, picList }
}

/** Submits an item once its files are stored. */
export const submission =
  <Item extends object>(send: Run<[Item & StoredFiles], void>) =>
  async (item: Item & PhoneFiles) =>
    send({ ...item, ...(await storeFiles(item)) })

/** An item of a temporary task, with the files as they lie on the phone. */
export interface TempItem extends Omit<api.TempSubmission, keyof StoredFiles> {
  picList?: api.LocalFile[]
  videoSrc?: string
}

export const tempSubmission =
  (send: Run<[api.TempSubmission], void>) =>
  async ({ picList, videoSrc, ...result }: TempItem) =>
    send({ ...result, ...(await storeFiles({ imageList: picList, videoUrl: videoSrc })) })

/** A file of a preserve record, listed as the other families list theirs. */
export const listFile = (file?: api.UploadedFile) =>
  file?.archivePath ? [{ ...file, viewPath: file.archivePath }] : undefined

/* @__NO_SIDE_EFFECTS__ */
export function inspectionOperations(type: InspectionType) {
  const word = pendingCardTitle[type]

  const pointRows = ({ part, content, standard, method }: api.InspectionPoint) =>
    rows({
      [`${word}部位`]: oneLine(part),
      [`${word}内容`]: oneLine(content),
      [`${word}基准`]: oneLine(standard),
      [`${word}方法`]: oneLine(method),
    })

  const itemCard = (item: api.PlanItem) => ({
    contentList: pointRows(item),
    showImg: item.upPicFlag > 0,
    showVideo: item.upVideoFlag > 0,
  })

  return {
    pointRows,

    plans: <Args extends unknown[]>(run: RunPages<Args, api.PlanRow>) =>
      displayed(run, ({ deviceName, assetNumber }) => ({
        contentList: rows({ 设备名称: deviceName, 设备编码: assetNumber }),
      })),

    /** A plan, and whether the user may decide on its transfers. */
    plan: (run: Run<[api.ById], api.InspectionPlan>) => async (params: api.ById) => {
      const plan = await run(params)
      const { id, membType, organName, planRefDevice: device } = plan
      const organId = device?.useOrganId ?? noOrganisation
      const approver = await getBillModel({ billType: type, organId, id, authType: 'Hang' })
      const department = organName ? rows({ 指定部门: organName }) : undefined
      return {
        ...plan,
        ...approver,
        ...planCards(plan, plan.state),
        deviceInfo: { contentList: [...deviceRows(device), ...rows({ 使用部门: device?.useOrganName })] },
        membInfoList: membType === 1 ? department : plan.userInfos,
      }
    },

    /** A group with its schedule, under the rows that only this family has. */
    group:
      <Args extends unknown[]>(
        run: Run<Args, api.PlanGroupDetail>,
        ownRows: (group: api.PlanGroupDetail) => DisplayRow[] = () => [],
      ) =>
      async (...args: Args) => {
        const group = await run(...args)
        return { ...group, groupInfo: { contentList: [...ownRows(group), ...scheduleRows(group)] } }
      },

    planItems: <Args extends unknown[]>(run: RunPages<Args, api.PlanItem>) => displayed(run, itemCard),

    /** The items that a to-do is about. */
    taskItems: <Args extends unknown[]>(run: RunPages<Args, api.TaskItem>) =>
      displayed(run, item => ({ ...itemCard(item), statusLabel: formatTaskItemStatus(item.itemState) })),

    /** The items to execute, each with the icon of its result. */
    executeItems:
      <Args extends unknown[]>(run: Run<Args, api.ExecuteItemList>) =>
      async (...args: Args) => {
        const list = await run(...args)
        return {
          ...list,
          taskItemIds: list.taskItems.map(({ taskItemId }) => taskItemId),
          taskItems: list.taskItems.map(item => ({
            ...item,
            statusImg: executeStatusIcon(item.resultState),
          })),
        }
      },

    /** The items that have been executed. */
    records: <Args extends unknown[]>(run: RunPages<Args, api.ExecutionRecord>) =>
      displayed(run, record => ({ contentList: pointRows(record) })),

    /** The executions of one item. */
    executions: <Args extends unknown[], T extends Execution>(
      run: RunPages<Args, T>,
      label = coverItemStatus,
    ) =>
      displayed(run, execution => ({
        title: coverTaskItemResult(execution.resultState)?.title,
        statusLabel: label(execution.itemState),
        contentList: [
          ...rows({
            [`${word}分组`]: execution.planGroupName,
            任务开始时间: execution.dueStartTime,
            执行结果: execution.executeResult,
            [`实际${word}员`]: execution.userName,
            实际完成时间: execution.actFinishTime,
            '任务用时(分)': execution.taskUsedTime,
          }),
          ...mediaRows(execution),
        ],
      })),

    /** An abnormal item and its device, for the notice about it. */
    abnormalNotice:
      <Args extends unknown[]>(run: Run<Args, api.TaskItem>) =>
      async (...args: Args) => {
        const item = await run(...args)
        return {
          projectInfo: {
            faultDesc: item.annotation,
            contentList: [
              ...pointRows(item),
              ...rows({
                [`${word}时间`]: item.realEndTime,
                [`${word}人`]: item.userName,
                [`${word}结果`]: abnormal,
                异常原因: item.annotation,
              }),
              ...mediaRows(item),
            ],
          },
          deviceInfo: { assetId: item.deviceInfo?.assetId, contentList: deviceRows(item.deviceInfo) },
        }
      },

    /** The abnormal items in the history of a device. */
    abnormalItems: <Args extends unknown[]>(
      run: RunPages<Args, api.AbnormalTaskItem>,
      finishTime: (item: api.AbnormalTaskItem) => string | undefined,
    ) =>
      displayed(run, item => ({
        imageList: item.pic?.viewPath ? [item.pic.viewPath] : undefined,
        videoSrc: item.video?.viewPath,
        contentList: rows({
          项目名称: item.part,
          执行结果: abnormal,
          异常原因: item.annotation,
          实际完成: finishTime(item),
        }),
      })),
  }
}
