import type {
  ClientEvent,
  ClientEvents,
  MessageRecord,
  OnlineStateRecord,
  TimeEntry,
} from '../client/ChatClient'
import { client } from '../client/client'
import { ConnectionStatus } from '../codes'
import { MarkUnreadMessageContent } from '../contents/signals'
import { toConversation } from '../conversation'
import { eventEmitter, EventType } from '../events'
import { fromJson, type Json } from '../json'
import { longValue } from '../long'
import { Message } from '../Message'
import { ReadEntry } from '../models/conversations'
import { GroupMember } from '../models/GroupMember'
import { GroupInfo } from '../models/groups'
import { UserInfo, UserOnlineState } from '../models/users'
import { connected, getChannelInfo } from '../people'
import { items, list, messages, text, uid } from './helpers'

const { ConnectionStatusConnected, ConnectionStatusReceiveing } = ConnectionStatus

/** What the client has told about the connection. */
export const connection = {
  status: 0,
  /** There has been a connection since the app started; signing out doesn't change that. */
  isLogined: false,
  /** What comes before the first connection is up to date is read from the phone in one go, not announced. */
  firstSync: true,
  /** The user has signed out, and nobody has come after him. */
  hasLeft: false,
}

/** Times by user id. */
export const toTimes = (entries: Json<TimeEntry[] | null>) =>
  new Map(items(entries).map(({ key, value }) => [key, value]))

export const toOnlineStates = (states: Json<OnlineStateRecord[]>) =>
  items(states).map(({ userId, customState = 0, customText = '', states, clientStates }) =>
    Object.assign(new UserOnlineState(), {
      userId,
      customState: { state: customState, text: customText },
      clientStates: (states ?? clientStates ?? []).map(({ state, platform, lastSeen }) => ({
        state,
        platform,
        lastSeen: longValue(lastSeen),
      })),
    }),
  )

/** The user has marked a conversation unread on another device. */
function markUnread({ from, conversation, messageContent }: Message) {
  if (!(messageContent instanceof MarkUnreadMessageContent) || from !== connected.userId) return
  const { messageUid, timestamp } = messageContent
  client.setLastReceivedMessageUnRead(text(conversation), uid(messageUid), uid(timestamp))
}

type Handlers = { [Name in keyof ClientEvents]?: (...values: ClientEvents[Name]) => void }

function tellChange(json: Json<MessageRecord>, errorCode?: number) {
  const message = Message.fromProtoMessage(fromJson(json))
  if (message) eventEmitter.emit(EventType.MessageStatusUpdate, message, errorCode)
}
const onMessageChange = (json: Json<MessageRecord>) => tellChange(json)

const handlers: Handlers = {
  onConnectionStatusChange(value) {
    const status = Number(value)
    if (status === ConnectionStatusConnected) connection.isLogined = true
    connection.status = status
    eventEmitter.emit(EventType.ConnectionStatusChanged, status)
  },
  onConnectToServer: host => eventEmitter.emit(EventType.ConnectToServer, host),
  onConferenceEvent: event => eventEmitter.emit(EventType.ConferenceEvent, event),
  onUserOnlineEvent: states => eventEmitter.emit(EventType.UserOnlineEvent, toOnlineStates(states)),
  onSendSuccess: onMessageChange,
  onSendFail: tellChange,
  onMediaUpload: onMessageChange,
  onMessageUpdate: onMessageChange,
}

/** These are of use only after there has been a connection. */
const loginedHandlers: Handlers = {
  onReceiveMessage(batch, hasMore) {
    if (connection.status === ConnectionStatusReceiveing && connection.firstSync) return
    if (connection.status === ConnectionStatusConnected) connection.firstSync = false
    for (const message of messages(batch)) {
      markUnread(message)
      eventEmitter.emit(EventType.ReceiveMessage, message, hasMore)
    }
  },
  onRecallMessage: (operatorId, messageUid) =>
    eventEmitter.emit(EventType.RecallMessage, operatorId, longValue(messageUid)),
  onDeleteMessage: messageUid => eventEmitter.emit(EventType.MessageDeleted, longValue(messageUid)),
  onMessageDelivered: entries => eventEmitter.emit(EventType.MessageReceived, toTimes(entries)),
  onMessageRead: entries =>
    eventEmitter.emit(
      EventType.MessageRead,
      items(entries).map(({ userId, readDt, conversation, ...place }) =>
        Object.assign(new ReadEntry(), {
          userId,
          readTime: readDt,
          conversation: toConversation(conversation ?? (place as Required<typeof place>)),
        }),
      ),
    ),
  onUserInfoUpdate: users => eventEmitter.emit(EventType.UserInfosUpdate, list(UserInfo, users)),
  onFriendListUpdate: userIds => eventEmitter.emit(EventType.FriendListUpdate, items(userIds)),
  onFriendRequestUpdate: (requests = '[]') =>
    eventEmitter.emit(EventType.FriendRequestUpdate, items(requests)),
  onGroupInfoUpdate: groups => eventEmitter.emit(EventType.GroupInfosUpdate, list(GroupInfo, groups)),
  onGroupMembersUpdate: (groupId, members) =>
    eventEmitter.emit(EventType.GroupMembersUpdate, groupId, list(GroupMember, members)),
  onChannelInfoUpdate: channelIds =>
    eventEmitter.emit(
      EventType.ChannelInfosUpdate,
      items(channelIds).map(id => getChannelInfo(id)),
    ),
  onSettingUpdate: () => eventEmitter.emit(EventType.SettingUpdate),
}

/** Turns what the client reports into our own events. */
export function handleNativeEvent({ args: [name, ...values] }: { args: ClientEvent }) {
  // The client may still be busy with the messages of somebody who has signed out.
  if (connection.hasLeft && name !== 'onConnectionStatusChange') return
  const handler = handlers[name] ?? (connection.isLogined ? loginedHandlers[name] : undefined)
  ;(handler as ((...values: unknown[]) => void) | undefined)?.(...values)
}
