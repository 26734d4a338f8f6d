import { expect, it } from 'vitest'
import {
  coverCompanyState,
  coverMaintainStatus,
  coverOutRepairStatus,
  coverRepairStatus,
  coverSparepartStockStatus,
  coverTaskItemResult,
  formatPlanStatus,
} from './statusLabel'

it.each([
  [formatPlanStatus, 12, { title: '审批失败', state: 12, width: 133 }],
  [formatPlanStatus, 15, { state: 15 }],
  [coverRepairStatus, 38, { title: '待维修', state: 38 }],
  [coverRepairStatus, 99, undefined],
  [coverMaintainStatus, 38, { title: '待维护', state: 38 }],
  [coverMaintainStatus, 40, { title: '超时完成', state: 40, width: 133 }],
  [coverMaintainStatus, 39, { state: 39 }],
  [coverOutRepairStatus, 702, { title: '待指定验收人', state: 702 }],
  [coverOutRepairStatus, 718, undefined],
  [coverCompanyState, 14, { title: '停用', state: 'yellow', color: '#cccccc' }],
  [coverCompanyState, 15, undefined],
  [coverSparepartStockStatus, 12, { title: '审批失败', state: 12, width: 133 }],
  [coverSparepartStockStatus, undefined, { state: undefined }],
  [coverTaskItemResult, 1, { title: '异常', color: '#FC3C59' }],
  [coverTaskItemResult, 2, undefined],
])('%o labels %s', (label, state, expected) => {
  expect(label(state)).toStrictEqual(expected)
})
