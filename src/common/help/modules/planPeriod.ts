import { dailyPeriodTypeEnu } from '@/common/constant'

/** When a plan runs within its period. */
export interface RunTime {
  month?: number | string
  /** Day of the month; in a week 1 is Monday and 7 is Sunday. */
  day?: number | string
  hour: number | string
  minute: number | string
}

const weekdays = '一二三四五六天'

const clock = ({ hour, minute }: RunTime) => `${hour}:${Number(minute) === 0 ? '00' : minute}`

const periods: Record<number, { first: string; format: (run: RunTime) => string }> = {
  [dailyPeriodTypeEnu.day]: { first: '第一天', format: clock },
  [dailyPeriodTypeEnu.week]: {
    first: '第一周',
    format: run => `周${weekdays[Number(run.day) - 1] ?? ''}  ${clock(run)}`,
  },
  [dailyPeriodTypeEnu.month]: { first: '第一个月', format: run => `${run.day}日  ${clock(run)}` },
  [dailyPeriodTypeEnu.quarterly]: {
    first: '第一个季度',
    format: run => `第${run.month}个月${run.day}日  ${clock(run)}`,
  },
  [dailyPeriodTypeEnu.year]: { first: '第一年', format: run => `${run.month}月${run.day}日  ${clock(run)}` },
}

/** One line for each run of a daily plan; a plan whose period spans several units names the first of them. */
export function formatDailyTimeConfigs(
  runs: RunTime[] | null | undefined,
  periodType: number,
  periodCount: number,
) {
  const period = periods[periodType]
  if (!runs?.length || !period) return undefined
  return runs
    .map((run, index) => `第${index + 1}次:  ${periodCount > 1 ? period.first : ''}${period.format(run)}`)
    .join('\n')
}
