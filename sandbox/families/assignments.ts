import type * as api from '@/common/api'
import { approveStatusEnu } from '../../src/common/constant/common'
import { taskItemStatusEnu } from '../../src/common/constant/plan'
import { repairStatusEnu } from '../../src/common/constant/repairStatus'
import type { Backend } from '../backend'
import { refuse } from '../envelope'
import type { User } from '../world'

/** Managers hand orders and tasks to their people. */
export function assignments({ world, post, put }: Backend) {
  const colleague = (manager: User, userId: unknown) => {
    if (!manager.manager) refuse('您不是当前审批人')
    const found = world.users.find(
      user => user.userId === Number(userId) && user.tenantId === manager.tenantId,
    )
    return found ?? refuse('该人员不在本企业')
  }

  const orderOf = (user: User, id: unknown) =>
    world.repairs.find(order => order.id === Number(id) && order.tenantId === user.tenantId) ??
    refuse('单据不存在')

  for (const address of ['assignRepairmanApi', 'assignMaintenancemanApi'] as const) {
    post<typeof api.assignRepairman>(address, ({ user, sent }) => {
      const order = orderOf(user, sent.id)
      const { assigning, hang, pending } = repairStatusEnu
      if (order.state !== assigning && order.state !== hang) refuse('该单据已分配，请刷新')
      order.repairman = colleague(user, sent.repUserId)
      order.state = pending
    })
  }

  put<typeof api.repairAuditHelp>('repairAuditHelpApi', ({ user, sent }) => {
    const order = orderOf(user, sent.id)
    if (!order.helpReason) refuse('该协助申请已处理，请刷新')
    for (const userId of sent.userIds ?? []) colleague(user, userId)
    order.helpReason = undefined
  })

  function decideTransfer({ user, sent }: { user: User; sent: api.TransferDecision }) {
    const items = new Set(sent.taskItemIds?.map(Number))
    const tasks = world.tasks.filter(task => task.transfer && items.has(task.taskItemId))
    if (!tasks.length) refuse('该转派申请已处理，请刷新')
    const { plan, transfer } = tasks[0]
    if (sent.approveStatus === approveStatusEnu.approved) {
      const successor = colleague(user, sent.userId)
      plan.members = [...new Set(plan.members.map(one => (one === transfer!.applicant ? successor : one)))]
    }
    for (const task of tasks) {
      task.transfer = undefined
      task.itemState = taskItemStatusEnu.running
    }
  }
  put<typeof api.approveCheckTransfer>('approveCheckTransferApi', decideTransfer)
  put<typeof api.approvePatrolTransfer>('approvePatrolTransferApi', decideTransfer)
  post<typeof api.approveTransferPreserve>('approveTransferPreserveApi', decideTransfer)
}
