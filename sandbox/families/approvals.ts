import * as api from '@/common/api'
import { approveStatusEnu } from '@/common/constant/approval'
import { pendingTypeEnu } from '@/common/constant/common'
import { billTypeEnu } from '@/common/constant/documents'
import { repairStatusEnu } from '@/common/constant/repairStatus'
import { documentPage } from '@/router/documents'
import { approversOf, waitingDocuments } from '../approvals'
import type { Backend } from '../backend'
import { actionButton, table } from '../controlPage'
import { decide, findWaiting, runningFlow } from '../decisions'
import { paged, refuse } from '../envelope'
import { paragraph, sendMessage } from '../world/messages'
import { billKey } from '../world/pastApprovals'
import { dateOn } from '../world/time'

/** The approval of each kind of document. */
const audits = [
  { operation: api.approveDevice, billType: billTypeEnu.device },
  { operation: api.approveVerification, billType: billTypeEnu.verification },
  { operation: api.inspections.check.approveTask, billType: billTypeEnu.check },
  { operation: api.inspections.patrol.approveTask, billType: billTypeEnu.patrol },
  { operation: api.inspections.preserve.approveTask, billType: billTypeEnu.preserve },
  { operation: api.inHouse.repair.audit, billType: billTypeEnu.repair },
  { operation: api.inHouse.maintenance.audit, billType: billTypeEnu.maintenance },
  { operation: api.approveSparepart, billType: billTypeEnu.product },
  { operation: api.approveSparepartStockOut, billType: billTypeEnu.stock_out },
  { operation: api.approveSparepartStockIn, billType: billTypeEnu.stock_in },
  { operation: api.auditOutRepair, billType: billTypeEnu.out_repair },
]

/** Who may decide on a document, the decision, and its history. */
export function approvals({ world, control, serve }: Backend) {
  /** Nothing reminds the managers of an order that hangs, but they may let it go on. */
  const isHung = (billType: unknown, id: unknown) =>
    world.repairs.some(
      order =>
        order.state === repairStatusEnu.hang && billKey(order.billType, order.id) === billKey(billType, id),
    )

  serve(api.getBillModel, ({ user, sent }) => {
    const document = findWaiting(world, sent.billType, sent.id)
    if (!document && !isHung(sent.billType, sent.id)) return null
    const users = approversOf(world, document ?? user).map(one => one.userId)
    return {
      approveUser: users,
      approveMan: users,
      preserveMan: users,
      checkMan: users,
      disMan: users,
      taskId: billKey(sent.billType, sent.id),
    }
  })

  serve(api.getApproveHisList, ({ sent }) => {
    const running = findWaiting(world, sent.billType, sent.id)
    const history = world.approvals.get(billKey(sent.billType, sent.id)) ?? []
    return paged(running ? [runningFlow(world, running), ...history] : history, sent)
  })

  for (const { operation, billType } of audits) {
    serve(operation, ({ user, sent }) => {
      const document =
        findWaiting(world, billType, sent.id, pendingTypeEnu.pending) ?? refuse('该单据已处理，请刷新')
      decide(world, document, user, sent.approveStatus === approveStatusEnu.approved, sent.remark)
    })
  }

  const urgeKey = (insId: unknown, nodeId: unknown) => `${insId}-${nodeId}-${dateOn(0)}`
  serve(api.queryUrge, ({ sent }) => ({ urgeEnable: !world.urges.has(urgeKey(sent.insId, sent.nodeId)) }))
  serve(api.flowUrge, ({ user, sent }) => {
    const step = urgeKey(sent.insId, sent.nodeId)
    if (world.urges.has(step)) refuse('一天只能催办1次！')
    world.urges.add(step)
    const approvers = sent.approvedUsers.split(',')
    for (const approver of world.users.filter(({ userId }) => approvers.includes(String(userId)))) {
      sendMessage(world.messages, approver, {
        title: '审批催办通知',
        message: paragraph(`${user.nickname}提醒您尽快审批。`),
        sourceBillType: Number(sent.billTypeId),
        sourceBillId: sent.billId,
        appRoute: documentPage(Number(sent.billTypeId), 'approval'),
      })
    }
  })

  control({
    key: 'approvals',
    title: '待处理的单据',
    render: () =>
      table(
        ['类型', '内容', '处理人', ''],
        waitingDocuments(world).flatMap(document => {
          const approvers = approversOf(world, document).map(user => user.nickname)
          // Other companies have no people here.
          if (!approvers.length) return []
          const target = { billType: document.billType, id: document.id, type: document.pendingType }
          const cells = [
            document.title,
            document.subject,
            approvers.join('、'),
            document.decide
              ? [
                  actionButton('approvals/agree', '同意', target),
                  actionButton('approvals/refuse', '拒绝', target),
                ]
              : '',
          ]
          return [cells]
        }),
      ),
    actions: { agree: fields => settle(fields, true), refuse: fields => settle(fields, false) },
  })

  /** Decides in the name of the last approver, so that the demo account sees somebody else act. */
  function settle({ billType, id, type }: Record<string, string>, agree: boolean) {
    const document = findWaiting(world, billType, id, type) ?? refuse('该单据已处理')
    const approver = approversOf(world, document).at(-1) ?? refuse('该单据没有处理人')
    decide(world, document, approver, agree, agree ? undefined : '资料不完整，请补充后重新提交')
    return `${approver.nickname}已${agree ? '同意' : '拒绝'}：${document.subject}`
  }
}
