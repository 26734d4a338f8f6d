import { defineStates } from './defineStates'

/** States of check, patrol and preserve plans. */
export const planStateMap = defineStates({
  draft: { code: 10, title: '草稿', tone: 'grey' },
  pending: { code: 11, title: '待审批', tone: 'azure' },
  rejected: { code: 12, title: '审批失败', tone: 'red' },
  enable: { code: 13, title: '启用中', tone: 'azure' },
  disable: { code: 14, title: '停用中', tone: 'sky' },
})
export const planStatusEnu = planStateMap.codes

export const taskStateEnu = {
  processing: 21,
  completed: 22,
  timeout: 23,
  transferring: 24,
  timeoutCompleted: 35,
} as const

export const taskItemStateMap = defineStates({
  running: { code: 31, title: '进行中', tone: 'cyan' },
  completed: { code: 32, title: '已完成', tone: 'green' },
  timeout: { code: 33, title: '超时未完成', tone: 'rust' },
  transferring: { code: 34, title: '转派中', tone: 'blue' },
  pendingAcceptance: { code: 35, title: '待确认', tone: 'azure' },
  unqualified: { code: 36, title: '不合格', tone: 'red' },
  cancel: { code: 46, title: '已取消', tone: 'grey' },
})
export const taskItemStatusEnu = taskItemStateMap.codes

export const taskItemResultMap = defineStates({
  running: { code: -1, title: '未执行', tone: 'grey' },
  normal: { code: 0, title: '正常', tone: 'azure' },
  abnormal: { code: 1, title: '异常', tone: 'red' },
})
export const taskItemResultEnu = taskItemResultMap.codes

export const checkTabList = [{ name: '启用计划' }, { name: '停用计划' }]

export const checkStatusList: Record<number, string> = { 0: '未启用', 1: '启用' }
