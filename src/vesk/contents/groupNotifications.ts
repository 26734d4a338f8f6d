/*
 * Turns changes in a group, such as joins, renames and mutes, into message classes that can travel
 * and be read as a Chinese sentence. One factory makes these classes from a message type, a map of
 * JSON keys to field names and a wording function. On the way out, the fields are packed with the
 * group id into the payload's `binaryContent`; on the way in, the same map puts them back under
 * their field names. For display, a copy of the fields goes to the wording function, which looks
 * up people's names at that moment. The small helpers above the definitions choose how the
 * operator and members are named.
 */
import { MessageContentType } from '../codes'
import { getGroupMemberDisplayName, getUserDisplayName, getUserInfo } from '../people'
import { fromBinary, toBinary } from './binary'
import type { MessagePayload } from './MessageContent'
import { NotificationMessageContent } from './NotificationMessageContent'

/** The base of what a group hears about its changes. */
export class GroupNotificationContent extends NotificationMessageContent {
  groupId = ''
}

/**
 * The fields of a notification by their JSON keys, in the order in which they travel: "o" who did it, "n" a name or text,
 * "m" another user, "ms" several. `kind` is a number that travels as text below "n".
 */
type Keys = Partial<Record<'o' | 'n' | 'm' | 'ms' | 'kind', string>>

/**
 * Turns the key map around: { n: 'groupName', o: 'creator' } gives { groupName: string; creator:
 * string }. `-readonly` is needed because the `const` type parameter below infers read-only keys,
 * while these fields are assigned later.
 */
type FieldsOf<K extends Keys> = {
  -readonly [Key in keyof K as K[Key] & string]: Key extends 'ms'
    ? string[]
    : Key extends 'kind'
      ? number
      : string
}

/**
 * What a wording function may rely on: the common notification fields plus those named in the key
 * map.
 */
type Content<K extends Keys> = GroupNotificationContent & FieldsOf<K>

/**
 * `const K` keeps the field names as literals; widened to `string`, they would leave `FieldsOf` no
 * property names to make. Each call creates a separate class, even when two calls share keys and
 * wording.
 */
function defineGroupNotification<const K extends Keys>(
  type: number,
  keys: K,
  toWords: (content: Content<K>) => string,
) {
  // Entries keep the order of the literal, so reordering the keys in a definition reorders the
  // JSON that is sent.
  const fields = Object.entries(keys) as [keyof Keys, string][]

  class Notification extends GroupNotificationContent {
    constructor(values: Partial<FieldsOf<K>> = {}) {
      super(type)
      // The fields aren't declared in the class, so one that isn't passed here doesn't exist until
      // `decode` or a caller sets it.
      Object.assign(this, values)
    }

    override formatNotification() {
      // The defaults go into a copy, so that showing a notification doesn't change what it would
      // encode. The spread takes own properties only: a wording function can't call the message's
      // methods. A missing "ms" list stays undefined here, so a definition that expects this must
      // handle it itself.
      const values: Record<string, unknown> = { ...(this as object) }
      // The server may leave out a name or text.
      for (const [key, field] of fields) if (key !== 'ms') values[field] ??= ''
      return toWords(values as unknown as Content<K>)
    }

    override encode(): MessagePayload {
      const values = this as unknown as Record<string, unknown>
      // A `kind` is written under "n": with { o: 'operator', kind: 'muteType' } and muteType 1,
      // the record holds o and n: '1'. A definition therefore can't have both "n" and `kind`, as
      // the later one would overwrite the other. The `?.` lets an unset kind through as undefined.
      const record = fields.map(([key, field]) =>
        key === 'kind' ? ['n', values[field]?.toString()] : [key, values[field]],
      )
      const binaryContent = toBinary({ g: this.groupId, ...Object.fromEntries(record) })
      // The spread comes first, so that this `binaryContent` wins over one from the base class.
      return { ...super.encode(), binaryContent }
    }

    override decode(payload: MessagePayload) {
      super.decode(payload)
      const record = fromBinary<Record<string, string>>(payload.binaryContent)
      this.groupId = record.g ?? ''
      // The reverse of `encode`: '1' under "n" becomes the number 1. Without "n", `parseInt` gives
      // NaN, which equals no number, so a wording function that compares the kind takes its other
      // branch. Keys missing from the record overwrite their fields with undefined.
      const values = fields.map(([key, field]) => [
        field,
        key === 'kind' ? parseInt(record.n!, 10) : record[key],
      ])
      Object.assign(this, Object.fromEntries(values))
    }
  }
  // TypeScript can't see fields that come from `Object.assign`, so the cast adds them to the type.
  // Nothing checks it against the code above.
  return Notification as unknown as new (values?: Partial<FieldsOf<K>>) => Content<K>
}

/**
 * The helpers below take any content that calls its "o" field `operator`; a definition that names
 * it otherwise, as `creator` or `invitor`, words that person itself.
 */
type ByOperator = GroupNotificationContent & { operator: string }

/** Who did it. */
const who = ({ fromSelf, groupId, operator }: ByOperator) =>
  fromSelf ? '您' : getGroupMemberDisplayName(groupId, operator)

/**
 * Each name brings its own leading space: two members give ' A B', an empty list gives ''.
 */
const names = ({ groupId }: GroupNotificationContent, userIds: string[]) =>
  userIds.map(userId => ` ${getGroupMemberDisplayName(groupId, userId)}`).join('')

/** A name for changes of names: the one that the group uses is what has just changed. */
function ownName(userId: string, groupId = '') {
  // `||` rather than `??`, so that an empty alias or name also falls through, in the end to the
  // bare user id.
  const { friendAlias, displayName } = getUserInfo(userId, false, groupId)
  return friendAlias || displayName || userId
}

/**
 * Differs from `who` in two ways: the user is addressed as 你 instead of 您, and others go by
 * `ownName`.
 */
const whoRenames = ({ fromSelf, groupId, operator }: ByOperator) =>
  fromSelf ? '你' : ownName(operator, groupId)

/**
 * `memberId` is '' when the server sent no "m", as `formatNotification` fills it in. The owner is
 * then left out: 'A修改群昵称为X' instead of 'A修改B的群昵称为X'.
 */
const whose = (memberId: string) => (memberId ? `${ownName(memberId)}的` : '')

const Types = MessageContentType

export const CreateGroupNotification = defineGroupNotification(
  Types.CreateGroup_Notification,
  { n: 'groupName', o: 'creator' },
  ({ fromSelf, creator, groupName }) =>
    `${fromSelf ? '您' : getUserDisplayName(creator)}创建了群组 ${groupName}`,
)

export const AddGroupMemberNotification = defineGroupNotification(
  Types.AddGroupMember_Notification,
  { o: 'invitor', ms: 'invitees' },
  ({ fromSelf, groupId, invitor, invitees }) => {
    // A function, so that the name is looked up only when the sentence needs it, not for the
    // user's own action.
    const name = () => getGroupMemberDisplayName(groupId, invitor)
    // Somebody who joins by himself appears as his own single invitee: invitor 'a' with invitees
    // ['a'] reads as joining, while ['a', 'b'] reads as an invitation.
    if (invitees.length === 1 && invitees[0] === invitor)
      return fromSelf ? '您加入了群组' : `${name()} 加入了群组`
    // Invitees go by their general display name, the invitor by the name used in the group.
    const invited = invitees.map(userId => ` ${getUserDisplayName(userId)}`).join('')
    return `${fromSelf ? '您' : name()}邀请:${invited}加入了群组`
  },
)

/**
 * Two message types share these keys and this wording. `as const` makes it a fixed pair that can
 * be spread into the factory's last two parameters, and keeps the field names literal.
 */
const kickoff = [
  { ms: 'kickedMembers', o: 'operator' },
  (content: ByOperator & { kickedMembers: string[] }) =>
    `${who(content)}把 ${names(content, content.kickedMembers)} 移除了群组`,
] as const
export const KickoffGroupMemberNotification = defineGroupNotification(
  Types.KickOffGroupMember_Notification,
  ...kickoff,
)
export const KickoffGroupMemberVisiableNotification = defineGroupNotification(
  Types.KickOffGroupMember_Visible_Notification,
  ...kickoff,
)

/**
 * Shared by two message types in the same way as `kickoff`.
 */
const quit = [{ o: 'operator' }, (content: ByOperator) => `${who(content)}退出了群组`] as const
export const QuitGroupNotification = defineGroupNotification(Types.QuitGroup_Notification, ...quit)
export const QuitGroupVisiableNotification = defineGroupNotification(
  Types.QuitGroup_Visible_Notification,
  ...quit,
)

export const DismissGroupNotification = defineGroupNotification(
  Types.DismissGroup_Notification,
  { o: 'operator' },
  content => `${who(content)}解散了群组`,
)

export const TransferGroupOwnerNotification = defineGroupNotification(
  Types.TransferGroupOwner_Notification,
  { o: 'operator', m: 'newOwner' },
  content => `${who(content)}把群转让给了 ${getGroupMemberDisplayName(content.groupId, content.newOwner)}`,
)

export const ChangeGroupNameNotification = defineGroupNotification(
  Types.ChangeGroupName_Notification,
  { n: 'name', o: 'operator' },
  content => `${who(content)}修改群名称为：${content.name}`,
)

export const ModifyGroupAliasNotification = defineGroupNotification(
  Types.ModifyGroupAlias_Notification,
  { n: 'alias', o: 'operator', m: 'memberId' },
  content => `${whoRenames(content)}修改${whose(content.memberId)}群昵称为${content.alias}`,
)

export const ModifyGroupExtraNotification = defineGroupNotification(
  Types.ModifyGroupExtra_Notification,
  { n: 'groupExtra', o: 'operator' },
  content => `${whoRenames(content)}修改群附加信息为${content.groupExtra}`,
)

export const ModifyGroupMemberExtraNotification = defineGroupNotification(
  Types.ModifyGroupMemberExtra_Notification,
  { n: 'groupMemberExtra', o: 'operator', m: 'memberId' },
  content => `${whoRenames(content)}修改${whose(content.memberId)}群成员信息为${content.groupMemberExtra}`,
)

export const ChangeGroupPortraitNotification = defineGroupNotification(
  Types.ChangeGroupPortrait_Notification,
  { o: 'operator' },
  content => (content.fromSelf ? '您修改群头像' : `${who(content)}修改了群头像`),
)

/**
 * Only 0 reads as switching the mute off; any other value, a missing one included, reads as
 * switching it on.
 */
export const GroupMuteNotificationContent = defineGroupNotification(
  Types.MuteGroup_Notification,
  { o: 'operator', kind: 'muteType' },
  content => `${who(content)} ${content.muteType === 0 ? '关闭' : '开启'}了全员禁言`,
)

/**
 * Indexed by `joinType`, so the order matters: 0 opens the group, 1 leaves it to invitations by
 * members, 2 only closes joining. For other values the sentence ends after the operator's name.
 */
const joinTypes = [' 开放了加入群组功能', ' 仅允许群成员邀请加入群组', ' 只关闭了加入群组功能']

export const GroupJoinTypeNotificationContent = defineGroupNotification(
  Types.ChangeJoinType_Notification,
  { o: 'operator', kind: 'joinType' },
  content => who(content) + (joinTypes[content.joinType] ?? ''),
)

/**
 * The sense is the reverse of `muteType` in the group mute: here 0 means that private chat is
 * switched on.
 */
export const GroupPrivateChatNotificationContent = defineGroupNotification(
  Types.ChangePrivateChat_Notification,
  { o: 'operator', kind: 'privateChatType' },
  content => `${who(content)} ${content.privateChatType === 0 ? '开启' : '关闭'}了成员私聊`,
)

/**
 * 0 takes the manager role away; any other value grants it.
 */
export const GroupSetManagerNotificationContent = defineGroupNotification(
  Types.SetGroupManager_Notification,
  { o: 'operator', kind: 'setManagerType', ms: 'memberIds' },
  content =>
    `${who(content)}把 ${names(content, content.memberIds)} ${content.setManagerType === 0 ? '取消了管理员' : '设置为了管理员'}`,
)

// Some servers leave the members out of these two.

export const MuteGroupMemberNotification = defineGroupNotification(
  Types.MuteGroupMember_Notification,
  { o: 'operator', kind: 'muteType', ms: 'memberIds' },
  content =>
    `${who(content)}把${names(content, content.memberIds ?? [])}${content.muteType === 1 ? '设置' : '取消'}了禁言`,
)

/**
 * Here 0 takes the right to speak away and any other value grants it, whereas the member mute
 * above needs exactly 1 to set the mute. `?? []` is needed because `formatNotification` gives
 * lists no default.
 */
export const AllowGroupMemberNotification = defineGroupNotification(
  Types.AllowGroupMember_Notification,
  { o: 'operator', kind: 'allowType', ms: 'memberIds' },
  content =>
    `${who(content)}把${names(content, content.memberIds ?? [])}${content.allowType === 0 ? '取消群禁言时发言权限' : '允许群禁言时发言'}`,
)
