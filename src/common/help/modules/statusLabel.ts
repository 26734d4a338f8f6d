import {
  deviceStatusEnu,
  maintainStatusList,
  outRepairStatusEnu,
  outRepairStatusList,
  planStatusEnu,
  repairStatusEnu,
  repairStatusList,
  sparepartStatusEnu,
  taskItemEnu,
  taskItemResultEnu,
  taskItemStatusEnu,
  verificationStatusEnu,
  type StatusOption,
} from '@/common/constant'

type Code = number | string | null | undefined

/** The badge of a document's state. */
export interface StatusLabel {
  title?: string
  /** Picks the colour of the badge. */
  state?: Code
  /** Where the text needs more room than a badge has. */
  width?: number
  color?: string
}

type Labels = Record<number, string | StatusLabel>

const wide = (title: string): StatusLabel => ({ title, width: 133 })

const labelsOf = (options: StatusOption[]): Labels =>
  Object.fromEntries(options.map(({ label, value }) => [value, label]))

/** The label of a state; nothing for one that the table lacks. */
function find(labels: Labels, state: Code): StatusLabel | undefined {
  const label = labels[state as number]
  if (label === undefined) return undefined
  return { state, ...(typeof label === 'string' ? { title: label } : label) }
}

/** As `find`, but a state that the table lacks keeps a record, which shows no badge. */
const findOrState = (labels: Labels) => (state: Code) => find(labels, state) ?? { state }

export const coverItemStatus = findOrState({
  [taskItemEnu.running]: '进行中',
  [taskItemEnu.completed]: '已完成',
  [taskItemEnu.timeout]: '超时未完成',
  [taskItemEnu.transferring]: '转派中',
  [taskItemEnu.accepting]: '待确认',
  [taskItemEnu.unqualified]: '不合格',
})

export const formatTaskItemStatus = findOrState({
  [taskItemStatusEnu.running]: '进行中',
  [taskItemStatusEnu.cancel]: '已取消',
  [taskItemStatusEnu.completed]: '已完成',
  [taskItemStatusEnu.timeout]: wide('超时未完成'),
  [taskItemStatusEnu.transferring]: '转派中',
  [taskItemStatusEnu.pendingAcceptance]: '待确认',
  [taskItemStatusEnu.unqualified]: wide('不合格'),
})

export const coverDeviceStatus = findOrState({
  [deviceStatusEnu.pending]: '待审批',
  [deviceStatusEnu.refused]: wide('审批失败'),
  [deviceStatusEnu.enable]: '启用',
  [deviceStatusEnu.disable]: '停用',
  17: '闲置',
  18: '出租',
  71: '报废',
  72: '售卖',
  73: '外部调出',
})

export const coverVerificatonStatus = findOrState({
  [verificationStatusEnu.draft]: '草稿',
  [verificationStatusEnu.pending]: '待审批',
  [verificationStatusEnu.refused]: wide('审批失败'),
  [verificationStatusEnu.enable]: '启用',
  [verificationStatusEnu.disable]: '停用',
})

export const formatPlanStatus = findOrState({
  [planStatusEnu.draft]: '草稿',
  [planStatusEnu.pending]: '待审批',
  [planStatusEnu.rejected]: wide('审批失败'),
  [planStatusEnu.enable]: '启用中',
  [planStatusEnu.disable]: '停用中',
})

export const coverSparepartStatus = findOrState({
  [sparepartStatusEnu.pending]: '待审批',
  [sparepartStatusEnu.enable]: '在库',
  [sparepartStatusEnu.refused]: '审批失败',
})

export const coverSparepartStockStatus = findOrState({
  [sparepartStatusEnu.draft]: '草稿',
  [sparepartStatusEnu.pending]: '待审批',
  [sparepartStatusEnu.enable]: wide('审批成功'),
  [sparepartStatusEnu.rejected]: wide('审批失败'),
})

export const coverMaintainStatus = findOrState({
  ...labelsOf(maintainStatusList),
  [repairStatusEnu.refused]: wide('审批失败'),
  [repairStatusEnu.timeout]: wide('超时完成'),
})

const repairLabels = labelsOf(repairStatusList)

export const coverRepairStatus = (state: Code) => find(repairLabels, state)

/** A suspended order shows its reason instead of a badge. */
const outRepairLabels = labelsOf(outRepairStatusList.filter(({ value }) => value !== outRepairStatusEnu.hang))

export const coverOutRepairStatus = (state: Code) => find(outRepairLabels, state)

const companyLabels: Labels = {
  13: { title: '启用', color: '#2979ff' },
  14: { title: '停用', color: '#cccccc', state: 'yellow' },
  16: { title: '已过期', color: '#FF0000' },
}

export const coverCompanyState = (state: Code) => find(companyLabels, state)

const resultLabels: Record<number, { title: string; color: string }> = {
  [taskItemResultEnu.running]: { title: '未执行', color: '' },
  [taskItemResultEnu.normal]: { title: '正常', color: '#1990E7' },
  [taskItemResultEnu.abnormal]: { title: '异常', color: '#FC3C59' },
}

export const coverTaskItemResult = (result: Code) => resultLabels[result as number]
