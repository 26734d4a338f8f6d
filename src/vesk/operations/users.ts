import type { Failure } from '../client/ChatClient'
import { client } from '../client/client'
import { UserSettingScope } from '../codes'
import { type Fields, fromJson, type Json } from '../json'
import {
  FriendRequest,
  type ModifyMyInfoEntry,
  UserInfo,
  type UserOnlineState,
  UserSettingEntry,
} from '../models/users'
import { type Answers, answers, answersAs, asOne, exceptZero, items, list } from './helpers'
import { toOnlineStates } from './nativeEvents'

// People. Names and portraits are in people.ts.

export const getUserInfoEx = (userId: string, refresh: boolean, ...[success, fail]: Answers<UserInfo>) =>
  client.getUserInfoEx(userId, refresh, ...answersAs(asOne(UserInfo), success, exceptZero(fail)))

/** Asks the server; whoever types on can tell answers apart by the keyword. */
export const searchUser = (
  keyword: string,
  searchType: number,
  page: number,
  success?: (keyword: string, users: UserInfo[]) => void,
  fail?: Failure,
) =>
  client.searchUser(
    keyword,
    searchType,
    page,
    ...answers(
      (json: Json<Fields<UserInfo>[]>) => success?.(keyword, list(UserInfo, json)),
      exceptZero(fail),
    ),
  )

export const searchFriends = (keyword: string) => list(UserInfo, client.searchFriends(keyword))

/** Changes the first of the fields; the server takes one at a time. */
export const modifyMyInfo = ([{ type, value }]: ModifyMyInfoEntry[], ...done: Answers) =>
  client.modifyMyInfo(type, value, ...answers(...done))

// Friends

export const getIncommingFriendRequest = () => list(FriendRequest, client.getIncommingFriendRequest())
export const getOutgoingFriendRequest = () => list(FriendRequest, client.getOutgoingFriendRequest())
export const getFriendRequest = (userId: string, incomming: boolean) =>
  fromJson(client.getFriendRequest(userId, incomming))
export const loadFriendRequestFromRemote = () => client.loadFriendRequestFromRemote()
export const getUnreadFriendRequestCount = () => client.getUnreadFriendRequestStatus()
export const clearUnreadFriendRequestStatus = () => client.clearUnreadFriendRequestStatus()
export const sendFriendRequest = (userId: string, reason: string, extra?: string, ...done: Answers) =>
  client.sendFriendRequest(userId, reason, extra || '', ...answers(...done))
export function handleFriendRequest(userId: string, accept: boolean, extra: string, ...done: Answers) {
  const [success, fail] = answers(...done)
  client.handleFriendRequest(userId, accept, success, fail, extra)
}
export const deleteFriend = (userId: string, ...done: Answers) =>
  client.deleteFriend(userId, ...answers(...done))
export const getMyFriendList = (fresh = false) => items(client.getMyFriendList(fresh))
export const getFriendList = (fresh = false) => items(client.getFriendList(fresh))
export const isMyFriend = (userId: string) => client.isMyFriend(userId)
export const getFriendAlias = (userId: string) => client.getFriendAlias(userId)
export const setFriendAlias = (userId: string, alias: string, ...done: Answers) =>
  client.setFriendAlias(userId, alias, ...answers(...done))
export const isBlackListed = (userId: string) => client.isBlackListed(userId)
export const getBlackList = () => items(client.getBlackList())
export const setBlackList = (userId: string, block: boolean, ...done: Answers) =>
  client.setBlackList(userId, block, ...answers(...done))
export const getFavUsers = () => items(client.getFavUsers())
export const isFavUser = (userId: string) => client.isFavUser(userId)
export const setFavUser = (userId: string, fav: boolean, ...done: Answers) =>
  client.setFavUser(userId, fav, ...answers(...done))

// Settings; `scope` is one of `UserSettingScope`

export const getUserSetting = (scope: number, key: string) => client.getUserSetting(scope, key)
export const getUserSettings = (scope: number) => list(UserSettingEntry, client.getUserSettings(scope))
export const setUserSetting = (scope: number, key: string, value: string, ...done: Answers) =>
  client.setUserSetting(scope, key, value, ...answers(...done))
export const isDisableSyncDraft = () => getUserSetting(UserSettingScope.DisableSyncDraft, '') === '1'
export const setDisableSyncDraft = (disable: boolean, ...done: Answers) =>
  setUserSetting(UserSettingScope.DisableSyncDraft, '', disable ? '1' : '0', ...done)
export const isGlobalDisableSyncDraft = () => client.isGlobalDisableSyncDraft()
export const isGlobalSlient = () => client.isGlobalSlient()
export const setGlobalSlient = (silent: boolean, ...done: Answers) =>
  client.setGlobalSlient(silent, ...answers(...done))
export const isHiddenNotificationDetail = () => client.isHiddenNotificationDetail()
export const setHiddenNotificationDetail = (hide: boolean, ...done: Answers) =>
  client.setHiddenNotificationDetail(hide, ...answers(...done))
export const isHiddenGroupMemberName = (groupId: string) => client.isHiddenGroupMemberName(groupId)
export const setHiddenGroupMemberName = (groupId: string, hide: boolean, ...done: Answers) =>
  client.setHiddenGroupMemberName(groupId, hide, ...answers(...done))
export const isReceiptEnabled = () => client.isReceiptEnabled()
export const isUserReceiptEnabled = () => client.isUserReceiptEnabled()
export const setUserEnableReceipt = (enable: boolean, ...done: Answers) =>
  client.setUserReceiptEnable(enable, ...answers(...done))

// Who is online

export const isEnableUserOnlineState = () => client.isEnableUserOnlineState()
/** `duration` is in seconds. */
export const watchOnlineState = (
  conversationType: number,
  targets: string[],
  duration: number,
  ...done: Answers<UserOnlineState[]>
) => client.watchOnlineState(conversationType, targets, duration, ...answersAs(toOnlineStates, ...done))
export const unwatchOnlineState = (conversationType: number, targets: string[], ...done: Answers) =>
  client.unwatchOnlineState(conversationType, targets, ...answers(...done))
