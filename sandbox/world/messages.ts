/*
 * Fills the users' message boxes with news derived from the records of the world. createMessages
 * goes through the sources one after another, has a notice function or an inline literal turn each
 * item into a Draft, and hands it with its recipient to sendMessage, which completes it and puts
 * it at the front of one array shared by all users. Sorting by time and marking old messages as
 * read come last, because both need the final createdTime of every message.
 */
import { html } from 'hono/html'
import type { InboxMessage } from '@/common/api'
import { operatorStepEnu } from '@/common/constant/approval'
import { billTypeEnu, documentKind } from '@/common/constant/documents'
import { taskItemResultEnu, taskItemStatusEnu } from '@/common/constant/plan'
import { documentPage } from '@/router/documents'
import { approversOf, waitingDocuments, type WaitingDocument } from '../approvals'
import { operatorApprovals, type OperatorApproval } from '../operatorApprovals'
import type { Records } from '.'
import type { InspectionTask } from './inspections'
import { owedByCustomer } from './outRepairs'
import { hoursAgo, now } from './time'
import type { User } from './users'

export interface Message extends InboxMessage {
  /**
   * One array holds the messages of all users, so this field alone tells whose box a message
   * belongs to.
   */
  userId: number
}

type Draft = Pick<Message, 'title' | 'message'> & Partial<Message>

/** Puts a message into a user's box. */
export function sendMessage(messages: Message[], user: User, draft: Draft) {
  // The id is one above the highest in the whole array, not above the first element's: after
  // createMessages has sorted by time, the first message needn't have the highest id. An empty
  // array gives 50001. The draft is spread last, so whatever it carries replaces the defaults,
  // even a key that is explicitly undefined.
  messages.unshift({
    id: Math.max(50000, ...messages.map(message => Number(message.id))) + 1,
    userId: user.userId,
    status: 0,
    messageType: 1,
    taskId: '-1',
    taskItemId: [],
    createdTime: now(),
    extJson: {},
    ...draft,
  })
}

/** Message bodies are HTML. */
export const paragraph = (text: string) => String(html`<p>${text}</p>`)

/**
 * Keyed by plan type; createMessages goes through the same three types, so a new one has to be
 * added in both places.
 */
const abnormalPages = { 3: 'checkAbnormalMsg', 4: 'patrolAbnormalMsg', 5: 'preserveAbnormalMsg' }

/** What managers learn about an item that somebody found abnormal. */
export const abnormalNotice = ({
  plan,
  item,
  taskItemId,
  annotation,
  actFinishTime,
}: InspectionTask): Draft => ({
  title: `${documentKind(plan.type)!.word}异常通知`,
  message: paragraph(`${plan.planName}的“${item.part}”异常：${annotation}。`),
  sourceBillType: plan.type,
  sourceBillId: plan.id,
  taskItemId: [taskItemId],
  appRoute: abnormalPages[plan.type],
  createdTime: actFinishTime,
})

/** What approvers learn about a document that waits for them. */
export const waitingNotice = (document: WaitingDocument): Draft => ({
  title: document.title,
  message: paragraph(`${document.subject}，提交人：${document.createdBy}，请及时处理。`),
  sourceBillType: document.billType,
  sourceBillId: document.id,
  appRoute: documentPage(document.billType, 'approval'),
  taskItemId: document.card.taskItemIds ?? [],
  extJson: {
    applicantId: document.card.applicantId,
    transferFlag: document.card.applicantId && 1,
  },
  createdTime: document.createdTime,
})

/** What operators learn about a document whose next step is theirs. */
export function operatorNotice(approval: OperatorApproval): Draft {
  const { typeId, state, toDoId, createdBy, createdTime, extJson, tab } = approval
  // A repairman hands his order over: that is about the order itself.
  const kind = state === operatorStepEnu.transfer ? billTypeEnu.out_repair : typeId
  // Title and page follow kind, while sourceBillType keeps the typeId of the approval. For a
  // transfer the two differ.
  return {
    title: `${documentKind(kind)!.word}待处理`,
    message: paragraph(`${createdBy}提交：${extJson.content}，请及时处理。`),
    sourceBillType: typeId,
    sourceBillId: toDoId,
    appRoute: documentPage(kind, 'approval'),
    extJson: { tab },
    createdTime,
  }
}

/** The news of the last weeks about what is in the world. */
export function createMessages(world: Records): Message[] {
  const messages: Message[] = []
  // Recipients such as plan.members[0] or order.acceptor can be undefined; such a message is
  // dropped here instead of failing in sendMessage.
  const send = (user: User | undefined, draft: Draft) => user && sendMessage(messages, user, draft)

  for (const document of waitingDocuments(world)) {
    for (const user of approversOf(world, document)) send(user, waitingNotice(document))
  }

  const missed = world.tasks.filter(task => task.itemState === taskItemStatusEnu.timeout)
  // The last twelve in the order of world.tasks, which isn't sorted by time here.
  for (const { plan, item, dueEndTime } of missed.slice(-12)) {
    send(plan.members[0], {
      title: `${documentKind(plan.type)!.word}超时提醒`,
      message: paragraph(`${plan.planName}的“${item.part}”未在规定时间内完成。`),
      sourceBillType: plan.type,
      sourceBillId: plan.id,
      appRoute: documentPage(plan.type, 'approval'),
      createdTime: dueEndTime,
    })
  }

  const abnormal = world.tasks
    .filter(task => task.resultState === taskItemResultEnu.abnormal)
    .toSorted((one, other) => other.actFinishTime!.localeCompare(one.actFinishTime!))
  for (const type of [3, 4, 5]) {
    // The limit holds for each type, so many abnormal items of one type can't crowd out the
    // others: at most nine tasks, each sent to every approver of its plan. The list is already
    // sorted by finishing time, so these are the newest.
    for (const task of abnormal.filter(({ plan }) => plan.type === type).slice(0, 3)) {
      for (const user of approversOf(world, task.plan)) send(user, abnormalNotice(task))
    }
  }

  for (const order of world.repairs.filter(one => one.finishedTime)) {
    send(order.acceptor, {
      title: '维修完成通知',
      message: paragraph(
        `${order.device.deviceName}已由${order.repairman?.nickname}修复：${order.faultDesc}。`,
      ),
      sourceBillType: order.billType,
      sourceBillId: order.id,
      appRoute: 'repairDetail',
      createdTime: order.finishedTime,
    })
  }

  for (const order of world.outRepairs.filter(one => one.reporter.userType === '2')) {
    // An unpaid bill alone doesn't make this a payment notice, as owedByCustomer returns nothing
    // for an order with afterSales set. In createOutRepairs the bench drill has an open bill of
    // 480 yuan but afterSales 1, so its owner reads about progress.
    send(order.reporter, {
      title: owedByCustomer(order).length ? '维修支付通知' : '维修进度通知',
      message: paragraph(
        owedByCustomer(order).length
          ? `${order.deviceName}维修已完成，待支付${owedByCustomer(order)[0].totalPrice}元。`
          : `${order.deviceName}的报修单${order.repNumber}有新进展。`,
      ),
      sourceBillType: billTypeEnu.out_repair,
      sourceBillId: order.id,
      appRoute: 'outRepairDetail',
      createdTime: order.createdTime,
    })
  }

  for (const approval of operatorApprovals(world)) {
    for (const user of approval.waitingFor) send(user, operatorNotice(approval))
  }

  for (const user of world.users.filter(one => one.manager || one.userType === '2')) {
    for (const notice of world.notices.filter(one => one.system === user.system).slice(0, 6)) {
      send(user, {
        title: notice.title,
        message: notice.message ?? '',
        messageType: 2,
        sourceBillType: billTypeEnu.announcement,
        sourceBillId: notice.notificationId,
        createdTime: notice.releaseTime,
      })
    }
  }

  // Times are compared as text, so they must share one format with the largest unit first. Newest
  // first also fits sendMessage, which later adds to the front.
  messages.sort((one, other) => other.createdTime.localeCompare(one.createdTime))
  // What is older than two days has been read.
  for (const message of messages) if (message.createdTime < hoursAgo(48)) message.status = 1
  return messages
}
