import { expect, it } from 'vitest'
import { startTestBackend } from '@/common/testBackend'
import * as service from '..'

const page = (records: object[]) => ({ records, current: 1, pages: 1 })
/** What the card draws: rows without content are left out. */
const shown = (rows: service.DisplayRow[] = []) =>
  Object.fromEntries(rows.filter(({ content }) => content).map(({ title, content }) => [title, content]))

it.each([
  [3, '日常点检', { 设备名称: '车床', 设备编号: 'A-1' }],
  [6, '车床', { 设备编号: 'A-1', 故障描述: '异响', 维修期限: '明天' }],
])('shows a task of type %i as "%s"', async (typeId, title, rows) => {
  const order = typeId === 6 && { desc: '异响', dueTime: '明天' }
  const extJson = { deviceName: '车床', planName: '日常点检', assetNumber: 'A-1', assetId: 5, ...order }
  startTestBackend({ '/task/query/page': page([{ typeId, extJson }, { typeId }]) })
  const [task, bare] = (await service.getPendingTask({ typeId: String(typeId) })).records
  expect(task).toMatchObject({ taskTitle: title, assetId: 5 })
  expect(shown(task!.contentItem)).toEqual(rows)
  expect(bare).toEqual({ typeId })
})

const createdTime = '2026-03-04 08:30:00'

it.each([
  [1, 1, '设备台账待审批', {}, { 设备名称: '-', 创建时间: createdTime, 创建人: '方志衡' }],
  [
    14,
    33,
    '产品维修待支付',
    { mftrDeviceName: '冲床', totalPrice: 120, createdTime },
    {
      产品名称: '冲床',
      出厂编码: '-',
      故障现象: '-',
      创建时间: '2026-03-04',
      报修企业: '-',
      报修金额: '￥120.00',
    },
  ],
  [
    13,
    33,
    '产品维修待指派',
    { totalPrice: 120 },
    { 产品名称: '-', 出厂编码: '-', 故障现象: '-', 创建时间: '-', 报修企业: '-' },
  ],
  [
    6,
    6,
    '内部维修协助申请',
    { deviceName: '车床', helpReason: '人手不足' },
    { 设备名称: '车床', 申请原因: '人手不足', 申请人: '方志衡' },
  ],
  [
    1,
    10,
    '备件入库审批',
    { orderNum: 'R1', applicant: '麦冬青' },
    { 入库单号: 'R1', 入库申请人: '麦冬青', 创建时间: '2026-03-04 08:30', 创建人: '方志衡' },
  ],
  [1, 6, '新建维修待审批', { createdBy: '甘雨桐' }, { 创建时间: '2026-03-04 08:30', 创建人: '甘雨桐' }],
  [
    1,
    9,
    '备件出库审批',
    { orderNum: 'C1' },
    { 出库单号: 'C1', 创建时间: '2026-03-04 08:30', 创建人: '方志衡' },
  ],
  [2, 1, null, { orderNum: 'X1' }, { 单号: 'X1', 创建时间: '2026-03-04 08:30', 创建人: '方志衡' }],
])('shows an approval of state %i and type %i as "%s"', async (state, typeId, title, extJson, rows) => {
  const approval = { state, typeId, createdTime, createdBy: '方志衡', extJson }
  startTestBackend({ '/list/query/page': page([approval]) })
  const [card] = (await service.getApproveTask({})).records
  expect(card!.taskTitle).toBe(title)
  expect(shown(card!.contentItem)).toEqual(rows)
})
