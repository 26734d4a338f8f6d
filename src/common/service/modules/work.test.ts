import { expect, it } from 'vitest'
import { startTestBackend } from '@/common/testBackend'
import * as service from '..'

const query = { startTime: '', endTime: '', assetOrUsers: [], organIds: [], assetIds: [], queryType: 1 }

it('draws the outcomes that tasks have had, by bill type', async () => {
  startTestBackend({
    '/maintenanceTaskData': [
      { billType: 5, finishPasses: 4, finishUnpasses: 1 },
      { billType: 13, completeNum: 9 },
      { billType: 6, completeNum: 0, timeOutCompleteNum: 0 },
      { billType: 3, completeNum: 5, abnormalNum: 0, timeOutNum: 2, planStopNum: 1 },
    ],
  })
  const { summaryList } = await service.getSummaryList({ ...query, format: 'showValue' })
  const points = summaryList.map(({ title, series }) => [
    title,
    series[0]!.format,
    ...series[0]!.data.map(({ name, value }) => name + value),
  ])
  expect(points).toEqual([
    ['点检计划', 'showValue', '正常完成5', '超时未完成2'],
    ['保养计划', 'showValue', '正常完成审核通过4', '任务完成审核未通过1'],
  ])
  expect(summaryList[0]).toMatchObject({ id: '3', planStopNum: 1 })
})

it('tells faults from none', async () => {
  startTestBackend({ '/faultLevel': { faultNums: [{ faultLevel: '严重', num: 3 }] }, '/faultType': {} })
  expect(await service.getFaultLevelSummary(query)).toEqual({
    series: [{ data: [{ name: '严重', value: 3 }] }],
  })
  expect(await service.getFaultTypeSummary(query)).toBeUndefined()
})
