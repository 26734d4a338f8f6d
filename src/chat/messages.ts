import { MessageStatus } from '@/vesk/codes'
import { CompositeMessageContent } from '@/vesk/contents/CompositeMessageContent'
import { type Conversation, ConversationType } from '@/vesk/conversation'
import { eventEmitter, EventType } from '@/vesk/events'
import { type Long, numberValue } from '@/vesk/long'
import type { Message } from '@/vesk/Message'
import { untilDeparture } from '@/vesk/operations/helpers'
import { VeskManager } from '@/vesk/VeskManager'
import { timeFormat } from './display'
import { getUser } from './names'
import { withChanges, type ShownMessage, state } from './state'

const { conversation, pick } = state

/** A message that comes this much later than the one before begins a new block. */
const blockPause = 300_000
const pageSize = 20
/** So far back the newest messages are read to find those that are shown. */
const longestGap = 1500

/** One that isn't kept on the phone is a passing signal. */
export const _isDisplayMessage = ({ messageId }: Message) => messageId !== 0

/** The message with what the screens show beside it. The client goes on changing its own, so this is a copy. */
export function _patchMessage(message: Message, previousTimestamp: Long = 0): ShownMessage {
  const { type, target } = message.conversation
  const timestamp = numberValue(message.timestamp)
  const previous = numberValue(previousTimestamp)
  const { messageContent } = message
  return withChanges(message as ShownMessage, {
    messageContent:
      messageContent instanceof CompositeMessageContent
        ? _patchCompositeMessageContent(messageContent)
        : messageContent,
    _from: getUser(message.from, type === ConversationType.Group ? target : ''),
    _showTime: previous > 0 && timestamp - previous > blockPause,
    _timeStr: timeFormat(timestamp),
  })
}

export const _patchCompositeMessageContent = (content: CompositeMessageContent): CompositeMessageContent =>
  withChanges(content, { messages: content.messages.map(message => _patchMessage(message)) })

/** Each begins a block by its distance from the one before. */
const patchAll = (messages: Message[]) =>
  messages.map((message, index) => _patchMessage(message, messages[index - 1]?.timestamp))

/** Unsent messages have no uid yet: all of them say −1. */
const idsOf = ({ messageId, messageUid }: Message) =>
  messageUid > 0n ? [messageId, messageUid] : [messageId]
/** Messages within a forwarded chat history have no id on this phone. */
const isSame = (one: Message, other: Message) =>
  one === other ||
  (one.messageId === other.messageId && one.messageId > 0) ||
  (one.messageUid === other.messageUid && one.messageUid > 0n)

const contentKeys = [
  'type',
  'searchableContent',
  'content',
  'binaryContent',
  'localMediaPath',
  'remoteMediaUrl',
] as const

/** Whether a message still looks as it does on the screen. */
export const isUnchanged = (one?: ShownMessage, other?: ShownMessage) =>
  one === other ||
  Boolean(
    one &&
    other &&
    one.messageId === other.messageId &&
    one.messageUid === other.messageUid &&
    one.status === other.status &&
    one.timestamp === other.timestamp &&
    one.localExtra === other.localExtra &&
    one._from === other._from &&
    one._timeStr === other._timeStr &&
    contentKeys.every(key => one.content[key] === other.content[key]),
  )

/** What waits to be sent stands at the end, whatever comes meanwhile; the others stand by time. */
function isLater(one: Message, other: Message) {
  const waits = one.status === MessageStatus.Sending
  if (waits !== (other.status === MessageStatus.Sending)) return waits
  return !waits && one.timestamp > other.timestamp
}

function show(messages: ShownMessage[]) {
  conversation.currentConversationMessageList = messages
  conversation.currentConversationOldestMessageId = messages[0]?.messageId ?? 0
}

/** Up to here the server has been asked for older ones. */
function setOldestUid(messages: Message[]) {
  const oldest = messages.find(({ messageUid }) => messageUid > 0n)
  if (oldest) conversation.currentConversationOldestMessageUid = oldest.messageUid
}

const findShown = (message: Message) =>
  conversation.currentConversationMessageList.findLastIndex(shown => isSame(shown, message))

function insert(before: ShownMessage[], message: Message) {
  let end = before.length
  while (end && isLater(before[end - 1]!, message)) end--
  const list = before.toSpliced(end, 0, _patchMessage(message, before[end - 1]?.timestamp))
  show(list)
  if (!conversation.currentConversationOldestMessageUid) setOldestUid(list)
}

/** The ids in the shown list: of hundreds of messages at once, each would otherwise be compared with all others. */
const shownIds = new WeakMap<ShownMessage[], Set<number | bigint>>()

/** Shows a new message, once. */
export function addMessage(message: Message) {
  const before = conversation.currentConversationMessageList
  const known = shownIds.get(before) ?? new Set(before.flatMap(idsOf))
  const ids = idsOf(message)
  if (ids.some(id => known.has(id))) return
  insert(before, message)
  for (const id of ids) known.add(id)
  shownIds.delete(before)
  shownIds.set(conversation.currentConversationMessageList, known)
}

/** Shows what has become of a message, if it is there; one that was sent leaves those that still wait. */
export function replaceMessage(message: Message) {
  const index = findShown(message)
  if (index < 0) return
  const list = [...conversation.currentConversationMessageList]
  const known = list[index]!
  if (isLater(known, message)) {
    list.splice(index, 1)
    insert(list, message)
  } else {
    list[index] = withChanges(_patchMessage(message), { _showTime: known._showTime })
    show(list)
  }
}

/** Takes messages off the screen, and out of what the user was about to do with them. */
export function dropMessages(isGone: (message: Message) => boolean) {
  show(conversation.currentConversationMessageList.filter(message => !isGone(message)))
  releaseMessages(isGone)
}

/** A message that was recalled or deleted can't be quoted, chosen or heard any more. */
export function releaseMessages(isGone: (message: Message) => boolean) {
  const { quotedMessage, currentVoiceMessage } = conversation
  if (quotedMessage && isGone(quotedMessage)) conversation.quotedMessage = null
  if (currentVoiceMessage && isGone(currentVoiceMessage)) conversation.currentVoiceMessage = null
  if (pick.messages.some(isGone)) pick.messages = pick.messages.filter(message => !isGone(message))
}

/**
 * Reads the newest messages of the open conversation again. They take the place of those that are shown at the end, so
 * that older ones, which somebody may be reading, stay.
 */
export function _loadCurrentConversationMessages() {
  const info = conversation.currentConversationInfo
  if (!info) return
  const shown = conversation.currentConversationMessageList
  const read = (count: number) => VeskManager.getMessages(info.conversation, 0, true, count)
  const has = (list: Message[], message?: Message) =>
    Boolean(message && list.some(one => isSame(one, message)))
  /** Whether a page goes on from what is shown without a gap: it begins there, or reaches behind it. */
  const meets = (page: Message[]) => has(shown, page[0]) || has(page, shown[0])
  let newest = read(pageSize)
  if (shown.length && newest.length === pageSize && !meets(newest)) {
    const longer = read(longestGap)
    if (meets(longer)) newest = longer.slice(longer.findIndex(message => has(shown, message)))
  }
  const fresh = patchAll(newest)
  const older = meets(fresh) ? olderThan(fresh[0]!, fresh, shown) : []
  const last = older.at(-1)
  if (last) fresh[0] = _patchMessage(newest[0]!, last.timestamp)
  const list = [...older, ...fresh.map(message => keepUnchanged(message, shown))]
  show(list)
  if (!older.length) {
    conversation.currentConversationOldestMessageUid = 0n
    setOldestUid(list)
  }
}

const olderThan = (first: Message, fresh: Message[], shown: ShownMessage[]) =>
  shown.filter(
    message => message.timestamp <= first.timestamp && !fresh.some(other => isSame(other, message)),
  )

/** A row whose record is the same isn't rendered again. */
function keepUnchanged(message: ShownMessage, shown: ShownMessage[]) {
  const known = shown.find(one => isSame(one, message))
  if (!known) return message
  if (isUnchanged(known, message)) return known
  return withChanges(message, { _showTime: known._showTime })
}

/** Puts a page of older messages before those that are shown; answers whether there was a new one among them. */
export function _onloadConversationMessages(where: Conversation, messages: Message[]) {
  if (!where.equal(conversation.currentConversationInfo?.conversation)) return false
  setOldestUid(messages)
  const shown = conversation.currentConversationMessageList
  const added = messages.filter(message => _isDisplayMessage(message) && findShown(message) < 0)
  // The oldest one so far learns only now whether it begins a block.
  if (added.length) show([...patchAll([...added, ...shown.slice(0, 1)]), ...shown.slice(1)])
  return added.length > 0
}

/** How long the sign stays that something is loading; shorter ones flicker. */
export const loadingPause = 200

/** Reads a page of messages without showing it. */
export function getMessages(
  where: Conversation,
  fromMessageId = 0,
  before = true,
  _withUser = '',
  callback?: (messages: ShownMessage[]) => void,
) {
  const messages = VeskManager.getMessages(where, fromMessageId, before).map(message =>
    _patchMessage(message),
  )
  const answer = untilDeparture(() => callback?.(messages))
  if (messages.length) setTimeout(answer, loadingPause)
  else answer()
}

export function getMessageById(messageId: number) {
  const message = VeskManager.getMessageById(messageId)
  return message && _patchMessage(message)
}

export function getMessageByUid(messageUid: Long) {
  const message = VeskManager.getMessageByUid(messageUid)
  return message && _patchMessage(message)
}

// What the user does with messages

/** Begins or ends the choice of several messages, if need be with the first of them. */
export function toggleMessageMultiSelection(message?: ShownMessage) {
  conversation.enableMessageMultiSelection = !conversation.enableMessageMultiSelection
  pick.messages = conversation.enableMessageMultiSelection && message ? [message] : []
}

export function selectOrDeselectMessage(message: ShownMessage) {
  const others = pick.messages.filter(({ messageId }) => messageId !== message.messageId)
  pick.messages = others.length < pick.messages.length ? others : [...others, message]
}

/** Deletes a message on this phone, and takes it off the screen. */
export function deleteMessage(messageId: number) {
  VeskManager.deleteMessage(messageId)
  // Until its first connection, as after a reload offline, the library doesn't tell of it.
  if (!VeskManager.isLogin()) eventEmitter.emit(EventType.DeleteMessage, messageId)
}

export function deleteSelectedMessages() {
  const chosen = pick.messages.toSorted((one, other) => one.messageId - other.messageId)
  conversation.enableMessageMultiSelection = false
  pick.messages = []
  for (const { messageId } of chosen) deleteMessage(messageId)
}

export function quoteMessage(message: ShownMessage | null) {
  conversation.quotedMessage = message
}

/** The record of a message changes whenever the list is read again. */
export const isPlaying = (message: Message) =>
  Boolean(conversation.currentVoiceMessage && isSame(conversation.currentVoiceMessage, message))

/** One voice message is heard at a time; null ends it. */
export function playVoice(message: ShownMessage | null) {
  conversation.currentVoiceMessage = message
}

export function setShouldAutoScrollToBottom(should: boolean) {
  conversation.shouldAutoScrollToBottom = should
}

// Files that are being downloaded

export function addDownloadingMessage(messageId: number) {
  const download = { messageId, receivedBytes: 0, totalBytes: Number.MAX_SAFE_INTEGER }
  conversation.downloadingMessages = [...conversation.downloadingMessages, download]
}
export const getDownloadingMessageStatus = (messageId: number) =>
  conversation.downloadingMessages.find(download => download.messageId === messageId)
export const isDownloadingMessage = (messageId: number) => Boolean(getDownloadingMessageStatus(messageId))
