import * as api from '@/common/api'
import { billTypeEnu } from '@/common/constant'

type Outcome = [name: string, count: Exclude<keyof api.TaskStatistics, `plan${string}`>, color: string]

const inspection: Outcome[] = [
  ['正常完成', 'completeNum', '#027CFB'],
  ['异常完成', 'abnormalNum', '#F3CE4C'],
  ['超时未完成', 'timeOutNum', '#F98A5B'],
]
const repair: Outcome[] = [
  ['正常完成', 'completeNum', '#027CFB'],
  ['超时完成', 'timeOutCompleteNum', '#F3CE4C'],
]

/** What can become of the tasks of a bill type. */
const summaries: Record<number, { title: string; outcomes: Outcome[] } | undefined> = {
  [billTypeEnu.check]: { title: '点检计划', outcomes: inspection },
  [billTypeEnu.patrol]: { title: '巡检计划', outcomes: inspection },
  [billTypeEnu.preserve]: {
    title: '保养计划',
    outcomes: [
      ['正常完成审核通过', 'finishPasses', '#027CFB'],
      ['异常完成审核通过', 'unfinishPasses', '#F3CE4C'],
      ['任务完成审核未通过', 'finishUnpasses', '#55C1D7'],
      ['超时未完成', 'timeOutNum', '#F98A5B'],
    ],
  },
  [billTypeEnu.repair]: { title: '维修任务', outcomes: repair },
  [billTypeEnu.maintenance]: { title: '维护任务', outcomes: repair },
}

/** A ring chart for each bill type that has tasks. */
export const getSummaryList = async (query: api.TaskStatisticsQuery & { format?: string }) => {
  const statistics = (await api.getSummaryList(query)) ?? []
  const summaryList = statistics
    .toSorted((one, other) => one.billType - other.billType)
    .flatMap(record => {
      const { title, outcomes } = summaries[record.billType] ?? { title: '', outcomes: [] }
      const data = outcomes
        .map(([name, count, color]) => ({ color, name, value: record[count] }))
        .filter(({ value }) => value)
      if (!data.length) return []
      return [{ ...record, id: String(record.billType), title, series: [{ format: query.format, data }] }]
    })
  return { summaryList }
}

/** The series of a chart; nothing where no faults were counted. */
const faultChart = (faults: { name: string; num: number }[] = []) =>
  faults.length ? { series: [{ data: faults.map(({ name, num }) => ({ name, value: num })) }] } : undefined

export const getFaultLevelSummary = async (query: api.FaultQuery) => {
  const { faultNums } = (await api.getFaultLevelSummary(query)) ?? {}
  return faultChart(faultNums?.map(({ faultLevel: name, num }) => ({ name, num })))
}

export const getFaultTypeSummary = async (query: api.FaultQuery) => {
  const { faultNums } = (await api.getFaultTypeSummary(query)) ?? {}
  return faultChart(faultNums?.map(({ faultType: name, num }) => ({ name, num })))
}
