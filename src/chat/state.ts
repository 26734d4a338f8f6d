import { shallowReactive } from 'vue'
import type { Message } from '@/vesk/Message'
import type { ChannelInfo } from '@/vesk/models/channels'
import type { ConversationInfo, ConversationSearchResult } from '@/vesk/models/conversations'
import type { GroupInfo } from '@/vesk/models/groups'
import type { FriendRequest, UserInfo, UserOnlineState } from '@/vesk/models/users'

/**
 * What the chat's screens show. The groups live as long as the app. They are shallow: lists and records are plain
 * objects, so a change puts a new one in their place; what is changed inside them no screen sees. Fields that begin with
 * "_" are added for the screens and never leave the phone.
 */
export const state = {
  conversation: shallowReactive(emptyConversation()),
  contact: shallowReactive(emptyContact()),
  search: shallowReactive(emptySearch()),
  pick: shallowReactive(emptyPick()),
  misc: shallowReactive(emptyMisc()),
}

/** The list of conversations, and the one that is open. */
export function emptyConversation() {
  return {
    /** Of the whole list. */
    unreadCount: 0,
    currentConversationInfo: null as ShownConversation | null,
    conversationInfoList: [] as ShownConversation[],
    /** Oldest first. */
    currentConversationMessageList: [] as ShownMessage[],
    currentConversationOldestMessageId: 0,
    currentConversationOldestMessageUid: 0n,
    /** Until when messages have reached each user, and until when he has read. */
    currentConversationDeliveries: null as Map<string, number> | null,
    currentConversationRead: null as Map<string, number> | null,
    /** Both the server and the user want receipts. */
    isMessageReceiptEnable: false,
    inputtingUser: null as ShownUser | null,
    shouldAutoScrollToBottom: true,
    previewMediaItems: [] as PreviewItem[],
    previewMediaIndex: null as number | null,
    enableMessageMultiSelection: false,
    quotedMessage: null as ShownMessage | null,
    downloadingMessages: [] as Download[],
    currentVoiceMessage: null as ShownMessage | null,
  }
}

export function emptyContact() {
  return {
    currentFriendRequest: null as FriendRequest | null,
    currentGroup: null as GroupInfo | null,
    currentFriend: null as ShownUser | null,
    expandFriendRequestList: false,
    expandFriendList: true,
    expandGroup: false,
    unreadFriendRequestCount: 0,
    friendList: [] as ShownUser[],
    friendRequestList: [] as FriendRequest[],
    favGroupList: [] as GroupInfo[],
    favContactList: [] as ShownUser[],
    selfUserInfo: null as UserInfo | null,
  }
}

export function emptySearch() {
  return {
    query: null as string | null,
    conversation: null as ShownConversation | null,
    userSearchResult: [] as ShownUser[],
    contactSearchResult: [] as ShownUser[],
    groupSearchResult: [] as GroupInfo[],
    conversationSearchResult: [] as ConversationSearchResult[],
    messageSearchResult: [] as ShownMessage[],
  }
}

/** What the user has chosen: people for a conversation, conversations to forward to, messages to act on. */
export function emptyPick() {
  return {
    users: [] as ShownUser[],
    conversations: [] as ShownConversation[],
    messages: [] as ShownMessage[],
  }
}

export function emptyMisc() {
  return {
    /** One of `ConnectionStatus`. */
    connectionStatus: -1,
    isAppHidden: false,
    enableNotification: true,
    enableMinimize: false,
    /** Notifications say what was written. */
    enableNotificationMessageDetail: true,
    enableCloseWindowToExit: false,
    enableAutoLogin: false,
    uploadBigFiles: [] as BigUpload[],
    isRecording: false,
    userOnlineStateMap: new Map<string, UserOnlineState>(),
  }
}

/** A copy of a record with other values. Unlike a spread one it keeps its class. */
export const withChanges = <T extends object>(record: T, changes: Partial<T>) =>
  Object.assign(Object.create(Object.getPrototypeOf(record) as object) as T, record, changes)

export interface ShownUser extends UserInfo {
  _displayName?: string
  /** By these the people are searched and sorted, and stand below a letter. */
  _pinyin?: string
  _firstLetters?: string
  __sortPinyin?: string
  _category?: string
  _userOnlineStatusDesc?: string
}

/** The other side of a conversation. */
export type Target = (UserInfo | GroupInfo | ChannelInfo) & { _displayName?: string; _isFav?: boolean }

export interface ShownConversation extends ConversationInfo {
  conversation: ConversationInfo['conversation'] & { _target?: Target }
  lastMessage?: ShownMessage
  _timeStr?: string
  /** All that is unread here, mentions included. */
  _unread?: number
  _targetOnlineStateDesc?: string
  /** Of the open one: the user is no longer in this group, and can only read. */
  _hasLeft?: boolean
}

export interface ShownMessage extends Message {
  _from?: ShownUser
  /** The message begins a new block, below its time. */
  _showTime?: boolean
  _timeStr?: string
}

export interface PreviewItem {
  src: string
  thumb?: string
  isVideo?: boolean
  autoplay?: boolean
}

export interface Download {
  messageId: number
  receivedBytes: number
  totalBytes: number
}

/** A large file on its way to the server, past the chat client. */
export interface BigUpload {
  /** Where it will lie; names the upload. */
  remoteUrl: string
  name: string
  size: number
  /** 1 on its way, 2 done, 3 failed or cancelled. */
  status: 1 | 2 | 3
  /** Per cent. */
  progress: number
  _sizeStr?: string
  _fileIconName?: string
}
