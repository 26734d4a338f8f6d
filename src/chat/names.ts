import { Config } from '@/vesk/config'
import { type Conversation, ConversationType } from '@/vesk/conversation'
import type { ChannelInfo } from '@/vesk/models/channels'
import type { GroupMember } from '@/vesk/models/GroupMember'
import { type GroupInfo, GroupMemberType } from '@/vesk/models/groups'
import type { UserInfo } from '@/vesk/models/users'
import { VeskManager } from '@/vesk/VeskManager'
import { lastGroupPortrait } from './portraits'
import { withChanges, type ShownUser, state, type Target } from './state'

/**
 * How people, groups and channels are shown. Records are cached until the client reports a change: each call to it blocks
 * the phone's only thread for a moment, and a row whose records are the same isn't rendered again.
 */
const users = new Map<string, ShownUser>()
const groups = new Map<string, GroupInfo & Target>()
const channels = new Map<string, ChannelInfo & Target>()
/** The user's own, by group. */
const memberships = new Map<string, GroupMember>()

const keyOf = (userId: string, groupId: string) => `${groupId} ${userId}`

/** Whoever has no picture of his own is shown by his name. */
const ownPortrait = ({ portrait }: { portrait?: string }) =>
  portrait === Config.DEFAULT_PORTRAIT_URL ? '' : (portrait ?? '')

const displayName = (user: UserInfo, groupId: string) =>
  groupId ? VeskManager.getGroupMemberDisplayNameEx(user) : VeskManager.getUserDisplayNameEx(user)

function remember(user: UserInfo, groupId: string) {
  const shown = withChanges(user as ShownUser, {
    portrait: ownPortrait(user),
    _displayName: displayName(user, groupId),
  })
  users.set(keyOf(user.uid, groupId), shown)
  askLater(user.uid)
  return shown
}

/** A user by the name that the group, if one is given, has for him. */
export const getUser = (userId: string, groupId = '') =>
  users.get(keyOf(userId, groupId)) ?? remember(VeskManager.getUserInfo(userId, false, groupId), groupId)

/** The same for many, with one question for all. */
export function getUsers(userIds: string[], groupId = '') {
  const unknown = userIds.filter(userId => !users.has(keyOf(userId, groupId)))
  for (const user of VeskManager.getUserInfos(unknown, groupId)) remember(user, groupId)
  return userIds.map(userId => getUser(userId, groupId))
}

export function getGroup(groupId: string) {
  const isFav = state.contact.favGroupList.some(({ target }) => target === groupId)
  const known = groups.get(groupId)
  if (known?._isFav === isFav) return known
  const info = known ?? VeskManager.getGroupInfo(groupId)
  const group = withChanges(info as GroupInfo & Target, {
    portrait: ownPortrait(info) || lastGroupPortrait(groupId),
    _displayName: info.name,
    _isFav: isFav,
  })
  groups.set(groupId, group)
  return group
}

function getChannel(channelId: string) {
  const known = channels.get(channelId)
  if (known) return known
  const info = VeskManager.getChannelInfo(channelId)
  const channel = withChanges(info as ChannelInfo & Target, {
    portrait: ownPortrait(info),
    _displayName: info.name,
  })
  channels.set(channelId, channel)
  return channel
}

/** Whether the user has left the group, or was removed from it. */
export function hasLeft(groupId: string) {
  const own = memberships.get(groupId) ?? VeskManager.getGroupMember(groupId, VeskManager.getUserId())
  memberships.set(groupId, own)
  return own.type === GroupMemberType.Removed
}

const { Single, Group, Channel } = ConversationType

/** The other side of a conversation; a chat room has none. */
export function getTarget({ type, target }: Conversation): Target | undefined {
  if (type === Single) return getUser(target)
  if (type === Group) return getGroup(target)
  return type === Channel ? getChannel(target) : undefined
}

/** Shows a group by the picture that was made for it. */
export function setGroupPortrait(groupId: string, portrait: string) {
  const group = withChanges(getGroup(groupId), { portrait })
  groups.set(groupId, group)
  return group
}

// What has changed

export const forgetUsers = (changed?: UserInfo[]) => {
  const ids = changed && new Set(changed.map(({ uid }) => uid))
  for (const [key, { uid }] of users) if (!ids || ids.has(uid)) users.delete(key)
}
export const forgetMembers = (groupId: string) => {
  for (const key of users.keys()) if (key.startsWith(`${groupId} `)) users.delete(key)
}
export const forgetGroups = (groupIds: string[]) => {
  for (const groupId of groupIds) for (const map of [groups, memberships]) map.delete(groupId)
}
export const forgetChannels = () => channels.clear()

export function forgetEverybody() {
  for (const map of [users, groups, memberships, channels, asked, unasked]) map.clear()
}

// The phone may know an old name. The client compares it with the server's when asked to, and tells if it has changed:
// once in each connection, and a few at a time, for somebody may have hundreds of conversations.

const asked = new Set<string>()
const unasked = new Set<string>()

function askLater(userId: string) {
  if (asked.has(userId)) return
  asked.add(userId)
  if (!unasked.size) setTimeout(askSome, 1000)
  unasked.add(userId)
}

function askSome() {
  for (const userId of [...unasked].slice(0, 10)) {
    unasked.delete(userId)
    VeskManager.getUserInfo(userId, true)
  }
  if (unasked.size) setTimeout(askSome, 100)
}
