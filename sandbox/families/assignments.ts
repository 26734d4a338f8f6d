import * as api from '@/common/api'
import { approveStatusEnu } from '@/common/constant/approval'
import { documentPage } from '@/router/documents'
import type { Backend } from '../backend'
import { refuse } from '../envelope'
import type { User } from '../world'
import { settleTransfer } from '../world/inspections'
import { paragraph, sendMessage } from '../world/messages'
import { colleagueOf } from '../world/users'

/** Managers hand tasks to their people. */
export function assignments({ world, serve }: Backend) {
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
    if (!user.manager) refuse('您不是当前审批人')
    const isApproved = sent.approveStatus === approveStatusEnu.approved
    const successor = isApproved ? colleagueOf(world, user, sent.userId) : undefined
    const { plan, transfer } = tasks[0]
    const tell = (receiver: User, title: string, text: string) =>
      sendMessage(world.messages, receiver, {
        title,
        message: paragraph(`${plan.planName}${text}`),
        sourceBillType: plan.type,
        sourceBillId: plan.id,
        appRoute: documentPage(plan.type, 'approval'),
      })
    if (successor)
      tell(successor, '任务转派通知', `的任务由${transfer!.applicant.nickname}转派给您，请及时执行。`)
    tell(
      transfer!.applicant,
      successor ? '审批通过通知' : '审批拒绝通知',
      successor ? `的任务已转派给${successor.nickname}。` : `的转派申请未通过，请继续执行。`,
    )
    for (const task of tasks) settleTransfer(task, successor)
  })
}
