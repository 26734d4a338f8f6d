import type { MessagePayload } from '../contents/MessageContent'
import type { Conversation, ConversationRecord } from '../conversation'
import type { Fields, Json } from '../json'
import type { ChannelInfo, ChatRoomInfo, ChatRoomMemberInfo } from '../models/channels'
import type { UnreadCount } from '../models/conversations'
import type { GroupInfo, GroupSearchRecord } from '../models/groups'
import type { GroupMember } from '../models/GroupMember'
import type { Friend, FriendRequest, UserInfo, UserSettingEntry } from '../models/users'

/**
 * The contract for whoever writes a chat client: on phones the native plugin `zuvo-uni-vesk-client`, in browsers
 * `src/vesk/browser`. The client keeps the connection to the chat server, and all messages, people, groups and settings
 * of the signed-in user on the phone; the app keeps none of them.
 *
 * **Calls.** Names, misspelt ones included, and positions are fixed. A call without callbacks answers at once, out of
 * what lies on the phone; it never waits for the network. A call with callbacks asks the server and calls exactly one of
 * `success` and `fail`, once, and never before it has returned itself. `fail` gets one of `ErrorCode` in codes.ts.
 *
 * **Values.** `Json<T>` is JSON text of a `T`; an unknown user, group or channel is the empty text. Message uids are
 * 64-bit integers and cross as decimal text, so that no digit is lost. Times are milliseconds since 1970, by the server's
 * clock. A message has two ids: `messageId`, a number above 0 by which this phone keeps it, and `messageUid`, which the
 * server gives it.
 *
 * **Messages come oldest first, by time.** Old ones that were fetched later have higher local ids than newer ones.
 * `fromIndex` therefore names the message from which to go on, itself left out, and is no bound; 0 is the newest end.
 *
 * **Reloads.** A phone reloads the app's page whenever it likes, while the native client lives on. `initProto`, and
 * `connect` by the user who is connected already, must then do no harm, and callbacks of the former page end with it.
 */
export interface ChatClient {
  // The connection

  /** The first call of each page. Events may come from here on. */
  initProto(): void
  getConnectionStatus(): number
  /** Names this installation to the server; the token is issued to it. */
  getClientId(): string
  /** How it goes is told by `onConnectionStatusChange` alone. The client reconnects by itself. */
  connect(host: string, userId: string, token: string): void
  /**
   * The user signs out. The status becomes −2, and all that the phone keeps of him is deleted, but for messages that the
   * server hasn't taken yet: these wait for him to connect again, and are deleted when somebody else does.
   */
  disconnect(zero: 0): void
  /** The user who is connected; empty without one. */
  getUserId(): string
  /** The server's clock minus the phone's, in milliseconds. */
  getServerDeltaTime(): number
  isCommercialServer(): boolean
  setProxyInfo(host: string, ip: string, port: number, username: string, password: string): void
  setBackupAddressStrategy(strategy: number): void
  setBackupAddress(host: string, port: number): void
  setUserAgent(userAgent: string): void
  addHttpHeader(header: string, value: string): void
  /** Encrypts by SM4 from here on. */
  useSM4(): void
  /** What becomes of messages of this type; `flag` is one of `PersistFlag`. */
  registerMessageFlag(type: number, flag: number): void

  // Notifications of the phone

  notify(title: string, content: string): void
  clearAllNotification(): void
  setDeviceToken(pushType: number, token: string): void

  // People

  /**
   * With `refresh` the client also asks the server, and raises `onUserInfoUpdate` if something has changed.
   * `groupId`, or the empty text, is where the record's `groupAlias` comes from.
   */
  getUserInfo(userId: string, refresh: boolean, groupId: string): Json<Fields<UserInfo>>
  /** In the order of the ids; unknown ones are left out. */
  getUserInfos(userIds: string[], groupId: string): Json<Fields<UserInfo>[]>
  getUserInfoEx(userId: string, refresh: boolean, ...done: Done<Json<Fields<UserInfo>>>): void
  /** `searchType` is one of `SearchType`, `page` counts from 0. */
  searchUser(keyword: string, searchType: number, page: number, ...done: Done<Json<Fields<UserInfo>[]>>): void
  /** Changes one field of the signed-in user, by `ModifyMyInfoType`. */
  modifyMyInfo(type: number, value: string, ...done: Done): void

  // Friends

  searchFriends(keyword: string): Json<Fields<UserInfo>[]>
  getMyFriendList(refresh: boolean): Json<string[]>
  getFriendList(refresh: boolean): Json<Friend[]>
  isMyFriend(userId: string): boolean
  getFriendAlias(userId: string): string
  setFriendAlias(userId: string, alias: string, ...done: Done): void
  deleteFriend(userId: string, ...done: Done): void
  getIncommingFriendRequest(): Json<Fields<FriendRequest>[]>
  getOutgoingFriendRequest(): Json<Fields<FriendRequest>[]>
  getFriendRequest(userId: string, incoming: boolean): Json<Fields<FriendRequest>>
  /** Raises `onFriendRequestUpdate` if there are new ones. */
  loadFriendRequestFromRemote(): void
  /** How many incoming requests the user hasn't seen. */
  getUnreadFriendRequestStatus(): number
  clearUnreadFriendRequestStatus(): void
  sendFriendRequest(userId: string, reason: string, extra: string, ...done: Done): void
  handleFriendRequest(userId: string, accept: boolean, success: Answer, fail: Failure, extra: string): void
  isBlackListed(userId: string): boolean
  getBlackList(): Json<string[]>
  setBlackList(userId: string, block: boolean, ...done: Done): void
  getFavUsers(): Json<string[]>
  isFavUser(userId: string): boolean
  setFavUser(userId: string, fav: boolean, ...done: Done): void

  // Settings, which the server keeps: `scope` is one of `UserSettingScope`

  getUserSetting(scope: number, key: string): string
  getUserSettings(scope: number): Json<Fields<UserSettingEntry>[]>
  setUserSetting(scope: number, key: string, value: string, ...done: Done): void
  isGlobalSlient(): boolean
  setGlobalSlient(silent: boolean, ...done: Done): void
  isHiddenNotificationDetail(): boolean
  setHiddenNotificationDetail(hide: boolean, ...done: Done): void
  isHiddenGroupMemberName(groupId: string): boolean
  setHiddenGroupMemberName(groupId: string, hide: boolean, ...done: Done): void
  /** Whether the server keeps delivery and read receipts at all; the next two are the user's own choice. */
  isReceiptEnabled(): boolean
  isUserReceiptEnabled(): boolean
  setUserReceiptEnable(enable: boolean, ...done: Done): void
  /** Whether the server forbids drafts to travel. */
  isGlobalDisableSyncDraft(): boolean

  // Who is online

  isEnableUserOnlineState(): boolean
  /** Watches users (conversation type 0) or groups (1) for so many seconds; changes come as `onUserOnlineEvent`. */
  watchOnlineState(
    conversationType: number,
    targets: string[],
    duration: number,
    ...done: Done<Json<OnlineStateRecord[]>>
  ): void
  unwatchOnlineState(conversationType: number, targets: string[], ...done: Done): void

  // Groups

  /** Gives the new group's id. An empty `groupId` lets the server choose it. */
  createGroup(
    groupId: string,
    groupType: number,
    name: string,
    portrait: string,
    groupExtra: string,
    memberIds: string[],
    memberExtra: string,
    lines: number[],
    notice: Notice,
    ...done: Done<string>
  ): void
  getGroupInfo(groupId: string, refresh: boolean): Json<Fields<GroupInfo>>
  getGroupInfoEx(groupId: string, refresh: boolean, ...done: Done<Json<Fields<GroupInfo>>>): void
  getGroupMembers(groupId: string, refresh: boolean): Json<Fields<GroupMember>[]>
  getGroupMembersByType(groupId: string, memberType: number): Json<Fields<GroupMember>[]>
  /** Whoever is no longer in the group has the type `Removed`. */
  getGroupMember(groupId: string, memberId: string): Json<Fields<GroupMember>>
  getGroupMembersEx(groupId: string, refresh: boolean, ...done: Done<Json<Fields<GroupMember>[]>>): void
  addMembers(groupId: string, memberIds: string[], extra: string, ...change: GroupChange): void
  kickoffMembers(groupId: string, memberIds: string[], ...change: GroupChange): void
  setGroupManager(groupId: string, isSet: boolean, memberIds: string[], ...change: GroupChange): void
  muteGroupMember(groupId: string, isSet: boolean, memberIds: string[], ...change: GroupChange): void
  /** Lets members write although the group is muted. */
  allowGroupMember(groupId: string, isSet: boolean, memberIds: string[], ...change: GroupChange): void
  quitGroup(groupId: string, ...change: GroupChange): void
  dismissGroup(groupId: string, ...change: GroupChange): void
  /** `type` is one of `ModifyGroupInfoType`. */
  modifyGroupInfo(groupId: string, type: number, newValue: string, ...change: GroupChange): void
  /** How the signed-in user is called in this group. */
  modifyGroupAlias(groupId: string, alias: string, ...change: GroupChange): void
  modifyGroupMemberAlias(groupId: string, memberId: string, alias: string, ...change: GroupChange): void
  modifyGroupMemberExtra(groupId: string, memberId: string, extra: string, ...change: GroupChange): void
  transferGroup(groupId: string, newOwner: string, ...change: GroupChange): void
  getFavGroups(): Json<string[]>
  isFavGroup(groupId: string): boolean
  setFavGroup(groupId: string, fav: boolean, ...done: Done): void
  searchGroups(keyword: string): Json<GroupSearchRecord[]>

  // Chat rooms

  joinChatroom(chatroomId: string, ...done: Done): void
  quitChatroom(chatroomId: string, ...done: Done): void
  /** `updateDt` is the caller's time. */
  getChatroomInfo(chatroomId: string, updateDt: number, ...done: Done<Json<Fields<ChatRoomInfo>>>): void
  getChatroomMemberInfo(
    chatroomId: string,
    maxCount: number,
    ...done: Done<Json<Fields<ChatRoomMemberInfo>>>
  ): void

  // Channels

  createChannel(
    name: string,
    portrait: string,
    zero: 0,
    desc: string,
    extra: string,
    ...done: Done<Json<Fields<ChannelInfo>>>
  ): void
  getChannelInfo(channelId: string, refresh: boolean): Json<Fields<ChannelInfo>>
  /** `type` is one of `ModifyChannelInfoType`. */
  modifyChannelInfo(channelId: string, type: number, newValue: string, ...done: Done): void
  searchChannel(keyword: string, ...done: Done<Json<Fields<ChannelInfo>[]>>): void
  isListenedChannel(channelId: string): boolean
  listenChannel(channelId: string, listen: boolean, ...done: Done): void
  getMyChannels(): Json<string[]>
  getListenedChannels(): Json<string[]>
  destoryChannel(channelId: string, ...done: Done): void

  // Conversations

  /** Pinned ones first, then by time, the newest first. */
  getConversationInfos(types: number[], lines: number[]): Json<ConversationInfoRecord[]>
  /** Also for a conversation that isn't in the list: a record of its own, without a message. */
  getConversationInfo(conversation: Json<Conversation>): Json<ConversationInfoRecord>
  searchConversation(keyword: string, types: number[], lines: number[]): Json<ConversationSearchRecord[]>
  removeConversation(conversation: Json<Conversation>, clearMessages: boolean): void
  setConversationTop(conversation: Json<Conversation>, top: boolean, ...done: Done): void
  setConversationSlient(conversation: Json<Conversation>, silent: boolean, ...done: Done): void
  setConversationDraft(conversation: Json<Conversation>, draft: string): void
  /** Puts a conversation that isn't there yet into the list. The time is decimal text. */
  setConversationTimestamp(conversation: Json<Conversation>, timestamp: string): void
  getUnreadCount(types: number[], lines: number[]): Json<Fields<UnreadCount>>
  getConversationUnreadCount(conversation: Json<Conversation>): Json<Fields<UnreadCount>>
  /** What was unread is read now, for the user's other devices and for receipts, too. */
  clearUnreadStatus(conversation: Json<Conversation>): void
  clearAllUnreadStatus(): void
  /** Marks the last message received before, or with "0" and "0" the last of all, unread; false where there is none. */
  setLastReceivedMessageUnRead(
    conversation: Json<Conversation>,
    messageUid: string,
    timestamp: string,
  ): boolean
  /** Until when each user has read here, by user id. */
  getConversationRead(conversation: Json<Conversation>): Json<TimeEntry[] | null>
  /** Until when messages have reached each user, by user id. */
  getMessageDelivery(conversation: Json<Conversation>): Json<TimeEntry[] | null>
  getConversationFirstUnreadMessageId(conversation: Json<Conversation>): number
  clearMessages(conversation: Json<Conversation>): void
  clearMessagesByTime(conversation: Json<Conversation>, before: string): void
  clearRemoteConversationMessages(conversation: Json<Conversation>, ...done: Done): void

  // Messages. Empty lists of types, lines and content types choose all.

  /**
   * Stores the message, calls `prepared`, uploads its file if it has one, and sends it. Without a connection it waits
   * and goes later by itself, in order, also after the app was closed; it arrives once. `fail` means that the server has
   * refused it. `toUsers` are the only ones in the conversation who get it, and an empty list means everybody. `prepared`
   * comes before any event about the message.
   */
  sendMessage(
    conversation: Json<Conversation>,
    payload: Json<MessagePayload>,
    toUsers: string[],
    zero: 0,
    prepared: Answer<[messageId: number | string, timestamp: number | string]>,
    progress: Answer<[uploaded: number, total: number]>,
    ...done: Done<[messageUid: string, timestamp: number | string]>
  ): void
  recall(messageUid: string, ...done: Done): void
  deleteRemoteMessage(messageUid: string, ...done: Done): void
  /** Deletes it on this phone only. One that still waits isn't sent; if it was on its way, it doesn't come back. */
  deleteMessage(messageId: number): boolean
  /** `withUser` chooses within a channel the messages exchanged with one user. */
  getMessages(
    conversation: Json<Conversation>,
    contentTypes: number[],
    fromIndex: number,
    before: boolean,
    count: number,
    withUser: string,
  ): Json<MessageRecord[]>
  getMessagesEx(
    conversationTypes: number[],
    lines: number[],
    contentTypes: number[],
    fromIndex: number,
    before: boolean,
    count: number,
    withUser: string,
  ): Json<MessageRecord[]>
  getUserMessages(
    userId: string,
    conversation: Json<Conversation>,
    contentTypes: number[],
    fromIndex: number,
    before: boolean,
    count: number,
  ): Json<MessageRecord[]>
  getUserMessagesEx(
    userId: string,
    conversationTypes: number[],
    lines: number[],
    contentTypes: number[],
    fromIndex: number,
    before: boolean,
    count: number,
  ): Json<MessageRecord[]>
  /** '' or null for a message that isn't there; the next one, too. */
  getMessage(messageId: number): Json<MessageRecord | null>
  getMessageByUid(messageUid: string): Json<MessageRecord | null>
  /** Fetches what was written before a uid, "0" being the newest end, and keeps it on the phone. */
  getRemoteMessages(
    conversation: Json<Conversation>,
    beforeUid: string,
    count: number,
    success: Answer<Json<MessageRecord[]>>,
    fail: Failure,
    contentTypes: number[],
  ): void
  getRemoteMessage(messageUid: string, ...done: Done<Json<MessageRecord[]>>): void
  searchMessage(conversation: Json<Conversation>, keyword: string): Json<MessageRecord[]>
  searchMessageEx(
    conversation: Json<Conversation>,
    keyword: string,
    desc: boolean,
    limit: number,
    offset: number,
  ): Json<MessageRecord[]>
  searchMessageByTypes(
    conversation: Json<Conversation>,
    keyword: string,
    contentTypes: number[],
    desc: boolean,
    limit: number,
    offset: number,
  ): Json<MessageRecord[]>
  /** Times are decimal text; "0" is no bound. */
  searchMessageByTypesAndTimes(
    conversation: Json<Conversation>,
    keyword: string,
    contentTypes: number[],
    startTime: string,
    endTime: string,
    desc: boolean,
    limit: number,
    offset: number,
  ): Json<MessageRecord[]>
  searchMessageEx2(
    conversationTypes: number[],
    lines: number[],
    contentTypes: number[],
    keyword: string,
    fromIndex: number,
    desc: boolean,
    count: number,
  ): Json<MessageRecord[]>
  /** Changes a message for everybody (`distribute`) and on this phone (`updateLocal`). */
  updateRemoteMessageContent(
    messageUid: string,
    payload: Json<MessagePayload>,
    distribute: boolean,
    updateLocal: boolean,
    ...done: Done
  ): void
  updateMessage(messageId: number, payload: Json<MessagePayload>): void
  updateMessageStatus(messageId: number, status: number): void
  setMediaMessagePlayed(messageId: number): void
  setMessageLocalExtra(messageId: number, extra: string): void
  /** Keeps a message on this phone that nobody sends, and gives it back as stored. */
  insertMessage(
    conversation: Json<Conversation>,
    sender: string,
    payload: Json<MessagePayload>,
    status: number,
    notify: boolean,
    serverTime: number,
  ): Json<MessageRecord | null>

  // Files. `mediaType` is one of `MessageContentMediaType`.

  getConversationFiles(
    conversation: Json<Conversation>,
    fromUser: string,
    beforeUid: string,
    count: number,
    ...done: Done<Json<SentFileRecord[]>>
  ): void
  getMyFiles(beforeUid: string, count: number, ...done: Done<Json<SentFileRecord[]>>): void
  /** An empty text in place of the conversation searches all of them. */
  searchFiles(
    keyword: string,
    conversation: Json<Conversation> | '',
    fromUser: string,
    beforeUid: string,
    count: number,
    ...done: Done<Json<SentFileRecord[]>>
  ): void
  searchMyFiles(
    keyword: string,
    beforeUid: string,
    count: number,
    ...done: Done<Json<SentFileRecord[]>>
  ): void
  deleteFileRecord(messageUid: string, ...done: Done): void
  /** Whether the server hands out addresses to which the app uploads large files itself. */
  isSupportBigFilesUpload(): boolean
  getUploadMediaUrl(
    fileName: string,
    mediaType: number,
    contentType: string,
    ...done: Done<[uploadUrl: string, remoteUrl: string, backupUploadUrl: string, serverType: number]>
  ): void
  getAuthorizedMediaUrl(
    messageUid: string,
    mediaType: number,
    mediaPath: string,
    ...done: Done<[url: string, backupUrl: string]>
  ): void
  /** `data` is plain base64. Gives the address at which the file lies. */
  uploadMedia(
    fileName: string,
    data: string,
    mediaType: number,
    success: Answer<string>,
    fail: Failure,
    progress: (uploaded: number, total: number) => void,
  ): void
  /** Lets the user choose a file of the phone; `type` is "all" or a kind of file. */
  chooseFile(type: string, success: Answer<ChosenFile>, fail: (error: unknown) => void): void

  // Conferences

  sendConferenceRequest(
    sessionId: string,
    roomId: string,
    request: string,
    data: string,
    success: Answer<string>,
    fail: Failure,
    advanced: boolean,
  ): void
}

/**
 * What a client reports by itself, by name and arguments. Whatever else it raises is ignored. After `disconnect` nothing
 * may follow about the former user but the status.
 */
export interface ClientEvents {
  /** One of `ConnectionStatus`. */
  onConnectionStatusChange: [status: number | string]
  onConnectToServer: [host: string, ip: string, port: number]
  /** Messages from others, and what the user wrote on his other devices. `hasMore`: another batch follows at once. */
  onReceiveMessage: [messages: Json<MessageRecord[]>, hasMore: boolean]
  onSendSuccess: [message: Json<MessageRecord>]
  onSendFail: [message: Json<MessageRecord>, errorCode: number]
  onMediaUpload: [message: Json<MessageRecord>, remoteUrl: string]
  onMessageUpdate: [message: Json<MessageRecord>]
  /** The message itself holds the notice of its recall from now on. */
  onRecallMessage: [operatorId: string, messageUid: string]
  onDeleteMessage: [messageUid: string]
  /** When messages reached whom, by user id. */
  onMessageDelivered: [entries: Json<TimeEntry[]>]
  onMessageRead: [entries: Json<ReadRecord[]>]
  /** Only for people whose record really differs: the app asks for them again. */
  onUserInfoUpdate: [users: Json<Fields<UserInfo>[]>]
  onUserOnlineEvent: [states: Json<OnlineStateRecord[]>]
  onFriendListUpdate: [userIds: Json<string[]>]
  onFriendRequestUpdate: [requests?: Json<Fields<FriendRequest>[]>]
  onGroupInfoUpdate: [groups: Json<Fields<GroupInfo>[]>]
  onGroupMembersUpdate: [groupId: string, members: Json<Fields<GroupMember>[]>]
  onChannelInfoUpdate: [channelIds: Json<string[]>]
  onSettingUpdate: []
  onConferenceEvent: [event: unknown]
}

/** An event as it comes, its name first. */
export type ClientEvent = {
  [Name in keyof ClientEvents]: [name: Name, ...values: ClientEvents[Name]]
}[keyof ClientEvents]

export type Answer<T = void> = (value: T) => void
export type Failure = (errorCode: number) => void

/** Two arguments, the last ones as a rule. */
export type Done<T = void> = [success: Answer<T>, fail: Failure]

/** Four arguments: `lines` are the lines of the group's conversation that hear of the change, as a rule [0]. */
export type GroupChange = [lines: number[], notice: Notice, ...done: Done]

/** What the group reads about a change: the payload of a notification, or an empty text to leave it to the server. */
export type Notice = Json<MessagePayload | ''>

export interface MessageRecord {
  conversation: ConversationRecord
  /** The sender's user id. */
  sender: string
  content: MessagePayload
  /** −1 for a message that isn't there. */
  messageId: number | string
  /** 0 sent by the signed-in user, 1 received. */
  direction: number
  /** One of `MessageStatus`. */
  status: number
  /** "-1" until the server has taken the message. */
  messageUid: string
  serverTime: number | string
  localExtra?: string
}

export interface ConversationInfoRecord extends Partial<ConversationRecord> {
  /** Absent where kind, target and line stand in the record itself. */
  conversation?: ConversationRecord
  lastMessage?: MessageRecord | null
  timestamp: number
  draft?: string
  unreadCount?: Fields<UnreadCount>
  isTop?: boolean
  isSilent?: boolean
}

export interface ConversationSearchRecord {
  conversation: ConversationRecord
  /** How many messages matched; the message itself comes along where it is one. */
  marchedCount: number
  marchedMessage?: MessageRecord
  timestamp: number | string
}

/** A user id and a time. */
export interface TimeEntry {
  key: string
  value: number
}

export interface ReadRecord extends Partial<ConversationRecord> {
  userId: string
  readDt: number
  conversation?: ConversationRecord
}

export interface OnlineStateRecord {
  userId: string
  customState?: number
  customText?: string
  states?: ClientStateRecord[]
  clientStates?: ClientStateRecord[]
}

export interface ClientStateRecord {
  platform: number
  state: number
  lastSeen: number | string
}

export interface SentFileRecord extends Partial<ConversationRecord> {
  userId: string
  conversation?: ConversationRecord
  messageUid: string
  name: string
  url: string
  size: number
  downloadCount: number
  timestamp: number
}

export interface ChosenFile {
  path: string
  name?: string
  size?: number
}
