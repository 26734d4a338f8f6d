/*
 * Finds documents that wait for a decision, carries the decision out and tells the people whom it
 * concerns. `decide` and `requestSpares` make their changes inside `proceed`, which compares what
 * waits before and after and sends notices for what is new. `handOn` applies the same comparison
 * to approvals by park operators, person by person. Everything is read from and written to the
 * `World` that is passed in, so a change made outside these wrappers brings no notices from here.
 */
import type { ApprovalFlowItem, SpareApplication } from '@/common/api'
import { approveStatusEnu } from '@/common/constant/approval'
import { documentPage } from '@/router/documents'
import { approversOf, waitingDocuments, type WaitingDocument } from './approvals'
import { refuse } from './envelope'
import { operatorApprovals } from './operatorApprovals'
import type { User, World } from './world'
import { operatorNotice, paragraph, sendMessage, waitingNotice } from './world/messages'
import { billKey } from './world/pastApprovals'
import { createStockDocument, linesOf } from './world/stock'
import { now } from './world/time'

const { approved, rejected, pendding } = approveStatusEnu

/** A document that waits for a decision; of several by `pendingType`. */
export const findWaiting = (world: World, billType: unknown, id: unknown, pendingType?: unknown) =>
  waitingDocuments(world).find(
    document =>
      billKey(document.billType, document.id) === billKey(billType, id) &&
      (!pendingType || document.pendingType === Number(pendingType)),
  )

/** The open approval of a document. */
export const runningFlow = (world: World, document: WaitingDocument): ApprovalFlowItem => ({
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
      taskId: billKey(document.billType, document.id),
    },
  ],
})

/** Lets a document move on, and tells the others who have to decide about it now. */
export function proceed<T>(world: World, user: User, change: () => T) {
  // The step is part of the key, so a document that moves from one `pendingType` to another counts
  // as new and its next approvers hear of it.
  const keyOf = ({ billType, id, pendingType }: WaitingDocument) => `${billKey(billType, id)}-${pendingType}`
  const before = new Set(waitingDocuments(world).map(keyOf))
  // Has to run between the two looks at the world; `before` holds plain keys, so it keeps the old
  // state even if the documents themselves are altered.
  const answer = change()
  for (const document of waitingDocuments(world).filter(one => !before.has(keyOf(one)))) {
    for (const approver of approversOf(world, document)) {
      if (approver !== user)
        sendMessage(world.messages, approver, { ...waitingNotice(document), createdTime: now() })
    }
  }
  return answer
}

/** The same for what passes through the hands of the park operators. */
export function handOn<T>(world: World, user: User, change: () => T) {
  // One entry for each pair of approval and person: an approval that waits for two people gives
  // two keys. Somebody whose turn it already was isn't told again, while a person who joins is.
  const turns = () =>
    new Map(
      operatorApprovals(world).flatMap(approval =>
        approval.waitingFor.map(one => [`${approval.toDoListId}-${one.userId}`, { approval, one }]),
      ),
    )
  const before = turns()
  const answer = change()
  for (const [key, { approval, one }] of turns()) {
    if (one !== user && !before.has(key))
      sendMessage(world.messages, one, { ...operatorNotice(approval), createdTime: now() })
  }
  return answer
}

/** Asks the warehouse for parts, which hands them out once a manager agrees. */
export function requestSpares(
  world: World,
  user: User,
  order: { repNumber: string; deviceName: string },
  products: SpareApplication['products'],
) {
  if (!products?.length) refuse('请先添加备件')
  const reason = `${order.repNumber} ${order.deviceName}`
  // The second argument is the number of documents before this one is added.
  const request = createStockDocument(
    { kind: 'out', applicant: user.nickname, reason, lines: linesOf(world.spares, products) },
    world.stockDocuments.length,
  )
  // The push happens inside `proceed`, so the request shows up as newly waiting and its approvers
  // get a notice.
  proceed(world, user, () => world.stockDocuments.push(request))
}

/** Settles what a document waits for, writes it into its history and tells the person who had asked. */
export function decide(world: World, document: WaitingDocument, user: User, agree: boolean, reason?: string) {
  // Refuses before anything is changed: the document must carry a `decide` of its own, and the
  // user must be among its present approvers.
  const { billType, id, subject, createdBy, tenantId } = document
  if (!document.decide) refuse('该单据需要在详情页处理')
  if (!approversOf(world, document).includes(user)) refuse('您不是当前审批人')
  // Taken before the decision, so the history names those who were asked at this step, not at the
  // one that may follow.
  const running = runningFlow(world, document)
  proceed(world, user, () => document.decide!(agree, reason))
  const decision = { approvedUserName: user.nickname, auditTime: now(), comments: reason }
  const history = world.approvals.get(billKey(billType, id)) ?? []
  // The newest entry goes first. The later properties override the spread ones, which turns the
  // status from pending into approved or rejected.
  history.unshift({
    ...running,
    ...decision,
    approveStatus: agree ? approved : rejected,
    auditVOS: [{ ...running.auditVOS[0], ...decision, positionsName: user.positionName, approved: agree }],
  })
  // Needed for the first decision on a document, when the list was only just created and isn't in
  // the map yet.
  world.approvals.set(billKey(billType, id), history)

  // Nicknames are matched within the tenant, since people of two tenants may share one.
  const starter =
    document.applicant ?? world.users.find(one => one.nickname === createdBy && one.tenantId === tenantId)
  // Who decides on their own request gets no message, and neither does a starter who can't be
  // found. A reason follows a colon, as in "已拒绝：预算不足"; without one the sentence ends in a full
  // stop.
  if (starter && starter !== user) {
    sendMessage(world.messages, starter, {
      title: agree ? '审批通过通知' : '审批拒绝通知',
      message: paragraph(
        `${subject}，${user.nickname}已${agree ? '同意' : '拒绝'}${reason ? `：${reason}` : '。'}`,
      ),
      sourceBillType: billType,
      sourceBillId: id,
      appRoute: documentPage(billType, 'approval'),
    })
  }
}
