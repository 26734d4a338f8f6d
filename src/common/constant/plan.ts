/** States of check, patrol and preserve plans. */
export const planStatusEnu = { draft: 10, pending: 11, rejected: 12, enable: 13, disable: 14 } as const

export const taskStateEnu = {
  processing: 21,
  completed: 22,
  timeout: 23,
  transferring: 24,
  timeoutCompleted: 35,
} as const

export const taskItemStatusEnu = {
  running: 31,
  completed: 32,
  timeout: 33,
  transferring: 34,
  pendingAcceptance: 35,
  unqualified: 36,
  cancel: 46,
} as const

export const taskItemResultEnu = { running: -1, normal: 0, abnormal: 1 } as const

export const checkTabList = [{ name: '启用计划' }, { name: '停用计划' }]

export const checkStatusList: Record<number, string> = { 0: '未启用', 1: '启用' }
