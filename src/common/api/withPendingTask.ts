import { useCommonStore } from '@/store/modules/commonStore'

/** For `send` of an approval: names the to-do task that the approval settles, in the caller's record too. */
export const withPendingTask = <P extends object>(params: P) =>
  Object.assign(params, { taskId: useCommonStore().pendingTaskId })
