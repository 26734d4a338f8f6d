import type * as api from '@/common/api'
import { planPeriodTypeEnu, taskItemResultEnu } from '@/common/constant'
import {
  coverDailyPeriodType,
  coverDailySkipDays,
  coverPlanPeriodType,
  coverPreserveType,
  coverTaskItemResult,
  formatDailyTimeConfigs,
  timeObjFormat,
} from '@/common/help'
import { rows } from './display'
import type { ItemExecution } from './inspectionServers'

/** The rows that the cards of check, patrol and preserve have in common. `word` is 点检, 巡检 or 保养. */

const oneLine = (content?: string) => ({ content, line: 1 as const })

export const abnormal = { content: '异常', tone: 'red' as const }

export const deviceRows = (device?: Partial<api.ItemDevice>) =>
  rows({
    设备主图: { type: 'image', content: device?.drawPath },
    设备名称: device?.deviceName,
    设备编号: device?.assetNumber,
  })

export const pointRows = (word: string, { part, content, standard, method }: api.InspectionPoint) =>
  rows({
    [`${word}部位`]: oneLine(part),
    [`${word}内容`]: oneLine(content),
    [`${word}基准`]: oneLine(standard),
    [`${word}方法`]: oneLine(method),
  })

/** Photos and video of an executed item. */
const mediaRows = ({ picList, videoList }: Pick<api.TaskItem, 'picList' | 'videoList'>) =>
  rows({ 图片: { type: 'image', content: picList }, 视频: { type: 'video', content: videoList } })

function formatRuns(group: api.PlanGroupDetail) {
  if (group.planPeriodType !== planPeriodTypeEnu.daily) return undefined
  if (!group.enableDetailedConfig) return '未配置'
  return formatDailyTimeConfigs(group.dailyTimeConfigs, group.dailyPeriodType ?? -1, group.dailyPeriod ?? 1)
}

export function scheduleRows(group: api.PlanGroupDetail) {
  const { regularStartTime, regularEndTime, dailyPeriod, dailyFrequency, dailyDuration } = group
  return rows({
    保养类型: coverPreserveType(group.preserveType),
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

/** One execution of an item. */
export const executionRows = (word: string, execution: ItemExecution) => [
  ...rows({
    [`${word}分组`]: execution.planGroupName,
    任务开始时间: execution.dueStartTime,
    执行结果: execution.executeResult || '-',
    [`实际${word}员`]: execution.userName,
    实际完成时间: execution.actFinishTime,
    '任务用时(分)': execution.taskUsedTime,
  }),
  ...mediaRows(execution),
]

/** An executed item with its result. */
export const resultRows = (word: string, item: api.PreserveTaskItem) => [
  ...pointRows(word, item),
  ...rows({
    [`${word}时间`]: item.finishTime,
    [`${word}人`]: item.userName,
    [`${word}结果`]: oneLine(coverTaskItemResult(item.resultState)?.title),
    [item.resultState === taskItemResultEnu.normal ? '结果备注' : '异常原因']: oneLine(item.annotation),
  }),
  ...mediaRows(item),
]

/** An abnormal item, in the notice about it. */
export const abnormalRows = (word: string, item: api.TaskItem) => [
  ...pointRows(word, item),
  ...rows({
    [`${word}时间`]: item.realEndTime,
    [`${word}人`]: item.userName,
    [`${word}结果`]: abnormal,
    异常原因: item.annotation,
  }),
  ...mediaRows(item),
]
