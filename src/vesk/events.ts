import { EventEmitter } from 'eventemitter3'
import type { Fields } from './json'
import type { Message } from './Message'
import type { ChannelInfo } from './models/channels'
import type { ConversationInfo, ReadEntry } from './models/conversations'
import type { GroupMember } from './models/GroupMember'
import type { GroupInfo } from './models/groups'
import type { FriendRequest, UserInfo, UserOnlineState } from './models/users'

/** What the library announces. Three pairs look alike: see `EventValues`. */
export const EventType = {
  SendMessage: 'sendMsg',
  ReceiveMessage: 'receiveMsg',
  MessageReceived: 'msgReceived',
  MessageRead: 'msgRead',
  RecallMessage: 'recallMsg',
  MessageDeleted: 'msgDeleted',
  DeleteMessage: 'deleteMsg',
  MessageStatusUpdate: 'msgStatusUpdate',
  ConnectionStatusChanged: 'connectionStatusChanged',
  ConnectToServer: 'connectToServer',
  UserInfosUpdate: 'userInfosUpdate',
  ChannelInfosUpdate: 'channelInfosUpdate',
  GroupInfosUpdate: 'groupInfosUpdate',
  FriendListUpdate: 'friendListUpdate',
  FriendRequestUpdate: 'friendRequestUpdate',
  ConversationInfoUpdate: 'conversationInfoUpdate',
  SettingUpdate: 'settingUpdate',
  GroupMembersUpdate: 'groupMembersUpdate',
  ConferenceEvent: 'conferenceEvent',
  UserOnlineEvent: 'onlineEvent',
} as const

/** What the listeners of each event are handed. */
export interface EventValues {
  /** An own message is stored, and on its way. */
  [EventType.SendMessage]: [message: Message]
  /** An own message was sent, or failed, with one of `ErrorCode`; any message was changed. */
  [EventType.MessageStatusUpdate]: [message: Message, errorCode?: number]
  /** A message has come. `hasMore`: others follow at once. */
  [EventType.ReceiveMessage]: [message: Message, hasMore: boolean]
  /** Own messages have reached others: user id → time. */
  [EventType.MessageReceived]: [deliveries: Map<string, number>]
  [EventType.MessageRead]: [entries: ReadEntry[]]
  [EventType.RecallMessage]: [operatorId: string, messageUid: bigint]
  /** Deleted on the server, for everybody. */
  [EventType.MessageDeleted]: [messageUid: bigint]
  /** Deleted on this phone only. */
  [EventType.DeleteMessage]: [messageId: number]
  /** One of `ConnectionStatus`. */
  [EventType.ConnectionStatusChanged]: [status: number]
  [EventType.ConnectToServer]: [host: string]
  [EventType.UserInfosUpdate]: [users: UserInfo[]]
  [EventType.ChannelInfosUpdate]: [channels: ChannelInfo[]]
  [EventType.GroupInfosUpdate]: [groups: GroupInfo[]]
  [EventType.FriendListUpdate]: [userIds: string[]]
  [EventType.FriendRequestUpdate]: [requests: Fields<FriendRequest>[]]
  [EventType.ConversationInfoUpdate]: [info: ConversationInfo]
  [EventType.SettingUpdate]: []
  [EventType.GroupMembersUpdate]: [groupId: string, members: GroupMember[]]
  [EventType.ConferenceEvent]: [event: unknown]
  [EventType.UserOnlineEvent]: [states: UserOnlineState[]]
}

export const eventEmitter = new EventEmitter<EventValues>()
