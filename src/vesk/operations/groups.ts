import type { GroupChange } from '../client/ChatClient'
import { client } from '../client/client'
import { UserSettingScope } from '../codes'
import { AddGroupMemberNotification } from '../contents/groupNotifications'
import type { MessageContent } from '../contents/MessageContent'
import { ChannelInfo, ChatRoomInfo, ChatRoomMemberInfo } from '../models/channels'
import { GroupMember } from '../models/GroupMember'
import { GroupInfo, GroupSearchResult } from '../models/groups'
import { getGroupInfo, getUserId } from '../people'
import {
  type Answers,
  answers,
  answersAs,
  asList,
  asOne,
  exceptZero,
  items,
  list,
  notice,
  one,
} from './helpers'
import { getUserSettings } from './users'

/** What the members read about a change, and the callbacks. */
type Words = [notifyContent?: MessageContent, ...done: Answers]

/** What ends every change of a group: on which lines its members hear of it, and how. */
type Change = [lines?: number[], ...words: Words]

const change = ([lines = [0], content, ...done]: Change): GroupChange => [
  lines,
  notice(content),
  ...answers(...done),
]

// Groups

/** Gives the new group's id. The signed-in user is always among its members, in the caller's list as well. */
export function createGroup(
  groupId: string | undefined,
  groupType: number,
  name: string,
  portrait = '',
  groupExtra = '',
  memberIds: string[] = [],
  memberExtra = '',
  lines = [0],
  notifyContent?: MessageContent,
  ...done: Answers<string>
) {
  const own = getUserId()
  if (!memberIds.includes(own)) memberIds.push(own)
  client.createGroup(
    groupId || '',
    groupType,
    name,
    portrait,
    groupExtra,
    memberIds,
    memberExtra,
    lines,
    notice(notifyContent),
    ...answers(...done),
  )
}

export const getGroupInfoEx = (groupId: string, refresh = false, ...[success, fail]: Answers<GroupInfo>) =>
  client.getGroupInfoEx(groupId, refresh, ...answersAs(asOne(GroupInfo), success, exceptZero(fail)))
export const getGroupMembers = (groupId: string, fresh = false) =>
  list(GroupMember, client.getGroupMembers(groupId, fresh))
export const getGroupMemberIds = (groupId: string, fresh = false) =>
  getGroupMembers(groupId, fresh).map(({ memberId }) => memberId)
/** `memberType` is one of `GroupMemberType`. */
export const getGroupMembersByType = (groupId: string, memberType: number) =>
  list(GroupMember, client.getGroupMembersByType(groupId, memberType))
export const getGroupMember = (groupId: string, memberId: string) =>
  one(GroupMember, client.getGroupMember(groupId, memberId))
export const getGroupMembersEx = (
  groupId: string,
  fresh = false,
  ...[success, fail]: Answers<GroupMember[]>
) => client.getGroupMembersEx(groupId, fresh, ...answersAs(asList(GroupMember), success, exceptZero(fail)))

/** What the group reads when nobody has found words of his own. */
const invitation = (invitees: string[]) => new AddGroupMemberNotification({ invitor: getUserId(), invitees })

export const addGroupMembers = (
  groupId: string,
  memberIds: string[],
  extra?: string,
  lines?: number[],
  notifyContent?: MessageContent,
  ...done: Answers
) =>
  client.addMembers(
    groupId,
    memberIds,
    extra || '',
    ...change([lines, notifyContent ?? invitation(memberIds), ...done]),
  )
export const kickoffGroupMembers = (groupId: string, memberIds: string[], ...rest: Change) =>
  client.kickoffMembers(groupId, memberIds, ...change(rest))
export const setGroupManager = (groupId: string, isSet: boolean, memberIds: string[] = [], ...rest: Change) =>
  client.setGroupManager(groupId, isSet, memberIds, ...change(rest))
export const muteGroupMembers = (
  groupId: string,
  isSet: boolean,
  memberIds: string[] = [],
  lines: number[] = [],
  ...words: Words
) => client.muteGroupMember(groupId, isSet, memberIds, ...change([lines, ...words]))
/** Lets members write although the group is muted. */
export const allowGroupMembers = (
  groupId: string,
  isSet: boolean,
  memberIds: string[] = [],
  lines: number[] = [],
  ...words: Words
) => client.allowGroupMember(groupId, isSet, memberIds, ...change([lines, ...words]))
export const quitGroup = (groupId: string, ...rest: Change) => client.quitGroup(groupId, ...change(rest))
export const dismissGroup = (groupId: string, ...rest: Change) =>
  client.dismissGroup(groupId, ...change(rest))
/** `type` is one of `ModifyGroupInfoType`. */
export const modifyGroupInfo = (groupId: string, type: number, newValue: string, ...rest: Change) =>
  client.modifyGroupInfo(groupId, type, newValue, ...change(rest))
/** How the signed-in user is called in this group. */
export const modifyGroupAlias = (groupId: string, alias: string, ...rest: Change) =>
  client.modifyGroupAlias(groupId, alias, ...change(rest))
export const modifyGroupMemberAlias = (groupId: string, memberId: string, alias: string, ...rest: Change) =>
  client.modifyGroupMemberAlias(groupId, memberId, alias, ...change(rest))
export const modifyGroupMemberExtra = (groupId: string, memberId: string, extra: string, ...rest: Change) =>
  client.modifyGroupMemberExtra(groupId, memberId, extra, ...change(rest))
export const transferGroup = (groupId: string, newOwner: string, ...rest: Change) =>
  client.transferGroup(groupId, newOwner, ...change(rest))

export const getFavGroups = () => items(client.getFavGroups())
export const isFavGroup = (groupId: string) => client.isFavGroup(groupId)
export const setFavGroup = (groupId: string, fav: boolean, ...done: Answers) =>
  client.setFavGroup(groupId, fav, ...answers(...done))
export const getMyGroupList = () =>
  getUserSettings(UserSettingScope.FavoriteGroup)
    .filter(({ value }) => value === '1')
    .map(({ key }) => getGroupInfo(key))
export const getFavGroupList = getMyGroupList
export const searchGroups = (keyword: string) =>
  items(client.searchGroups(keyword)).map(GroupSearchResult.fromProtoGroupSearchResult)

// Chat rooms

export const joinChatroom = (chatroomId: string, ...done: Answers) =>
  client.joinChatroom(chatroomId, ...answers(...done))
export const quitChatroom = (chatroomId: string, ...done: Answers) =>
  client.quitChatroom(chatroomId, ...answers(...done))
export const getChatroomInfo = (chatroomId: string, updateDt: number, ...done: Answers<ChatRoomInfo>) =>
  client.getChatroomInfo(chatroomId, updateDt, ...answersAs(asOne(ChatRoomInfo), ...done))
export const getChatroomMemberInfo = (
  chatroomId: string,
  maxCount: number,
  ...done: Answers<ChatRoomMemberInfo>
) => client.getChatroomMemberInfo(chatroomId, maxCount, ...answersAs(asOne(ChatRoomMemberInfo), ...done))

// Channels

export const createChannel = (
  name: string,
  portrait: string,
  desc: string,
  extra: string,
  ...done: Answers<ChannelInfo>
) => client.createChannel(name, portrait, 0, desc, extra, ...answersAs(asOne(ChannelInfo), ...done))
/** `type` is one of `ModifyChannelInfoType`. */
export const modifyChannelInfo = (channelId: string, type: number, newValue: string, ...done: Answers) =>
  client.modifyChannelInfo(channelId, type, newValue, ...answers(...done))
export const searchChannel = (keyword: string, _fuzzy?: boolean, ...done: Answers<ChannelInfo[]>) =>
  client.searchChannel(keyword, ...answersAs(asList(ChannelInfo), ...done))
export const isListenedChannel = (channelId: string) => client.isListenedChannel(channelId)
export const listenChannel = (channelId: string, listen: boolean, ...done: Answers) =>
  client.listenChannel(channelId, listen, ...answers(...done))
export const getMyChannels = () => items(client.getMyChannels())
export const getListenedChannels = () => items(client.getListenedChannels())
export const destoryChannel = (channelId: string, ...done: Answers) =>
  client.destoryChannel(channelId, ...answers(...done))
