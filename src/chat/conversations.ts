import { shallowRef } from 'vue'
import { showWork } from '@/runtime'
import { useLoginStore } from '@/store/modules/loginStore'
import { client } from '@/vesk/client/client'
import { MessageStatus, PersistFlag } from '@/vesk/codes'
import { Conversation, ConversationType } from '@/vesk/conversation'
import type { Message } from '@/vesk/Message'
import { ConversationInfo, type UnreadCount } from '@/vesk/models/conversations'
import type { UserOnlineState } from '@/vesk/models/users'
import { untilDeparture } from '@/vesk/operations/helpers'
import { MessageConfig } from '@/vesk/registry'
import { VeskManager } from '@/vesk/VeskManager'
import { dateFormat } from './display'
import { _loadCurrentConversationMessages, _patchMessage, isUnchanged } from './messages'
import { getTarget, getUsers, hasLeft, setGroupPortrait } from './names'
import { getConversationPortrait } from './portraits'
import { emptyConversation, type ShownConversation, state, withChanges } from './state'
import { untilAnswered } from './untilAnswered'

const { conversation: shown, misc, pick } = state
const { Single, Group, Channel } = ConversationType

/** In seconds. */
const watchDuration = 1000
const typingLasts = 3000

// The list

export const _loadDefaultConversationList = () => _loadConversationList()

export function _loadConversationList(types: number[] = [Single, Group, Channel], lines = [0]) {
  if (!client.getUserId()) return
  const infos = VeskManager.getConversationList(types, lines)
  // Fills the cache of names with one call to the client.
  getUsers(infos.flatMap(({ conversation: { type, target } }) => (type === Single ? target : [])))
  const known = new Map(shown.conversationInfoList.map(info => [info.conversation.key, info]))
  const list = infos.map(info => {
    const fresh = _patchConversationInfo(info)
    const old = known.get(info.conversation.key)
    // A row whose record is the same isn't rendered again.
    return old && isSameRow(old, fresh) ? old : fresh
  })
  const open = list.find(({ conversation }) => isOpen(conversation))
  if (open) showCurrent(open)
  shown.unreadCount = list.reduce((total, { _unread = 0 }) => total + _unread, 0)
  shown.conversationInfoList = list
  const login = useLoginStore()
  if (login.unReadChatMesgCount !== shown.unreadCount) login.setChatMesgCount(shown.unreadCount)
  void drawPortraits(list)
}

/** Whether something that the user has written still waits on this phone: it stands last in its conversation. */
export const hasUnsent = () =>
  shown.conversationInfoList.some(({ lastMessage }) => lastMessage?.status === MessageStatus.Sending)

type Place = Pick<Conversation, 'type' | 'target' | 'line'>

export const isOpen = (conversation: Place) =>
  Boolean(shown.currentConversationInfo?.conversation.equal(conversation))

const findInfo = (conversation: Place) =>
  shown.conversationInfoList.find(info => info.conversation.equal(conversation))

const isSameRow = (one: ShownConversation, other: ShownConversation) =>
  ConversationInfo.equals(one, other) &&
  one.isTop === other.isTop &&
  one.isSilent === other.isSilent &&
  one._timeStr === other._timeStr &&
  one.conversation._target === other.conversation._target &&
  isUnchanged(one.lastMessage, other.lastMessage)

const countUnread = ({ unread = 0, unreadMention = 0, unreadMentionAll = 0 }: Partial<UnreadCount> = {}) =>
  unread + unreadMention + unreadMentionAll

/** Adds what the screens show to a record that was just read. */
export function _patchConversationInfo(info: ConversationInfo, patchLastMessage = true): ShownConversation {
  const { conversation, lastMessage, timestamp, unreadCount } = info
  return Object.assign(info, {
    conversation: Object.assign(conversation, { _target: getTarget(conversation) }),
    lastMessage: patchLastMessage && lastMessage ? _patchMessage(lastMessage) : (lastMessage as undefined),
    _timeStr: timestamp > 0 ? dateFormat(Number(timestamp)) : '',
    _unread: unreadCount && countUnread(unreadCount),
  })
}

export const getConversationInfo = (conversation: Conversation) =>
  _patchConversationInfo(VeskManager.getConversationInfo(conversation), false)

/** Groups whose picture was made, or can't be. */
const drawn = new WeakSet<object>()

/** Makes pictures for groups that have none of their own, one after the other, and shows them together. */
async function drawPortraits(list: ShownConversation[]) {
  const due = list.filter(({ conversation: { type, _target } }) => {
    const isOwn = _target?.portrait && !_target.portrait.startsWith('data:')
    return type === Group && _target && !isOwn && !drawn.has(_target)
  })
  if (!due.length) return
  const portraits = new Map<string, string>()
  const finish = untilDeparture(() => {
    for (const [groupId, portrait] of portraits) drawn.add(setGroupPortrait(groupId, portrait))
    if (portraits.size) _loadDefaultConversationList()
  })
  for (const { conversation } of due) drawn.add(conversation._target!)
  for (const { conversation } of due) {
    const portrait = await getConversationPortrait(conversation).catch(() => undefined)
    if (portrait && portrait !== conversation._target!.portrait) portraits.set(conversation.target, portrait)
  }
  finish()
}

// The open conversation

/** One that was to be opened before the client knew who uses it, as after a reload. */
const awaited = shallowRef<Conversation>()

export const getAwaited = () => awaited.value

export function openAwaited() {
  if (awaited.value && client.getUserId()) setCurrentConversation(awaited.value)
}

/** Opens a conversation, which may be a new one. */
export function setCurrentConversation(place?: Place | null) {
  awaited.value = undefined
  if (!place || isOpen(place)) return
  const conversation = new Conversation(place.type, place.target, place.line)
  // After a reload a page may be there before the client.
  if (!client?.getUserId()) {
    awaited.value = conversation
    return
  }
  if (!findInfo(place)) _loadDefaultConversationList()
  if (!findInfo(conversation)) {
    VeskManager.setConversationTimestamp(conversation, Date.now())
    _loadDefaultConversationList()
  }
  setCurrentConversationInfo(findInfo(conversation) ?? getConversationInfo(conversation))
}

/** Opens the conversation of a record, or closes the open one. */
export function setCurrentConversationInfo(info: ShownConversation | null) {
  if (!info) return closeConversation()
  if (isOpen(info.conversation)) return
  closeConversation()
  const { conversation } = info
  showCurrent(info)
  if (
    conversation.type === Group ||
    (conversation.type === Single && !VeskManager.isMyFriend(conversation.target))
  )
    VeskManager.watchOnlineState(
      conversation.type,
      [conversation.target],
      watchDuration,
      keepOnlineStates,
      code => console.error('watchOnlineState error', code),
    )
  shown.shouldAutoScrollToBottom = true
  _loadCurrentConversationMessages()
  readReceipts()
  shown.quotedMessage = null
  shown.currentVoiceMessage = null
  pick.messages = []
}

function closeConversation() {
  awaited.value = undefined
  const info = shown.currentConversationInfo
  if (!info) return
  // Signing out has ended the watch.
  if (VeskManager.getUserId())
    VeskManager.unwatchOnlineState(info.conversation.type, [info.conversation.target])
  showTyping(null)
  const empty = emptyConversation()
  Object.assign(shown, {
    currentConversationInfo: null,
    shouldAutoScrollToBottom: false,
    currentConversationMessageList: empty.currentConversationMessageList,
    currentConversationOldestMessageId: empty.currentConversationOldestMessageId,
    currentConversationOldestMessageUid: empty.currentConversationOldestMessageUid,
    currentConversationDeliveries: null,
    currentConversationRead: null,
    enableMessageMultiSelection: false,
  })
}

function showCurrent(info: ShownConversation) {
  const { type, target } = info.conversation
  const _targetOnlineStateDesc = type === Single ? getUserOnlineState(target) : undefined
  const _hasLeft = type === Group && hasLeft(target)
  const current = shown.currentConversationInfo
  if (
    current?._targetOnlineStateDesc === _targetOnlineStateDesc &&
    current?._hasLeft === _hasLeft &&
    isSameRow(current, info)
  )
    return
  shown.currentConversationInfo = withChanges(info, { _targetOnlineStateDesc, _hasLeft })
}

/** Until when the others have got and read what was written here. */
export function readReceipts() {
  const info = shown.currentConversationInfo
  if (!info) return
  shown.currentConversationDeliveries = VeskManager.getConversationDelivery(info.conversation)
  shown.currentConversationRead = VeskManager.getConversationRead(info.conversation)
}

let typingTimer: ReturnType<typeof setTimeout> | undefined

/** Says for a moment who is typing. */
export function showTyping(user: typeof shown.inputtingUser) {
  clearTimeout(typingTimer)
  shown.inputtingUser = user
  if (user) typingTimer = setTimeout(() => (shown.inputtingUser = null), typingLasts)
}

// Who is online

export function keepOnlineStates(states: UserOnlineState[]) {
  misc.userOnlineStateMap = new Map([
    ...misc.userOnlineStateMap,
    ...states.map(one => [one.userId, one] as const),
  ])
  _patchCurrentConversationOnlineStatus()
}

export const getUserOnlineState = (userId: string) => misc.userOnlineStateMap.get(userId)?.desc() ?? ''

export function _patchCurrentConversationOnlineStatus() {
  if (shown.currentConversationInfo) showCurrent(shown.currentConversationInfo)
}

// What the user does with a conversation. The client tells of each change, and the list is read again then.

const logFailure = (name: string) => (code: number) => console.error(`${name} error`, code)

const setBy =
  (set: typeof VeskManager.setConversationTop, name: string) => (conversation: Conversation, on: boolean) =>
    showWork(() =>
      untilAnswered(name, '设置失败，请稍后重试', (...answers) => set(conversation, on, ...answers)),
    )

export const setConversationTop = setBy(VeskManager.setConversationTop, 'setConversationTop')
export const setConversationSilent = setBy(VeskManager.setConversationSlient, 'setConversationSilent')

/** Takes it out of the list until somebody writes again; its messages stay. */
export function removeConversation(conversation: Conversation) {
  VeskManager.removeConversation(conversation, false)
  if (isOpen(conversation)) closeConversation()
  _loadDefaultConversationList()
}

export function clearConversationUnreadStatus(conversation: Conversation) {
  if (countUnread(VeskManager.getConversationInfo(conversation).unreadCount))
    VeskManager.clearConversationUnreadStatus(conversation)
}

/** Closes the group's conversation, unless the user has gone on to another one. */
const closeGroup = (groupId: string) => () => {
  if (isOpen(new Conversation(Group, groupId))) closeConversation()
}

const leaveBy =
  (leave: typeof VeskManager.quitGroup, name: string) => (groupId: string, fail?: (code: number) => void) =>
    leave(groupId, [0], undefined, closeGroup(groupId), code => {
      logFailure(name)(code)
      fail?.(code)
    })

/** `fail` hears that the server has refused, or can't be reached. */
export const dismissGroup = leaveBy(VeskManager.dismissGroup, 'dismiss group')
export const quitGroup = leaveBy(VeskManager.quitGroup, 'quit group')

const mentions: number[] = [MessageStatus.Mentioned, MessageStatus.AllMentioned]
export const isMention = ({ status }: Message) => mentions.includes(status)

/** Tells of a message while the app is out of sight. */
export function notify(message: Message) {
  const { conversation, direction, messageContent } = message
  const flag = MessageConfig.getMessageContentPersitFlag(messageContent.type)
  if (!direction || flag !== PersistFlag.Persist_And_Count) return
  const mentioned = isMention(message)
  if (!mentioned && findInfo(conversation)?.isSilent) return
  const text = misc.enableNotificationMessageDetail ? messageContent.digest(message) : ''
  VeskManager.notify(mentioned ? '有人@你' : '新消息来了', text)
}
