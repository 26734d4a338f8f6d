import { expect, it } from 'vitest'
import { refusal, startTestBackend } from '@/common/testBackend'
import { useLoginStore } from '@/store/modules/loginStore'
import * as service from '..'

const fields = [
  { fieldId: 71, fieldName: '保管部门', fieldType: 'organization' },
  { fieldId: 72, fieldName: '功率', fieldType: 'text' },
]

it.each<[extra: string | null, departments: unknown, rows: string[]]>([
  [
    '{"9":"?","72":"7 kW","71":"20"}',
    [{ organId: 2, organName: '工厂', children: [{ organId: 20, organName: '机修班' }] }],
    ['保管部门：机修班', '功率：7 kW'],
  ],
  ['{"71":20}', refusal, ['保管部门：20']],
  ['{"71":', [], []],
  [null, [], []],
])('names the fields that a company has added: %s', async (extra, departments, rows) => {
  startTestBackend({ '/assetField/query/list': fields, '/organization/query/list': departments })
  const shown = await service.getExpandRows(extra)
  expect(shown.map(({ title, content }) => `${title}：${content}`)).toEqual(rows)
})

it.each([
  [11, true],
  ['11', true],
  [13, false],
])('an entry in state %s is open to a decision: %s', async (state, isApproveman) => {
  startTestBackend({
    '/deviceAsset/query/3': { id: 3, state, organId: 20 },
    '/selectBillModel/1/20/3': { taskId: 't1', approveUser: ['9'] },
  })
  useLoginStore().setLoginInfo({ userInfo: { userId: 9 } })
  const entry = await service.getDeviceEntry({ id: 3 })
  expect(await service.getDeviceApprover(entry)).toMatchObject({ isApproveman })
})

it('counts the inspections of a device', async () => {
  startTestBackend({
    '/maintenanceTaskData': [
      { billType: 3, completeNum: '5', abnormalNum: 1, timeOutNum: 4 },
      { billType: 5, finishPasses: 2, finishUnpasses: 1, unfinishPasses: 9 },
      { billType: 6, completeNum: 3 },
    ],
  })
  const { inspections, charts } = await service.getDeviceStatistics(5, ['2026-03-01', '2026-03-31'])
  expect(inspections.map(({ title, count }) => title + count)).toEqual([
    '保养次数3',
    '点检次数6',
    '巡检次数0',
  ])
  expect(charts.map(({ title }) => title)).toEqual(['维修任务'])
})
