import * as api from '@/common/api'
import { approveStatusEnu } from '@/common/constant/approval'
import { billTypeEnu, pendingTypeEnu } from '@/common/constant/common'
import { approversOf, waitingDocuments, type WaitingDocument } from '../approvals'
import type { Backend } from '../backend'
import { actionButton, table } from '../controlPage'
import { paged, refuse } from '../envelope'
import type { User } from '../world'
import { paragraph, sendMessage } from '../world/messages'
import { now } from '../world/time'

/** The approval of each kind of document. */
const audits = [
  { operation: api.approveDevice, billType: billTypeEnu.device },
  { operation: api.approveVerification, billType: billTypeEnu.verification },
  { operation: api.inspections.check.approveTask, billType: billTypeEnu.check },
  { operation: api.inspections.patrol.approveTask, billType: billTypeEnu.patrol },
  { operation: api.inspections.preserve.approveTask, billType: billTypeEnu.preserve },
  { operation: api.auditRepair, billType: billTypeEnu.repair },
  { operation: api.auditMaintenance, billType: billTypeEnu.maintenance },
  { operation: api.approveSparepart, billType: billTypeEnu.product },
  { operation: api.approveSparepartStockOut, billType: billTypeEnu.stock_out },
  { operation: api.approveSparepartStockIn, billType: billTypeEnu.stock_in },
  { operation: api.auditOutRepair, billType: billTypeEnu.out_repair },
]

const { approved, rejected, pendding } = approveStatusEnu

const key = (billType: unknown, id: unknown) => `${billType}-${id}`

/** Who may decide on a document, the decision, and its history. */
export function approvals({ world, control, serve }: Backend) {
  const find = (billType: unknown, id: unknown, type?: unknown) =>
    waitingDocuments(world).find(
      document =>
        key(document.billType, document.id) === key(billType, id) &&
        (!type || document.pendingType === Number(type)),
    )

  const flow = (document: WaitingDocument): api.ApprovalFlowItem => ({
    approveStatus: pendding,
    createdName: document.createdBy,
    createdPositionsName: world.users.find(user => user.nickname === document.createdBy)?.positionName,
    createdTime: document.createdTime,
    auditVOS: [
      {
        name: approversOf(world, document)
          .map(user => user.nickname)
          .join('|'),
        executed: true,
        taskId: key(document.billType, document.id),
      },
    ],
  })

  function decide(document: WaitingDocument, user: User, agree: boolean, reason?: string) {
    if (!document.decide) refuse('该单据需要在详情页处理')
    if (!approversOf(world, document).includes(user)) refuse('您不是当前审批人')
    const running = flow(document)
    document.decide(agree, reason)
    const decision = { approvedUserName: user.nickname, auditTime: now(), comments: reason }
    const history = world.approvals.get(key(document.billType, document.id)) ?? []
    history.unshift({
      ...running,
      ...decision,
      approveStatus: agree ? approved : rejected,
      auditVOS: [{ ...running.auditVOS[0], ...decision, positionsName: user.positionName, approved: agree }],
    })
    world.approvals.set(key(document.billType, document.id), history)

    const starter = world.users.find(
      one => one.nickname === document.createdBy && one.tenantId === document.tenantId,
    )
    if (starter && starter !== user) {
      sendMessage(world.messages, starter, {
        title: agree ? '审批通过通知' : '审批拒绝通知',
        message: paragraph(`${document.subject}，${user.nickname}已${agree ? '同意' : '拒绝'}。`),
        sourceBillType: document.billType,
        sourceBillId: document.id,
      })
    }
  }

  serve(api.getBillModel, ({ sent }) => {
    const document = find(sent.billType, sent.id)
    if (!document) return null
    const users = approversOf(world, document).map(user => user.userId)
    return {
      approveUser: users,
      approveMan: users,
      preserveMan: users,
      checkMan: users,
      disMan: users,
      taskId: key(document.billType, document.id),
    }
  })

  serve(api.getApproveHisList, ({ sent }) => {
    const running = find(sent.billType, sent.id)
    const history = world.approvals.get(key(sent.billType, sent.id)) ?? []
    return paged(running ? [flow(running), ...history] : history, sent)
  })

  for (const { operation, billType } of audits) {
    serve(operation, ({ user, sent }) => {
      const document = find(billType, sent.id, pendingTypeEnu.pending) ?? refuse('该单据已处理，请刷新')
      decide(document, user, sent.approveStatus === approved, sent.remark)
    })
  }

  control({
    key: 'approvals',
    title: '待处理的单据',
    render: () =>
      table(
        ['类型', '内容', '处理人', ''],
        waitingDocuments(world).map(document => {
          const target = { billType: document.billType, id: document.id, type: document.pendingType }
          return [
            document.title,
            document.subject,
            approversOf(world, document)
              .map(user => user.nickname)
              .join('、'),
            document.decide
              ? [
                  actionButton('approvals/agree', '同意', target),
                  actionButton('approvals/refuse', '拒绝', target),
                ]
              : '',
          ]
        }),
      ),
    actions: { agree: fields => settle(fields, true), refuse: fields => settle(fields, false) },
  })

  /** Decides in the name of the last approver, so that the demo account sees somebody else act. */
  function settle({ billType, id, type }: Record<string, string>, agree: boolean) {
    const document = find(billType, id, type) ?? refuse('该单据已处理')
    const approver = approversOf(world, document).at(-1) ?? refuse('该单据没有处理人')
    decide(document, approver, agree, agree ? undefined : '资料不完整，请补充后重新提交')
    return `${approver.nickname}已${agree ? '同意' : '拒绝'}：${document.subject}`
  }
}
