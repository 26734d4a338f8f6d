import { client } from './client/client'
import { Config } from './config'
import { list, one } from './json'
import { ChannelInfo, NullChannelInfo } from './models/channels'
import { GroupInfo, NullGroupInfo } from './models/groups'
import { NullUserInfo, UserInfo } from './models/users'

/** Who uses the chat. */
export const connected = {
  /** The id that the last `connect` was given; empty after `disconnect`. */
  userId: '',
  /** Counts who has signed out, so that nobody hears what his predecessor has asked. */
  departures: 0,
}

/** Asks the client only before `connect`, as after a reload: every notice in a list of messages wants to know. */
export function getUserId() {
  try {
    return connected.userId || client.getUserId()
  } catch {
    return ''
  }
}

function withPortrait(user: UserInfo) {
  user.portrait ||= Config.DEFAULT_PORTRAIT_URL
  return user
}

/** Whoever asks for an id gets a record with a name and a portrait, also where the client knows nobody. */
export function getUserInfo(userId: string, refresh = false, groupId = '') {
  const json = userId && client.getUserInfo(userId, refresh, groupId)
  return withPortrait(json ? one(UserInfo, json) : new NullUserInfo(userId))
}

export const getUserInfos = (userIds: string[], groupId = '') =>
  userIds?.length ? list(UserInfo, client.getUserInfos(userIds, groupId)).map(withPortrait) : []

export function getGroupInfo(groupId: string, refresh = false) {
  const json = client.getGroupInfo(groupId, refresh)
  return json ? one(GroupInfo, json) : new NullGroupInfo(groupId)
}

export function getChannelInfo(channelId: string, refresh = false) {
  const json = client.getChannelInfo(channelId, refresh)
  return json ? one(ChannelInfo, json) : new NullChannelInfo(channelId)
}

export const getUserDisplayNameEx = ({ friendAlias, displayName, uid }: UserInfo) =>
  friendAlias || displayName || `<${uid}>`

export const getGroupMemberDisplayNameEx = (user: UserInfo) => user.groupAlias || getUserDisplayNameEx(user)

export const getUserDisplayName = (userId: string) => getUserDisplayNameEx(getUserInfo(userId))

export const getGroupMemberDisplayName = (groupId: string, userId: string) =>
  getGroupMemberDisplayNameEx(getUserInfo(userId, false, groupId))
