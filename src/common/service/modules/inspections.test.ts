import { expect, it, vi } from 'vitest'
import { startTestBackend } from '@/common/testBackend'
import { useCommonStore } from '@/store/modules/commonStore'
import { useLoginStore } from '@/store/modules/loginStore'
import type { DisplayRow } from '../display'
import { inspections } from './inspections'

const shown = (list?: DisplayRow[]) =>
  Object.fromEntries(
    (list ?? []).filter(({ content }) => content).map(({ title, content }) => [title, content]),
  )

const { check, patrol, preserve } = inspections

const page = { current: 1, size: 5 }
const point = { part: '主轴', content: '温度', standard: '低于60℃', method: '触摸' }
const picList = [{ viewPath: 'https://a/1.jpg' }, { viewPath: 'https://a/2.jpg' }]
const pic = { archivePath: 'https://a/3.jpg' }

it.each([
  [
    '点检',
    () => check.getTaskList({ id: 7, taskItemIds: [1], ...page }),
    { 点检部位: '主轴', 点检内容: '温度', 点检基准: '低于60℃' },
  ],
  [
    '巡检',
    () => patrol.getTaskList({ id: 7, taskItemIds: [1], ...page }),
    { 巡检部位: '主轴', 巡检内容: '温度', 巡检基准: '低于60℃', 巡检方法: '触摸' },
  ],
  [
    '保养',
    () => preserve.getTaskList({ id: 7, taskItemIds: [1], ...page }),
    {
      保养部位: '主轴',
      保养内容: '温度',
      保养基准: '低于60℃',
      保养方法: '触摸',
      保养结果: '异常',
      异常原因: '异响',
      图片: picList,
    },
  ],
])('shows the items of a %s to-do', async (word, ask, expected) => {
  const item = { ...point, upPicFlag: 1, itemState: 33, resultState: 1, annotation: '异响', picList }
  startTestBackend({ '/page/detail': { records: [item] } })
  const [card] = (await ask()).records
  expect(shown(card!.contentList)).toEqual(expected)
  expect(card!.statusLabel).toMatchObject({ title: '超时未完成' })
  // An executed item shows the pictures themselves.
  expect(Boolean(card!.showImg)).toBe(word !== '保养')
})

it.each([
  [check, 13, 'GET /check/api/check/state/start/query/page?status=13&current=1'],
  [patrol, '14', 'GET /patrol/api/plan/state/stop/query/page?status=14&current=1'],
  [preserve, 14, 'GET /preserve/api/preservePlan/query/page/executed?planState=14&current=1'],
])('lists the plans in a state', async (family, status, line) => {
  const requests = startTestBackend({ '/page': { records: [] }, '/executed': { records: [] } })
  await family.getList({ status, current: 1 })
  expect(requests).toEqual([{ line }])
})

const device = { useOrganId: 8, useOrganName: '一车间', deviceName: '冲床', assetNumber: 'A-1' }
const plan = {
  id: 7,
  planId: 70,
  planName: '日检',
  membType: 1,
  planGroups: [{ planGroupName: '班前', itemSum: 3 }],
}

it.each([
  [
    3,
    check,
    { ...plan, state: 13, organName: '设备部', planRefDevice: device },
    { 设备名称: '冲床', 设备编号: 'A-1', 使用部门: '一车间' },
  ],
  [
    4,
    patrol,
    { ...plan, state: 13, organName: '设备部', planRefDevice: device },
    { 设备名称: '冲床', 设备编号: 'A-1', 使用部门: '一车间' },
  ],
  [
    5,
    preserve,
    { ...plan, ...device, planState: 13, membName: '设备部' },
    { 设备名称: '冲床', 设备编号: 'A-1' },
  ],
])('shows a plan of type %i and what the user may decide', async (type, family, record, deviceRows) => {
  startTestBackend({
    [`/selectBillModel/${type}/8/7`]: { approveMan: [15], preserveMan: [3], taskId: 't1' },
    '/7': record,
  })
  useLoginStore().userInfo = { userId: 15 }
  const detail = await family.getDetail({ id: 7 })
  expect(await family.getApprover(detail)).toEqual({
    isApproveman: true,
    isComfrimman: false,
    pendingTaskId: 't1',
  })
  expect(detail).toMatchObject({
    planInfo: { planId: 70, state: 13, labelInfo: { title: '启用中' } },
    membInfoList: [{ title: '指定部门', content: '设备部' }],
  })
  expect(shown(detail.deviceInfo.contentList)).toEqual(deviceRows)
  expect(shown(detail.planGroups[0]!.contentList)).toEqual({ 分组名称: '班前', 项目数: 3 })
})

it('loads a plan whose device is gone', async () => {
  const requests = startTestBackend({ '/detail/7': { ...plan, state: 13 } })
  expect(await patrol.getApprover(await patrol.getDetail({ id: 7 }))).toMatchObject({ isApproveman: false })
  expect(requests[1]!.line).toContain('/selectBillModel/4/-1/7')
})

const daily = {
  planGroupName: '班前',
  planPeriodType: 0,
  dailyStartTime: '2024-05-03 08:00:00',
  dailyPeriod: 1,
  dailyPeriodType: 0,
  dailyFrequency: 2,
  dailySkipDays: '1,7',
  dailyDuration: 4,
  enableDetailedConfig: 1,
  dailyTimeConfigs: [
    { hour: 8, minute: 0 },
    { hour: 16, minute: 30 },
  ],
}

it.each([
  [
    'a daily group',
    daily,
    {
      计划周期类别: '日常',
      计划开始时间: '2024-05-03 08:00',
      任务周期: '1天2次',
      详细执行时间: '第1次:  8:00\n第2次:  16:30',
      跳过日期: '每周天,每周六',
      任务有效时长: '4小时',
    },
  ],
  [
    'a daily group without fixed times',
    { ...daily, enableDetailedConfig: 0, dailyFrequency: undefined, dailySkipDays: '', dailyDuration: 0 },
    { 计划周期类别: '日常', 计划开始时间: '2024-05-03 08:00', 详细执行时间: '未配置' },
  ],
  [
    'a regular group',
    {
      planGroupName: '班前',
      planPeriodType: 1,
      regularStartTime: '2024-05-03 08:00:00',
      regularEndTime: '2024-05-09 00:00:00',
      enableDetailedConfig: 1,
      dailyTimeConfigs: daily.dailyTimeConfigs,
    },
    { 计划周期类别: '定期', 计划开始时间: '2024-05-03 08:00至 2024-05-09' },
  ],
])('describes the schedule of %s', async (_, group, expected) => {
  startTestBackend({ '/group/detail/5': group })
  const { groupInfo } = await patrol.getGroupDetail({ id: 5 })
  expect(shown(groupInfo.contentList)).toEqual({ 计划分组名称: '班前', ...expected })
})

it('reads the executions of preserve items from fields of their own', async () => {
  const execution = {
    id: 1,
    planGroupName: '月度',
    resultState: 0,
    itemState: 35,
    userName: '李工',
    usedTime: 0,
    pic,
  }
  startTestBackend({ '/page/detail': { records: [execution] } })
  const { records } = await preserve.getRecordDetailList({ itemId: 1, planId: 7 })
  expect(records[0]).toMatchObject({ id: 1, title: '正常', statusLabel: { title: '待确认' } })
  expect(shown(records[0]!.contentList)).toEqual({
    保养分组: '月度',
    执行结果: '-',
    实际保养员: '李工',
    实际完成时间: '-',
    '任务用时(分)': '-',
    图片: [expect.objectContaining(pic)],
  })
})

it('marks the patrol executions that have vibration data, without waiting for them', async () => {
  startTestBackend({
    '/task/query/page': { records: [{ taskItemId: 31, resultState: 1 }, { taskItemId: 32 }] },
    '/existence': true,
  })
  const { records } = await patrol.getRecordDetailList({ itemId: 1, planId: 7 })
  expect(records).toHaveLength(2)
  expect(useCommonStore().patrolCollectIcons).toEqual({})
  await vi.waitFor(() => expect(useCommonStore().patrolCollectIcons).toEqual({ 31: true, 32: true }))
})

it('shows no photo in the notice of an abnormal preserve item', async () => {
  const item = {
    ...point,
    updateTime: '昨天',
    userName: '李工',
    annotation: '异响',
    picList,
    deviceInfo: device,
  }
  startTestBackend({ '/taskItemId/9': item, '/detail/9': { ...item, realEndTime: '前天' } })
  const ask = { id: 9 }
  const preserved = await preserve.getAbnormalPro(ask)
  expect(shown(preserved?.projectInfo.contentList)).toMatchObject({ 保养时间: '昨天', 保养结果: '异常' })
  expect(shown(preserved?.projectInfo.contentList)).not.toHaveProperty('图片')
  const patrolled = await patrol.getAbnormalPro(ask)
  expect(shown(patrolled?.projectInfo.contentList)).toMatchObject({
    巡检时间: '前天',
    图片: expect.any(Array),
  })
  expect(shown(patrolled?.deviceInfo.contentList)).toEqual({ 设备名称: '冲床', 设备编号: 'A-1' })
})

it.each([
  ['plan', () => preserve.getDetail({ id: 7 }), '保养计划不存在或已删除'],
  ['item', () => preserve.getProDetail({ id: 1, taskItemId: 1 }), '任务项不存在或已删除'],
  ['group', () => check.getTempList({ id: 7, planGroupId: 5 }), '点检分组不存在或已删除'],
])('says that a %s has been deleted', async (_, ask, reason) => {
  startTestBackend({})
  await expect(ask()).rejects.toThrow(reason)
})
