import { defineStates, type StateCode, type StatusLabel } from './defineStates'

/** States of in-house repair orders. */
export const repairStateMap = defineStates({
  draft: { code: 10, title: '草稿', tone: 'grey' },
  approving: { code: 11, title: '待审批', tone: 'azure' },
  assigning: { code: 37, title: '待分配', tone: 'rust' },
  pending: { code: 38, title: '待维修', tone: 'azure' },
  running: { code: 31, title: '维修中', tone: 'cyan' },
  accepting: { code: 35, title: '待验收', tone: 'azure' },
  completed: { code: 32, title: '已完成', tone: 'green' },
  refused: { code: 12, title: '审批失败', tone: 'red' },
  timeout: { code: 40, title: '超时完成', tone: 'amber' },
  hang: { code: 39, title: '挂起', tone: 'grey' },
  cancel: { code: 46, title: '已取消', tone: 'grey' },
})
export const repairStatusEnu = repairStateMap.codes
export const repairStatusList = repairStateMap.options()

/** States of maintenance orders, which share the codes of repair orders and never hang. */
export const maintainStateMap = defineStates({
  draft: { code: 10, title: '草稿', tone: 'grey' },
  approving: { code: 11, title: '待审批', tone: 'azure' },
  assigning: { code: 37, title: '待分配', tone: 'rust' },
  pending: { code: 38, title: '待维护', tone: 'azure' },
  running: { code: 31, title: '维护中', tone: 'cyan' },
  accepting: { code: 35, title: '待验收', tone: 'azure' },
  completed: { code: 32, title: '已完成', tone: 'green' },
  refused: { code: 12, title: '审批失败', tone: 'red' },
  timeout: { code: 40, title: '超时完成', tone: 'amber' },
})
export const maintainStatusList = maintainStateMap.options()

/** States of orders to outside providers. */
export const outRepairStateMap = defineStates({
  wait_audit: { code: 701, title: '待审批', tone: 'azure' },
  wait_assign: { code: 702, title: '待指定验收人', tone: 'azure' },
  wait_receive: { code: 703, title: '待接单', tone: 'indigo' },
  wait_repair: { code: 705, title: '待维修', tone: 'azure' },
  transferring: { code: 706, title: '转派中', tone: 'cyan' },
  repairing: { code: 707, title: '维修中', tone: 'cyan' },
  hang: { code: 718, title: '挂起中', tone: 'cyan' },
  wait_check: { code: 704, title: '待验收', tone: 'azure' },
  wait_rectify: { code: 708, title: '待整改', tone: 'azure' },
  rectifying: { code: 709, title: '整改中', tone: 'cyan' },
  complete_warranty: { code: 710, title: '已完成(质保中)', tone: 'green' },
  timeout_warranty: { code: 711, title: '超时完成(质保中)', tone: 'amber' },
  complete: { code: 712, title: '已完成', tone: 'green' },
  timeout: { code: 713, title: '超时完成', tone: 'amber' },
  repair_fail: { code: 714, title: '维修失败', tone: 'red' },
  audit_fail: { code: 715, title: '审批失败', tone: 'red' },
  cancel: { code: 716, title: '已取消', tone: 'grey' },
})
export const outRepairStatusEnu = outRepairStateMap.codes
export const outRepairStatusList = outRepairStateMap.options()

/** The states below a tab, which have room for brackets in full width. */
/* @__NO_SIDE_EFFECTS__ */
export const outRepairTabs = (names: Parameters<typeof outRepairStateMap.options>[0]) =>
  outRepairStateMap
    .options(names)
    .map(({ text, value }) => ({ text: text.replace('(', '（').replace(')', '）'), value }))

/** Those of an order that its company has let go out, the way that repairmen and operators meet them. */
export const releasedStatusList = outRepairStateMap.options([
  'wait_receive',
  'wait_repair',
  'transferring',
  'repairing',
  'wait_check',
  'wait_rectify',
  'rectifying',
  'hang',
  'complete_warranty',
  'timeout_warranty',
  'complete',
  'timeout',
  'repair_fail',
  'cancel',
])

/** After-sales orders need no approval and no acceptor of the company. */
export const saleRepairStatusList = outRepairStatusList.slice(2)

/** The badge of an order that the maker of the device carries out under warranty. */
export const afterSalesLabel: StatusLabel = { title: '质保', tone: 'teal' }

/** The badge of any repair order, in-house or outside. */
export const repairAllStatusMap = {
  label: (state: StateCode) => repairStateMap.label(state) ?? outRepairStateMap.label(state),
}

/** How late an order to an outside provider is, the worst first. */
export const overdueLevelMap = defineStates({
  first: { code: 1, title: '一级', tone: 'red' },
  second: { code: 2, title: '二级', tone: 'rust' },
  third: { code: 3, title: '三级', tone: 'amber' },
  fourth: { code: 4, title: '四级', tone: 'blue' },
})

/** How busy a repairman of the company is. */
export const workStateMap = defineStates({
  unscheduled: { code: 0, title: '未排班', tone: 'grey' },
  free: { code: 1, title: '空闲', tone: 'green' },
  busy: { code: 2, title: '有派单', tone: 'azure' },
  full: { code: 3, title: '派单已满', tone: 'amber' },
})

/** One who is off duty or has enough orders can't be chosen. The backend sends the state's word. */
export const isUnavailable = ({ state }: { state?: string | null }) =>
  workStateMap.options(['unscheduled', 'full']).some(({ text }) => text === state)
