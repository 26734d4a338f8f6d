import { watchAppLifecycle } from '@/platform/appLifecycle'
import { useLoginStore } from '@/store/modules/loginStore'
import { ConnectionStatus, MessageContentType } from '@/vesk/codes'
import {
  DismissGroupNotification,
  KickoffGroupMemberNotification,
  KickoffGroupMemberVisiableNotification,
  QuitGroupNotification,
  QuitGroupVisiableNotification,
} from '@/vesk/contents/groupNotifications'
import { ConversationType } from '@/vesk/conversation'
import { eventEmitter, EventType, type EventValues } from '@/vesk/events'
import type { Message } from '@/vesk/Message'
import { untilDeparture } from '@/vesk/operations/helpers'
import { VeskManager } from '@/vesk/VeskManager'
import {
  _loadFavContactList,
  _loadFavGroupList,
  _loadFriendList,
  _loadFriendRequest,
  _loadSelfUserInfo,
} from './contacts'
import {
  _loadDefaultConversationList,
  isMention,
  isOpen,
  keepOnlineStates,
  notify,
  openAwaited,
  readReceipts,
  setCurrentConversationInfo,
  showTyping,
} from './conversations'
import { tellFailure } from './failures'
import { cancelUploads } from './files'
import { _loadUserLocalSettings } from './localSettings'
import {
  _isDisplayMessage,
  _loadCurrentConversationMessages,
  addMessage,
  dropMessages,
  getMessageByUid,
  releaseMessages,
  replaceMessage,
} from './messages'
import { forgetChannels, forgetEverybody, forgetGroups, forgetMembers, forgetUsers, getUser } from './names'
import { loadPinyin } from './pinyin'
import { forgetPortraits } from './portraits'
import { emptyContact, emptyConversation, emptyMisc, emptyPick, emptySearch, state } from './state'

/** What can be read again from the phone, in the order in which it is. */
const loads = {
  favGroups: _loadFavGroupList,
  friends: _loadFriendList,
  favContacts: _loadFavContactList,
  requests: _loadFriendRequest,
  self: _loadSelfUserInfo,
  conversations: _loadDefaultConversationList,
  messages: _loadCurrentConversationMessages,
}
type Part = keyof typeof loads
const parts = Object.keys(loads) as Part[]

const due = new Set<Part>()

/** A part that can't be read doesn't keep the others from loading. */
function load(part: Part) {
  try {
    loads[part]()
  } catch (error) {
    console.error(`chat: ${part}`, error)
  }
}

/** Reads parts again once the events of this turn are handled, so that a burst of messages reads them once. */
function reload(...changed: Part[]) {
  if (!due.size)
    queueMicrotask(() => {
      for (const part of parts) if (due.delete(part)) load(part)
    })
  for (const part of changed) due.add(part)
}

function _loadDefaultData() {
  forgetEverybody()
  due.clear()
  for (const part of parts) if (part !== 'friends' && part !== 'messages') load(part)
  // Thousands of friends and all conversations at once would freeze the page that somebody is looking at.
  setTimeout(untilDeparture(() => load('friends')))
  _loadUserLocalSettings()
  state.conversation.isMessageReceiptEnable =
    Boolean(VeskManager.isReceiptEnabled()) && Boolean(VeskManager.isUserReceiptEnabled())
  load('messages')
  readReceipts()
}

/** Nothing of somebody who has signed out stays. */
function reset() {
  due.clear()
  cancelUploads()
  setCurrentConversationInfo(null)
  forgetEverybody()
  forgetPortraits()
  const { isAppHidden } = state.misc
  Object.assign(state.conversation, emptyConversation())
  useLoginStore().setChatMesgCount(0)
  Object.assign(state.contact, emptyContact())
  Object.assign(state.search, emptySearch())
  Object.assign(state.pick, emptyPick())
  Object.assign(state.misc, emptyMisc(), { isAppHidden })
}

const { ConnectionStatusConnected, ConnectionStatusLogout, ConnectionStatusReceiveing } = ConnectionStatus

function follow(status: number) {
  state.misc.connectionStatus = status
  if (status === ConnectionStatusLogout) return reset()
  if (status === ConnectionStatusConnected) {
    _loadDefaultData()
    void loadPinyin(untilDeparture(() => reload('friends', 'favContacts')))
  } else if (!state.conversation.conversationInfoList.length) {
    // What the phone has stored can be read before there is a connection.
    reload('conversations')
  }
  openAwaited()
}

/** Whether the user is no longer in the group. */
function endsMembership({ messageContent }: Message) {
  const userId = VeskManager.getUserId()
  if (
    messageContent instanceof KickoffGroupMemberNotification ||
    messageContent instanceof KickoffGroupMemberVisiableNotification
  )
    return Boolean(messageContent.kickedMembers?.includes(userId))
  if (
    messageContent instanceof QuitGroupNotification ||
    messageContent instanceof QuitGroupVisiableNotification
  )
    return messageContent.operator === userId
  return messageContent instanceof DismissGroupNotification
}

/** Takes a message into the open conversation; answers false where it has ended the conversation. */
function receive(message: Message) {
  const { conversation, from, messageContent } = message
  if (conversation.type === ConversationType.Group && endsMembership(message)) {
    setCurrentConversationInfo(null)
    return false
  }
  const isTyping = messageContent.type === MessageContentType.Typing
  const groupId = conversation.type === ConversationType.Group ? conversation.target : ''
  showTyping(isTyping ? getUser(from, groupId) : null)
  const isRecall = messageContent.type === MessageContentType.RecallMessage_Notification
  if (!isTyping && !isRecall && _isDisplayMessage(message)) addMessage(message)
  return true
}

/** Messages of which a notification has told while the app is out of sight: the client may raise one twice. */
const notified = new Set<bigint>()

type Handlers = { [Name in keyof EventValues]?: (...values: EventValues[Name]) => void }

const handlers: Handlers = {
  [EventType.ConnectionStatusChanged]: follow,
  [EventType.UserInfosUpdate](users) {
    forgetUsers(users)
    reload('conversations', 'messages', 'friends', 'requests', 'self')
  },
  [EventType.SettingUpdate]: () => reload('conversations', 'favContacts', 'favGroups'),
  [EventType.FriendRequestUpdate]: () => reload('requests'),
  [EventType.FriendListUpdate]() {
    forgetUsers()
    reload('friends', 'requests', 'favContacts', 'conversations', 'messages')
  },
  [EventType.GroupInfosUpdate](groups) {
    forgetGroups(groups.map(({ target }) => target))
    reload('conversations', 'favGroups')
  },
  [EventType.GroupMembersUpdate](groupId) {
    // Its picture shows its members.
    forgetGroups([groupId])
    forgetMembers(groupId)
    reload('conversations', 'messages')
  },
  [EventType.ChannelInfosUpdate]() {
    forgetChannels()
    reload('conversations')
  },
  [EventType.ConversationInfoUpdate](info) {
    reload('conversations')
    if (isOpen(info.conversation)) reload('messages')
  },
  [EventType.ReceiveMessage](message, hasMore) {
    // What was missed offline is read in one go as soon as the client is up to date.
    if (state.misc.connectionStatus === ConnectionStatusReceiveing) return
    if (!hasMore) reload('conversations')
    if (isOpen(message.conversation) && !receive(message)) return
    const { isAppHidden, enableNotification } = state.misc
    const isWanted = enableNotification || isMention(message)
    if (!isAppHidden || !isWanted || message.conversation.type === ConversationType.ChatRoom) return
    if (!notified.has(message.messageUid)) notify(message)
    notified.add(message.messageUid)
  },
  [EventType.SendMessage](message) {
    if (!_isDisplayMessage(message)) return
    reload('conversations')
    if (isOpen(message.conversation)) addMessage(message)
  },
  [EventType.MessageStatusUpdate](message, errorCode) {
    if (!_isDisplayMessage(message)) return
    if (errorCode !== undefined) tellFailure(message, errorCode)
    reload('conversations')
    if (isOpen(message.conversation)) replaceMessage(message)
  },
  [EventType.RecallMessage](_operatorId, messageUid) {
    reload('conversations')
    releaseMessages(message => message.messageUid === messageUid)
    const recalled = getMessageByUid(messageUid)
    if (recalled && isOpen(recalled.conversation)) replaceMessage(recalled)
  },
  [EventType.MessageDeleted](messageUid) {
    reload('conversations')
    dropMessages(message => message.messageUid === messageUid)
  },
  [EventType.DeleteMessage](messageId) {
    reload('conversations')
    dropMessages(message => message.messageId === messageId)
  },
  [EventType.UserOnlineEvent](states) {
    keepOnlineStates(states)
    reload('friends')
  },
  [EventType.MessageReceived]: readReceipts,
  [EventType.MessageRead]: readReceipts,
}

/** Called once, when the library has its client. */
export function init() {
  for (const [name, handler] of Object.entries(handlers))
    eventEmitter.on(name as keyof EventValues, handler as () => void)
  watchAppLifecycle({
    show() {
      state.misc.isAppHidden = false
      notified.clear()
      // What was written today may be of yesterday now.
      reload('conversations', 'messages')
    },
    hide: () => (state.misc.isAppHidden = true),
  })
  if (VeskManager.getConnectionStatus() === ConnectionStatusConnected) follow(ConnectionStatusConnected)
}
