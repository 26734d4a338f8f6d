import * as api from '@/common/api'
import { warnStateMap } from '@/common/constant'
import { formatWarnLabel, timeFormat } from '@/common/help'
import { rows } from '../display'

/** Who has raised a warning. */
export const warnSources = { vibration: 1, current: 2, cnc: 3 } as const

/** What a person does about a warning. */
export const warnOutcomes = { ignored: 1, reported: 2 } as const

/** What a warning says of its level: only collectors know several. */
export function warnLevel({ type, collectorStatus }: api.DeviceWarning) {
  if (type === warnSources.vibration) {
    return { content: formatWarnLabel(collectorStatus), tone: warnStateMap.label(collectorStatus)?.tone }
  }
  return { content: type === warnSources.current ? '异常' : '报警', tone: 'red' as const }
}

/** The open warnings with their cards, and how many devices stand at each level. */
export const getDevWarnInfo = async (...scope: Parameters<typeof api.getDevWarnInfo>) => {
  const overview = await api.getDevWarnInfo(...scope)
  return {
    ...overview,
    records: (overview?.records ?? []).map(warning => ({
      ...warning,
      taskTitle: warning.deviceName,
      contentList: rows({
        部门: warning.organName,
        预警项点: warning.collectorName,
        预警等级: warnLevel(warning),
        预警时间: warning.date,
      }),
    })),
  }
}
export type OpenWarning = Awaited<ReturnType<typeof getDevWarnInfo>>['records'][number]

/** The monitored devices of all companies by type, and their warnings of the last 30 days. */
export const fetchAdminDeviceWatch = async () => {
  const [types, trend] = await Promise.all([api.getAdminPercentType(), api.getWarnTrend({ backstage: true })])
  return {
    device: (types ?? []).map(({ typeName, totals }) => ({
      name: typeName,
      // Keeps the rare types in sight beside the common ones.
      value: Math.log(totals + 1),
      realValue: totals,
    })),
    trend: { ...trend, axis: (trend?.axis ?? []).map(day => timeFormat(day, 'mm-dd') ?? day) },
  }
}
