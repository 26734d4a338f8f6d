/** The numbers that the chat's server, its clients and this app agree on. Names keep the spelling that all of them use. */

export const MessageStatus = {
  All: -1,
  Sending: 0,
  Sent: 1,
  SendFailure: 2,
  /** Received; mentions the signed-in user. */
  Mentioned: 3,
  AllMentioned: 4,
  Unread: 5,
  Readed: 6,
  Played: 7,
} as const

/** What becomes of a message of some type on the phones that receive it. */
export const PersistFlag = {
  No_Persist: 0,
  Persist: 1,
  /** Kept, and counted as unread. */
  Persist_And_Count: 3,
  /** A passing signal, as of somebody who types. */
  Transparent: 4,
} as const

export const MessageContentMediaType = {
  General: 0,
  Image: 1,
  Voice: 2,
  Video: 3,
  File: 4,
  Portrait: 5,
  Favorite: 6,
  Sticker: 7,
  Moments: 8,
} as const

export const MessageContentType = {
  Unknown: 0,
  Text: 1,
  Voice: 2,
  Image: 3,
  Location: 4,
  File: 5,
  Video: 6,
  Sticker: 7,
  Link: 8,
  P_Text: 9,
  UserCard: 10,
  Composite_Message: 11,
  Rich_Notification: 12,
  Mark_Unread_Sync: 31,
  RecallMessage_Notification: 80,
  DeleteMessage_Notification: 81,
  Tip_Notification: 90,
  Typing: 91,
  Friend_Greeting: 92,
  Friend_Added: 93,
  PC_Login_Request: 94,
  CreateGroup_Notification: 104,
  AddGroupMember_Notification: 105,
  KickOffGroupMember_Notification: 106,
  QuitGroup_Notification: 107,
  DismissGroup_Notification: 108,
  TransferGroupOwner_Notification: 109,
  ChangeGroupName_Notification: 110,
  ModifyGroupAlias_Notification: 111,
  ChangeGroupPortrait_Notification: 112,
  MuteGroup_Notification: 113,
  ChangeJoinType_Notification: 114,
  ChangePrivateChat_Notification: 115,
  ChangeSearchable_Notification: 116,
  SetGroupManager_Notification: 117,
  MuteGroupMember_Notification: 118,
  AllowGroupMember_Notification: 119,
  KickOffGroupMember_Visible_Notification: 120,
  QuitGroup_Visible_Notification: 121,
  ModifyGroupExtra_Notification: 122,
  ModifyGroupMemberExtra_Notification: 123,
  VOIP_CONTENT_TYPE_START: 400,
  VOIP_CONTENT_TYPE_ACCEPT: 401,
  VOIP_CONTENT_TYPE_END: 402,
  VOIP_CONTENT_TYPE_SIGNAL: 403,
  VOIP_CONTENT_TYPE_MODIFY: 404,
  VOIP_CONTENT_TYPE_ACCEPT_T: 405,
  VOIP_CONTENT_TYPE_ADD_PARTICIPANT: 406,
  VOIP_CONTENT_TYPE_MUTE_VIDEO: 407,
  CONFERENCE_CONTENT_TYPE_INVITE: 408,
  CONFERENCE_CONTENT_TYPE_CHANGE_MODE: 410,
  CONFERENCE_CONTENT_TYPE_KICKOFF_MEMBER: 411,
  MESSAGE_CONTENT_TYPE_FEED: 501,
  MESSAGE_CONTENT_TYPE_COMMENT: 502,
} as const

/** Below 0 no connection stands. */
export const ConnectionStatus = {
  kConnectionStatusKickedOff: -7,
  ConnectionStatusSecretKeyMismatch: -6,
  ConnectionStatusTokenIncorrect: -5,
  ConnectionStatusServerDown: -4,
  ConnectionStatusRejected: -3,
  ConnectionStatusLogout: -2,
  ConnectionStatusUnconnected: -1,
  ConnectionStatusConnecting: 0,
  /** Connected, and up to date. */
  ConnectionStatusConnected: 1,
  /** Connected, and fetching what was missed. */
  ConnectionStatusReceiveing: 2,
} as const

export const ErrorCode = {
  kEcServerSecrectKeyMismatch: 1,
  kEcServerInvalidData: 2,
  kEcServerServerError: 4,
  kEcServerNotModified: 5,
  kEcServerTokenIncorrect: 6,
  kEcServerUserForbidden: 8,
  kEcServerNotInGroup: 9,
  kEcServerInvalidMessage: 10,
  kEcServerGroupAlreadyExist: 11,
  kEcServerPasswordIncorrect: 15,
  kEcServerFriendAlreadyRequested: 16,
  kEcServerFriendRequestOverFrequency: 17,
  kEcServerFriendRquestBlocked: 18,
  kEcServerFriendRequestOvertime: 19,
  kEcServerNotInChatroom: 20,
  kEcServerUserIsBlocked: 245,
  kEcServerInBlacklist: 246,
  kEcServerForbidden_send_msg: 247,
  kEcServerNotRight: 248,
  kEcServerTimeout: 249,
  kEcServerOverFrequence: 250,
  kEcServerInvalidParameter: 251,
  kEcServerNotExist: 253,
  kEcServerNotImplement: 254,
} as const

/** Namespaces of the settings that the server keeps for each user. */
export const UserSettingScope = {
  /** Written by setting the conversation silent, and the next but one by pinning it; never directly. */
  ConversationSilent: 1,
  GlobalSilent: 2,
  ConversationTop: 3,
  HiddenNotificationDetail: 4,
  GroupHideNickname: 5,
  /** Group id → "1". */
  FavoriteGroup: 6,
  /** This one and the next two are the client's own. */
  Conversation_Sync: 7,
  My_Channel: 8,
  Listened_Channel: 9,
  UserSettingPCOnline: 10,
  UserSettingConversationReaded: 11,
  WebOnline: 12,
  DisableReceipt: 13,
  FavoriteUser: 14,
  MuteWhenPCOnline: 15,
  LinesReaded: 16,
  NoDisturbing: 17,
  ConversationClearMessage: 18,
  ConversationDraft: 19,
  /** With an empty key: "1" keeps drafts on the phone. */
  DisableSyncDraft: 20,
  VoipSilent: 21,
  PttReserved: 22,
  CustomState: 23,
  /** An app's own scopes begin here. */
  kUserSettingCustomBegin: 1000,
} as const
