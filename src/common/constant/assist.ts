import { defineStates } from './defineStates'

/** States of the orders by which repair teams ask the park for help. */
export const helpStateMap = defineStates({
  confirming: { code: 801, title: '待确认', tone: 'azure' },
  handling: { code: 802, title: '待处理', tone: 'lime' },
  auditing: { code: 803, title: '待审批', tone: 'sky' },
  cancelled: { code: 804, title: '已取消', tone: 'silver' },
  completed: { code: 805, title: '已完成', tone: 'green' },
})

/** What somebody repairs: `repUserType` of a repairman or an assistant. */
export const engineerTypes = [
  { text: '机械工程师', value: 1 },
  { text: '电气工程师', value: 2 },
] as const
