import type { MessageRecord } from '../client/ChatClient'
import { client } from '../client/client'
import { MessageStatus } from '../codes'
import { MediaMessageContent } from '../contents/MediaMessageContent'
import type { MessageContent } from '../contents/MessageContent'
import type { Conversation } from '../conversation'
import { eventEmitter, EventType } from '../events'
import { fromJson, type Json, toJson } from '../json'
import { type Long, longValue, numberValue } from '../long'
import { Message } from '../Message'
import { connected, getUserId } from '../people'
import { type Answers, answers, answersAs, messages, payload, text, uid, untilDeparture } from './helpers'
import { connection } from './nativeEvents'

const message = (json: Json<MessageRecord | null>) =>
  json ? Message.fromProtoMessage(fromJson(json)) : undefined

// Sending

/** How a message fares: stored on the phone, its file on the way, taken by the server or refused. */
export type SendAnswers = [
  prepared?: ((messageId: number, timestamp: number) => void) | null,
  progress?: ((uploaded: number, total: number) => void) | null,
  success?: ((messageUid: bigint, timestamp: number) => void) | null,
  fail?: ((errorCode: number) => void) | null,
]

/** Sends a message to the whole conversation, or only to `toUsers` in it. The message itself hears how it fares. */
export function sendMessageEx(
  message: Message,
  toUsers: string[] = [],
  ...[prepared, progress, success, fail]: SendAnswers
) {
  const conversation = text(message.conversation)
  message.content = message.messageContent.encode()
  const onSent = ([messageUid, timestamp]: [string, number | string]) => {
    message.status = MessageStatus.Sent
    message.messageUid = longValue(messageUid)
    message.timestamp = numberValue(timestamp)
    if (message.messageContent instanceof MediaMessageContent) {
      // The stored one knows where its file lies now.
      message.messageContent = getMessageById(message.messageId)?.messageContent ?? message.messageContent
    }
    success?.(message.messageUid, message.timestamp)
  }
  const onRefused = (errorCode: number) => {
    message.status = MessageStatus.SendFailure
    fail?.(errorCode)
  }
  // Whoever sends finishes first: what he does next may decide how his message is shown.
  queueMicrotask(() => {
    message.from = connected.userId
    client.sendMessage(
      conversation,
      toJson(message.content),
      toUsers,
      0,
      untilDeparture(([messageId, timestamp]) => {
        message.messageId = Number(messageId)
        message.timestamp = numberValue(timestamp)
        prepared?.(message.messageId, message.timestamp)
        eventEmitter.emit(EventType.SendMessage, message)
      }),
      untilDeparture(([uploaded, total]) => progress?.(uploaded, total)),
      ...answers(onSent, onRefused),
    )
  })
}

export const sendMessage = (message: Message, ...fate: SendAnswers) => sendMessageEx(message, [], ...fate)

export const sendConversationMessage = (
  conversation: Conversation,
  messageContent: MessageContent,
  toUsers?: string[],
  ...fate: SendAnswers
) => sendMessageEx(new Message(conversation, messageContent), toUsers, ...fate)

// Recalling and deleting

export const recallMessage = (messageUid: Long, ...[success, fail]: Answers) =>
  client.recall(
    uid(messageUid),
    ...answers(() => {
      success?.()
      if (connection.isLogined) eventEmitter.emit(EventType.RecallMessage, getUserId(), longValue(messageUid))
    }, fail),
  )

/** Deletes it for everybody. */
export const deleteRemoteMessageByUid = (messageUid: Long, ...[success, fail]: Answers) =>
  client.deleteRemoteMessage(
    uid(messageUid),
    ...answers(() => {
      success?.()
      if (connection.isLogined) eventEmitter.emit(EventType.MessageDeleted, longValue(messageUid))
    }, fail),
  )

/** Deletes it on this phone only. */
export function deleteMessage(messageId: number) {
  const isDeleted = client.deleteMessage(messageId)
  if (connection.isLogined) eventEmitter.emit(EventType.DeleteMessage, messageId)
  return isDeleted
}

// What lies on the phone, oldest first. `fromIndex` is the message from which to go on, 0 the newest end; empty lists of
// types, lines and content types choose all.

export const getMessages = (
  conversation: Conversation,
  fromIndex = 0,
  before = true,
  count = 20,
  withUser = '',
  contentTypes: number[] = [],
) => messages(client.getMessages(text(conversation), contentTypes, fromIndex, before, count, withUser))
export const getMessagesEx = (
  conversationTypes: number[],
  lines: number[],
  fromIndex = 0,
  before = true,
  count = 20,
  withUser = '',
  contentTypes: number[] = [],
) =>
  messages(client.getMessagesEx(conversationTypes, lines, contentTypes, fromIndex, before, count, withUser))
export const getUserMessages = (
  userId: string,
  conversation: Conversation,
  fromIndex: number,
  before = true,
  count = 20,
  contentTypes: number[] = [],
) => messages(client.getUserMessages(userId, text(conversation), contentTypes, fromIndex, before, count))
export const getUserMessagesEx = (
  userId: string,
  conversationTypes: number[],
  lines: number[],
  fromIndex: number,
  before = true,
  count = 20,
  contentTypes: number[] = [],
) =>
  messages(client.getUserMessagesEx(userId, conversationTypes, lines, contentTypes, fromIndex, before, count))
export const getMessageById = (messageId: number) => message(client.getMessage(messageId))
export const getMessageByUid = (messageUid: Long) => message(client.getMessageByUid(uid(messageUid)))

// What the server still has

export function loadRemoteMessages(
  conversation: Conversation,
  contentTypes: number[] | undefined,
  beforeUid: Long,
  count: number,
  ...done: Answers<Message[]>
) {
  const [success, fail] = answersAs(messages, ...done)
  client.getRemoteMessages(text(conversation), uid(beforeUid), count, success, fail, contentTypes || [])
}
export const loadRemoteConversationMessages = loadRemoteMessages
export const loadRemoteConversationMessagesEx = (
  conversation: Conversation,
  contentTypes: number[] | undefined,
  beforeUid: Long,
  count: number,
  _filterLocalMessage?: boolean,
  ...done: Answers<Message[]>
) => loadRemoteMessages(conversation, contentTypes, beforeUid, count, ...done)
export const loadRemoteMessage = (messageUid: Long, ...done: Answers<Message[]>) =>
  client.getRemoteMessage(uid(messageUid), ...answersAs(messages, ...done))

// Searching the phone

export const searchMessage = (conversation: Conversation, keyword: string) =>
  messages(client.searchMessage(text(conversation), keyword))
export const searchMessageEx = (
  conversation: Conversation,
  keyword: string,
  desc: boolean,
  limit: number,
  offset: number,
) => messages(client.searchMessageEx(text(conversation), keyword, desc, limit, offset))
export const searchMessageByTypes = (
  conversation: Conversation,
  keyword: string,
  contentTypes: number[] | undefined,
  desc: boolean,
  limit: number,
  offset: number,
) =>
  messages(client.searchMessageByTypes(text(conversation), keyword, contentTypes || [], desc, limit, offset))
/** A time of 0 is no bound. */
export const searchMessageByTypesAndTimes = (
  conversation: Conversation,
  keyword: string,
  contentTypes: number[] | undefined,
  startTime: Long,
  endTime: Long,
  desc: boolean,
  limit: number,
  offset: number,
) =>
  messages(
    client.searchMessageByTypesAndTimes(
      text(conversation),
      keyword,
      contentTypes || [],
      uid(startTime),
      uid(endTime),
      desc,
      limit,
      offset,
    ),
  )
export const searchMessageEx2 = (
  conversationTypes: number[],
  lines: number[],
  contentTypes: number[] | undefined,
  keyword: string,
  fromIndex: number,
  desc: boolean,
  count: number,
) =>
  messages(
    client.searchMessageEx2(conversationTypes, lines, contentTypes || [], keyword, fromIndex, desc, count),
  )

// Changing and inserting

/** Changes a message for everybody (`distribute`) and on this phone (`updateLocal`). */
export const updateRemoteMessageContent = (
  messageUid: Long,
  messageContent: MessageContent,
  distribute: boolean,
  updateLocal: boolean,
  ...done: Answers
) =>
  client.updateRemoteMessageContent(
    uid(messageUid),
    payload(messageContent),
    distribute,
    updateLocal,
    ...answers(...done),
  )
export const updateMessageContent = (messageId: number, messageContent: MessageContent) =>
  client.updateMessage(messageId, payload(messageContent))
export const updateMessageStatus = (messageId: number, status: number) =>
  client.updateMessageStatus(messageId, status)
export const setMediaMessagePlayed = (messageId: number) => client.setMediaMessagePlayed(messageId)
export const setMessageLocalExtra = (messageId: number, extra: string) =>
  client.setMessageLocalExtra(messageId, extra)
/** Keeps a message on this phone that nobody sends, and gives it back as stored. */
export const insertMessage = (
  conversation: Conversation,
  messageContent: MessageContent,
  status: number,
  notify = false,
  serverTime = 0,
) =>
  message(
    client.insertMessage(
      text(conversation),
      connected.userId,
      payload(messageContent),
      status,
      notify,
      serverTime,
    ),
  )
