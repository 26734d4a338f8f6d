import { defineStates } from './defineStates'

export const deviceStateMap = defineStates({
  pending: { code: 11, title: '待审批', tone: 'azure' },
  refused: { code: 12, title: '审批失败', tone: 'red' },
  enable: { code: 13, title: '启用', tone: 'azure' },
  disable: { code: 14, title: '停用', tone: 'sky' },
  idle: { code: 17, title: '闲置', tone: 'blue' },
  rented: { code: 18, title: '出租', tone: 'blue' },
  scrapped: { code: 71, title: '报废', tone: 'blue' },
  sold: { code: 72, title: '售卖', tone: 'blue' },
  movedOut: { code: 73, title: '外部调出', tone: 'blue' },
})
export const deviceStatusEnu = deviceStateMap.codes

/** States of the plans by which measuring devices are verified. */
export const verificationStateMap = defineStates({
  draft: { code: 10, title: '草稿', tone: 'grey' },
  pending: { code: 11, title: '待审批', tone: 'azure' },
  refused: { code: 12, title: '审批失败', tone: 'red' },
  enable: { code: 13, title: '启用', tone: 'azure' },
  disable: { code: 14, title: '停用', tone: 'sky' },
})
export const verificationStatusEnu = verificationStateMap.codes

/** How serious the warnings of a device or a collector are. */
export const warnStateMap = defineStates({
  normal: { code: 0, title: '正常', tone: 'blue' },
  slight: { code: 1, title: '轻微', tone: 'amber' },
  moderate: { code: 2, title: '中度', tone: 'rust' },
  severe: { code: 3, title: '重度', tone: 'red' },
})

/** What a monitored device is doing. */
export const runStateMap = defineStates({
  normal: { code: 41, title: '正常', tone: 'green' },
  working: { code: 42, title: '工作中', tone: 'blue' },
  down: { code: 43, title: '停机', tone: 'red' },
  standby: { code: 44, title: '待机', tone: 'amber' },
  abnormal: { code: 45, title: '异常', tone: 'grey' },
  start: { code: 46, title: '开始', tone: 'blue' },
  stop: { code: 47, title: '停止', tone: 'grey' },
  hold: { code: 48, title: '保持', tone: 'blue' },
  reset: { code: 49, title: '复位', tone: 'blue' },
})

/** What a device is monitored with. */
export const meterStateMap = defineStates({
  online: { code: 1, title: '在线', tone: 'blue' },
  offline: { code: 2, title: '离线', tone: 'grey' },
})
