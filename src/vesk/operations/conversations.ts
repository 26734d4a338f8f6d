/*
 * Reads and changes the conversations that the client keeps. A conversation crosses to it as text,
 * and its records come back as models. Many of the changes end with `told`, which makes others
 * read the conversation again, so it has to come after the client's call: before it, they would
 * read the old state. Where the client answers through callbacks, `told` waits for the success.
 */
import { client } from '../client/client'
import type { Conversation } from '../conversation'
import { ConversationInfo, ConversationSearchResult, UnreadCount } from '../models/conversations'
import { type Answers, answers, getConversationInfo, items, one, text, told } from './helpers'
import { toTimes } from './nativeEvents'

export { getConversationInfo } from './helpers'

/** Types and lines choose the conversations. */
export const getConversationList = (types: number[], lines: number[]) =>
  items(client.getConversationInfos(types, lines)).map(ConversationInfo.protoConversationToConversationInfo)
export const searchConversation = (keyword: string, types = [0, 1, 2], lines = [0, 1, 2]) =>
  items(client.searchConversation(keyword, types, lines)).map(
    ConversationSearchResult.fromProtoConversationSearchResult,
  )
export const removeConversation = (conversation: Conversation, clearMsg = false) =>
  client.removeConversation(text(conversation), clearMsg)

/** The answers of a change after which everybody reads the conversation again. */
const toldAnswers = (conversation: Conversation, [success, fail]: Answers) =>
  answers(() => {
    // Others are told before the caller's own `success` runs, and also when the caller gave none.
    // A failure goes straight to `fail` and tells nobody, as nothing has changed.
    told(conversation)
    success?.()
  }, fail)

/**
 * `done` is the pair of success and failure, in this order; both may be left out.
 */
export const setConversationTop = (conversation: Conversation, top: boolean, ...done: Answers) =>
  client.setConversationTop(text(conversation), top, ...toldAnswers(conversation, done))
export const setConversationSlient = (conversation: Conversation, silent: boolean, ...done: Answers) =>
  client.setConversationSlient(text(conversation), silent, ...toldAnswers(conversation, done))

/**
 * Without a draft it clears the one that is there.
 */
export function setConversationDraft(conversation: Conversation, draft = '') {
  // An unchanged draft is neither written nor told, which spares all readers a needless round.
  // Clearing a draft that is already empty ends here.
  if (getConversationInfo(conversation).draft === draft) return
  client.setConversationDraft(text(conversation), draft)
  told(conversation)
}

/** Puts a conversation that isn't there yet into the list. */
export function setConversationTimestamp(conversation: Conversation, timestamp: number) {
  // The time crosses as decimal text: 1550849394256 becomes "1550849394256".
  client.setConversationTimestamp(text(conversation), String(timestamp))
  told(conversation)
}

export const getUnreadCount = (types = [0, 1, 2], lines = [0]) =>
  one(UnreadCount, client.getUnreadCount(types, lines))
export const getConversationUnreadCount = (conversation: Conversation) =>
  one(UnreadCount, client.getConversationUnreadCount(text(conversation)))

export function clearConversationUnreadStatus(conversation: Conversation) {
  client.clearUnreadStatus(text(conversation))
  told(conversation)
}

/** Answers whether there was a message to mark. */
export function markConversationAsUnread(conversation: Conversation, _syncToOtherClient?: boolean) {
  // `_syncToOtherClient` has no effect; callers may leave it out.
  const isMarked = client.setLastReceivedMessageUnRead(text(conversation), '0', '0')
  // Where nothing was marked the conversation is as before, so nobody has to read it again.
  if (isMarked) told(conversation)
  return isMarked
}

export const clearAllUnreadStatus = () => client.clearAllUnreadStatus()
export const getConversationFirstUnreadMessageId = (conversation: Conversation) =>
  client.getConversationFirstUnreadMessageId(text(conversation))

/** Until when each user has read here, by user id; and until when messages have reached him. */
export const getConversationRead = (conversation: Conversation) =>
  toTimes(client.getConversationRead(text(conversation)))
/**
 * Has the same form as `getConversationRead`: times by user id.
 */
export const getConversationDelivery = (conversation: Conversation) =>
  toTimes(client.getMessageDelivery(text(conversation)))

/** On this phone only. */
export function clearMessages(conversation: Conversation) {
  client.clearMessages(text(conversation))
  told(conversation)
}

/** Clears what was written before a time in milliseconds. */
export function clearMessagesByTime(conversation: Conversation, before: string) {
  client.clearMessagesByTime(text(conversation), before)
  told(conversation)
}

/**
 * Unlike `clearMessages` it doesn't call `told`; the caller learns of the end through `done`.
 */
export const clearRemoteConversationMessages = (conversation: Conversation, ...done: Answers) =>
  client.clearRemoteConversationMessages(text(conversation), ...answers(...done))
