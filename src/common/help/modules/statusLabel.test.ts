import { expect, it } from 'vitest'
import {
  coverCompanyState,
  coverItemStatus,
  coverMaintainStatus,
  coverOutRepairStatus,
  coverRepairStatus,
  coverSparepartStockStatus,
  coverTaskItemResult,
  formatPlanStatus,
  formatTaskItemStatus,
  overdueLabel,
} from './statusLabel'

it.each([
  [formatPlanStatus, '12', { title: '审批失败', tone: 'red' }],
  [formatPlanStatus, 15, undefined],
  [formatPlanStatus, '', undefined],
  [coverRepairStatus, 38, { title: '待维修', tone: 'azure' }],
  [coverMaintainStatus, 38, { title: '待维护', tone: 'azure' }],
  [coverMaintainStatus, 39, undefined],
  [coverOutRepairStatus, 703, { title: '待接单', tone: 'indigo' }],
  [coverOutRepairStatus, '718', undefined],
  [coverCompanyState, 14, { title: '停用', tone: 'silver' }],
  [coverSparepartStockStatus, undefined, undefined],
  [coverTaskItemResult, 0, { title: '正常', tone: 'azure' }],
  [coverItemStatus, 46, undefined],
  [formatTaskItemStatus, 46, { title: '已取消', tone: 'grey' }],
  [overdueLabel, 97_200_000, { title: '逾期 1天3小时', tone: 'rust' }],
])('%o labels %j', (label: (state: never) => unknown, state, expected) => {
  expect(label(state as never)).toEqual(expected)
})
