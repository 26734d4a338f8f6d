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
  ['plan', formatPlanStatus, '12', { title: '审批失败', tone: 'red' }],
  ['plan', formatPlanStatus, 15, undefined],
  ['plan', formatPlanStatus, '', undefined],
  ['repair', coverRepairStatus, 38, { title: '待维修', tone: 'azure' }],
  ['maintenance order', coverMaintainStatus, 38, { title: '待维护', tone: 'azure' }],
  ['maintenance order', coverMaintainStatus, 39, undefined],
  ['outside repair', coverOutRepairStatus, 703, { title: '待接单', tone: 'indigo' }],
  ['outside repair', coverOutRepairStatus, '718', undefined],
  ['company', coverCompanyState, 14, { title: '停用', tone: 'silver' }],
  ['stock document', coverSparepartStockStatus, undefined, undefined],
  ['result', coverTaskItemResult, 0, { title: '正常', tone: 'azure' }],
  ['item', coverItemStatus, 46, undefined],
  ['task', formatTaskItemStatus, 46, { title: '已取消', tone: 'grey' }],
  ['delay', overdueLabel, 97_200_000, { title: '逾期 1天3小时', tone: 'rust' }],
])('labels the %s %j', (_, label: (state: never) => unknown, state, expected) => {
  expect(label(state as never)).toEqual(expected)
})
