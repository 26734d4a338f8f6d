import * as api from '@/common/api'
import { approveStatusEnu } from '@/common/constant/approval'
import type { Backend } from '../backend'
import { refuse } from '../envelope'
import type { User } from '../world'
import { settleTransfer } from '../world/inspections'

/** Managers hand tasks to their people. */
export function assignments({ world, serve }: Backend) {
  const colleague = (manager: User, userId: unknown) => {
    if (!manager.manager) refuse('您不是当前审批人')
    const found = world.users.find(
      user => user.userId === Number(userId) && user.tenantId === manager.tenantId,
    )
    return found ?? refuse('该人员不在本企业')
  }

  const transfers = [
    api.inspections.check.approveTransfer,
    api.inspections.patrol.approveTransfer,
    api.inspections.preserve.approveTransfer,
  ]
  serve(transfers, ({ user, sent }) => {
    // A refused transfer of preserve items names them otherwise.
    const items = new Set((sent.taskItemIds ?? sent.ids)?.map(Number))
    const tasks = world.tasks.filter(
      task => task.transfer && items.has(task.taskItemId) && task.plan.tenantId === user.tenantId,
    )
    if (!tasks.length) refuse('该转派申请已处理，请刷新')
    const chosen = colleague(user, sent.userId)
    const successor = sent.approveStatus === approveStatusEnu.approved ? chosen : undefined
    for (const task of tasks) settleTransfer(task, successor)
  })
}
