/*
 * Fills the registry of message contents as a side effect of being loaded: it exports nothing, so
 * a module that needs the registrations has to import it for its effect. The table ties a name, a
 * persist flag and a type number to the class for that content, and the loop at the end passes the
 * rows to `MessageConfig` from top to bottom. The classes come from the modules under `contents`,
 * the numbers from `codes`. A new kind of content therefore needs its class, its number and a row
 * here, since a number without a row is not registered by this module.
 */
import { MessageContentType, PersistFlag } from './codes'
import * as calls from './contents/calls'
import * as cards from './contents/cards'
import { CompositeMessageContent } from './contents/CompositeMessageContent'
import * as groups from './contents/groupNotifications'
import * as media from './contents/media'
import * as notifications from './contents/notifications'
import * as signals from './contents/signals'
import * as texts from './contents/text'
import { UnknownMessageContent } from './contents/unknown'
import { type ContentClass, MessageConfig } from './registry'

/**
 * These are the content type numbers, not those of `MessageContentMediaType`, which count
 * differently: an image is 3 here and 1 there. Both are plain numbers to the compiler, so a mix-up
 * would still compile. Some rows differ by little: `groupMuteNotificationContent` belongs to 113,
 * the group as a whole, and `muteGroupMemberNotificationContent` to 118, its members.
 */
const Types = MessageContentType
/**
 * The flag is set row by row and doesn't follow from the type number. Among the call contents, for
 * instance, the start (400) is `Persist`, the answer (401) `No_Persist`, its variant 405
 * `Transparent`, and the conference invitation (408) `Persist_And_Count`. `Persist_And_Count` is
 * 3, not 2, so the values are no running count.
 */
const { No_Persist, Persist, Persist_And_Count, Transparent } = PersistFlag

/** Every content that the app reads: its name, what becomes of its messages, its number and its class. */
// prettier-ignore
const table: [name: string, flag: number, type: number, contentClass: ContentClass][] = [
  ['unknown', Persist, Types.Unknown, UnknownMessageContent],
  ['text', Persist_And_Count, Types.Text, texts.TextMessageContent],
  ['ptext', Persist, Types.P_Text, texts.PTextMessageContent],
  ['voice', Persist_And_Count, Types.Voice, media.SoundMessageContent],
  ['image', Persist_And_Count, Types.Image, media.ImageMessageContent],
  ['location', Persist_And_Count, Types.Location, cards.LocationMessageContent],
  ['file', Persist_And_Count, Types.File, media.FileMessageContent],
  ['video', Persist_And_Count, Types.Video, media.VideoMessageContent],
  ['sticker', Persist_And_Count, Types.Sticker, media.StickerMessageContent],
  ['link', Persist_And_Count, Types.Link, cards.LinkMessageContent],
  ['userCard', Persist_And_Count, Types.UserCard, cards.CardMessageContent],
  ['compositeMessage', Persist_And_Count, Types.Composite_Message, CompositeMessageContent],
  ['tip', Persist, Types.Tip_Notification, notifications.TipNotificationMessageContent],
  ['typing', Transparent, Types.Typing, signals.TypingMessageContent],
  ['friendGreeting', No_Persist, Types.Friend_Greeting, notifications.FriendGreetingNotification],
  ['friendAdded', No_Persist, Types.Friend_Added, notifications.FriendAddedNotification],
  ['addGroupMemberNotification', Persist, Types.AddGroupMember_Notification, groups.AddGroupMemberNotification],
  ['changeGroupNameNotification', Persist, Types.ChangeGroupName_Notification, groups.ChangeGroupNameNotification],
  ['changeGroupPortraitNotification', Persist, Types.ChangeGroupPortrait_Notification, groups.ChangeGroupPortraitNotification],
  ['createGroupNotification', Persist, Types.CreateGroup_Notification, groups.CreateGroupNotification],
  ['dismissGroupNotification', Persist, Types.DismissGroup_Notification, groups.DismissGroupNotification],
  ['kickoffGroupMemberNotification', Persist, Types.KickOffGroupMember_Notification, groups.KickoffGroupMemberNotification],
  ['kickoffGroupMemberVisiableNotification', Persist, Types.KickOffGroupMember_Visible_Notification, groups.KickoffGroupMemberVisiableNotification],
  ['modifyGroupAliasNotification', Persist, Types.ModifyGroupAlias_Notification, groups.ModifyGroupAliasNotification],
  ['modifyGroupExtraNotification', Persist, Types.ModifyGroupExtra_Notification, groups.ModifyGroupExtraNotification],
  ['modifyGroupMemberExtraNotification', Persist, Types.ModifyGroupMemberExtra_Notification, groups.ModifyGroupMemberExtraNotification],
  ['quitGroupNotification', Persist, Types.QuitGroup_Notification, groups.QuitGroupNotification],
  ['quitGroupVisiableNotification', Persist, Types.QuitGroup_Visible_Notification, groups.QuitGroupVisiableNotification],
  ['transferGroupOwnerNotification', Persist, Types.TransferGroupOwner_Notification, groups.TransferGroupOwnerNotification],
  ['groupJoinTypeNotificationContent', Persist, Types.ChangeJoinType_Notification, groups.GroupJoinTypeNotificationContent],
  ['groupMuteNotificationContent', Persist, Types.MuteGroup_Notification, groups.GroupMuteNotificationContent],
  ['groupPrivateChatNotificationContent', Persist, Types.ChangePrivateChat_Notification, groups.GroupPrivateChatNotificationContent],
  ['groupSetManagerNotificationContent', Persist, Types.SetGroupManager_Notification, groups.GroupSetManagerNotificationContent],
  ['muteGroupMemberNotificationContent', Persist, Types.MuteGroupMember_Notification, groups.MuteGroupMemberNotification],
  ['allowGroupMemberNotificationContent', Persist, Types.AllowGroupMember_Notification, groups.AllowGroupMemberNotification],
  ['recall', Persist, Types.RecallMessage_Notification, notifications.RecallMessageNotification],
  ['delete', No_Persist, Types.DeleteMessage_Notification, signals.DeleteMessageContent],
  ['callStartMessageContent', Persist, Types.VOIP_CONTENT_TYPE_START, calls.CallStartMessageContent],
  ['callAnswerMessageContent', No_Persist, Types.VOIP_CONTENT_TYPE_ACCEPT, calls.CallAnswerMessageContent],
  ['callAnswerTMessageContent', Transparent, Types.VOIP_CONTENT_TYPE_ACCEPT_T, calls.CallAnswerTMessageContent],
  ['callByeMessageContent', No_Persist, Types.VOIP_CONTENT_TYPE_END, calls.CallByeMessageContent],
  ['callSignalMessageContent', Transparent, Types.VOIP_CONTENT_TYPE_SIGNAL, calls.CallSignalMessageContent],
  ['callModifyMessageContent', No_Persist, Types.VOIP_CONTENT_TYPE_MODIFY, calls.CallModifyMessageContent],
  ['callAddParticipant', Persist, Types.VOIP_CONTENT_TYPE_ADD_PARTICIPANT, calls.AddParticipantsMessageContent],
  ['callMuteVideo', No_Persist, Types.VOIP_CONTENT_TYPE_MUTE_VIDEO, calls.MuteVideoMessageContent],
  ['conferenceInvite', Persist_And_Count, Types.CONFERENCE_CONTENT_TYPE_INVITE, calls.ConferenceInviteMessageContent],
  ['conferenceChangeMode', Transparent, Types.CONFERENCE_CONTENT_TYPE_CHANGE_MODE, calls.ConferenceChangeModeContent],
  ['conferenceKickoffMember', Transparent, Types.CONFERENCE_CONTENT_TYPE_KICKOFF_MEMBER, calls.ConferenceKickoffMemberMessageContent],
  ['markUnreadMessage', No_Persist, Types.Mark_Unread_Sync, signals.MarkUnreadMessageContent],
  ['pcLoginRequest', No_Persist, Types.PC_Login_Request, notifications.PcLoginRequestMessageContent],
]

// Spreading works because a row is typed as a tuple whose order matches the parameters; the text
// row becomes `registerMessageContent('text', 3, 1, TextMessageContent)`. Flag and type are both
// of type number, so swapping them in a row would compile, and text would then be registered with
// flag 1 under 3, the number of images. The loop runs once, when the module is first evaluated,
// and an exception in one row would leave the rows after it unregistered and make the import fail.
for (const row of table) MessageConfig.registerMessageContent(...row)
