import { storage } from '@/platform/storage'
import { Config } from '@/vesk/config'
import { Conversation, ConversationType } from '@/vesk/conversation'
import type { Long } from '@/vesk/long'
import type { FileRecord } from '@/vesk/models/conversations'
import { type GroupInfo, GroupType } from '@/vesk/models/groups'
import { type FriendRequest, SearchType, type UserInfo } from '@/vesk/models/users'
import type { Answers } from '@/vesk/operations/helpers'
import { VeskManager } from '@/vesk/VeskManager'
import {
  _loadDefaultConversationList,
  _patchConversationInfo,
  getConversationInfo,
  getUserOnlineState,
  setCurrentConversation,
} from './conversations'
import { dateFormat, describeFile } from './display'
import { _patchMessage } from './messages'
import { getGroup, getUser, getUsers } from './names'
import { toFirstLetters, toPinyin } from './pinyin'
import { emptySearch, type ShownConversation, type ShownUser, state, withChanges } from './state'

const { contact, conversation, misc, pick, search } = state
const { Single, Group } = ConversationType

const shownRequests = 20

// The contacts

export function _loadSelfUserInfo() {
  contact.selfUserInfo = getUser(VeskManager.getUserId())
}

export function _loadFriendList() {
  contact.friendList = getUserInfos([...new Set([...VeskManager.getMyFriendList(), Config.FILE_HELPER_ID])])
}

export function _loadFriendRequest() {
  const requests = VeskManager.getIncommingFriendRequest()
    .toSorted((one, other) => Number(other.timestamp) - Number(one.timestamp))
    .slice(0, shownRequests)
  const users = getUsers(requests.map(({ target }) => target))
  contact.friendRequestList = requests.map((request, index) =>
    Object.assign(request, { _target: users[index] }),
  )
  contact.unreadFriendRequestCount = VeskManager.getUnreadFriendRequestCount()
}

export function _loadFavGroupList() {
  const groupIds = VeskManager.getFavGroups()
  contact.favGroupList = groupIds.map(getGroup)
}
export const reloadFavGroupList = _loadFavGroupList

export function _loadFavContactList() {
  contact.favContactList = getUserInfos(VeskManager.getFavUsers()).map(user =>
    withChanges(user, { _category: '☆ 星标朋友' }),
  )
}

/** Names that begin with a letter come first. */
const sortKey = (pinyin: string) => (/^[a-z]/.test(pinyin) ? `a${pinyin}` : `z${pinyin}`)

const byName = (one: ShownUser, other: ShownUser) =>
  one.__sortPinyin!.localeCompare(other.__sortPinyin!, 'zh')

function toShown(user: ShownUser) {
  const _pinyin = toPinyin(user._displayName!)
  return withChanges(user, {
    _pinyin,
    __sortPinyin: sortKey(_pinyin),
    _firstLetters: toFirstLetters(user._displayName!),
    _category: /^[a-z]/.test(_pinyin) ? _pinyin[0]! : '#',
    _userOnlineStatusDesc: getUserOnlineState(user.uid),
  })
}

/** People by name, with what lists of them show. */
export const getUserInfos = (userIds: string[], groupId = '') =>
  getUsers(userIds, groupId).map(toShown).toSorted(byName)

export function getGroupMemberUserInfos(groupId: string, includeSelf = true, sortByName = false) {
  const own = VeskManager.getUserId()
  const members = VeskManager.getGroupMemberIds(groupId).filter(userId => includeSelf || userId !== own)
  const users = getUsers(members, groupId).map(toShown)
  return sortByName ? users.toSorted(byName) : users
}

export function getConversationMemberUsrInfos({ type, target }: Conversation) {
  if (type === Group) return getGroupMemberUserInfos(target)
  return type === Single ? getUserInfos([...new Set([VeskManager.getUserId(), target])]) : []
}

// Which of them is open

const select = (chosen: Partial<typeof contact>) =>
  Object.assign(contact, { currentFriendRequest: null, currentFriend: null, currentGroup: null }, chosen)

export const setCurrentFriendRequest = (currentFriendRequest: FriendRequest) =>
  void select({ currentFriendRequest })
export const setCurrentFriend = (currentFriend: ShownUser) => void select({ currentFriend })
export const setCurrentGroup = (currentGroup: GroupInfo) => void select({ currentGroup })
export const toggleGroupList = () => void (contact.expandGroup = !contact.expandGroup)
export const toggleFriendRequestList = () =>
  void (contact.expandFriendRequestList = !contact.expandFriendRequestList)
export const toggleFriendList = () => void (contact.expandFriendList = !contact.expandFriendList)

/** Ends a friendship, and what was written in it leaves this phone. */
export const deleteFriend = (userId: string) =>
  VeskManager.deleteFriend(
    userId,
    () => {
      VeskManager.removeConversation(new Conversation(Single, userId), true)
      _loadDefaultConversationList()
    },
    code => console.error('deleteFriend error', code),
  )

// Searching

export function setSearchQuery(query: string) {
  if (!query) {
    Object.assign(search, emptySearch(), { query, conversation: search.conversation })
    return
  }
  search.query = query
  search.contactSearchResult = filterContact(query)
  search.groupSearchResult = filterGroupConversation(query)
  search.conversationSearchResult = searchConversation(query)
}

/** Asks the server; an answer to what is no longer asked is dropped. */
export function searchUser(query: string) {
  const show = (users: UserInfo[]) => {
    if (search.query === query) search.userSearchResult = users
  }
  VeskManager.searchUser(
    query,
    SearchType.General,
    0,
    (_keyword, users) => show(users),
    () => show([]),
  )
}

const hasText = (texts: (string | undefined)[], text: string) => texts.some(one => one?.includes(text))

const textsOf = ({ _displayName, _pinyin, _firstLetters }: ShownUser) => [
  _displayName,
  _pinyin,
  _firstLetters,
]

export const filterContact = (text: string) => contact.friendList.filter(user => hasText(textsOf(user), text))

export function filterUsers(users: ShownUser[], text?: string) {
  if (!users || !text?.trim()) return users
  return users.filter(user => hasText(textsOf(user), text) || hasText(textsOf(user), toPinyin(text)))
}

export const filterFavGroup = (text: string) =>
  contact.favGroupList.filter(({ name }) =>
    [text, toPinyin(text)].some(word => hasText([name, toPinyin(name)], word)),
  )

export const filterConversation = (text: string) =>
  conversation.conversationInfoList.filter(({ conversation: { _target } }) => {
    const name = _target?._displayName ?? ''
    return (
      name.includes(text) ||
      toPinyin(name).includes(text.toLowerCase()) ||
      toFirstLetters(name).includes(text)
    )
  })

export const filterGroupConversation = (text: string) =>
  VeskManager.searchGroups(text).map(({ groupInfo }) => groupInfo)

export const searchConversation = (text: string, types = [0, 1, 2], lines = [0, 1, 2]) =>
  VeskManager.searchConversation(text, types, lines).map(result =>
    Object.assign(result, { _conversationInfo: getConversationInfo(result.conversation) }),
  )

export const searchMessage = (where: Conversation, text: string) =>
  VeskManager.searchMessage(where, text)
    .toReversed()
    .map(message => _patchMessage(message))

// Choosing

export const isUserPicked = ({ uid }: UserInfo) => pick.users.some(user => user.uid === uid)

export function pickOrUnpickUser(user: ShownUser) {
  pick.users = isUserPicked(user) ? pick.users.filter(({ uid }) => uid !== user.uid) : [...pick.users, user]
}

export function pickOrUnpickConversation(info: ShownConversation) {
  const others = pick.conversations.filter(({ conversation }) => !conversation.equal(info.conversation))
  pick.conversations = others.length < pick.conversations.length ? others : [...pick.conversations, info]
}

/** Opens the conversation with one user, or makes a group of several. */
export function createConversation(
  users: UserInfo[],
  success?: (conversation: Conversation) => void,
  fail?: (code: number) => void,
) {
  const open = (created: Conversation) => {
    setCurrentConversation(created)
    success?.(created)
  }
  const [first, ...others] = users
  if (!first) return
  if (!others.length) return open(new Conversation(Single, first.uid))
  const name = [contact.selfUserInfo, ...users.slice(0, 4)].map(user => user?.displayName).join('、')
  const memberIds = users.map(({ uid }) => uid)
  const before = conversation.currentConversationInfo?.conversation
  VeskManager.createGroup(
    undefined,
    GroupType.Restricted,
    name,
    undefined,
    undefined,
    memberIds,
    undefined,
    [0],
    undefined,
    groupId => {
      _loadDefaultConversationList()
      const created = new Conversation(Group, groupId)
      // Whoever has gone on to another conversation meanwhile stays there.
      const now = conversation.currentConversationInfo?.conversation
      if (before ? before.equal(now) : !now) open(created)
      else success?.(created)
    },
    code => {
      console.error('create group error', code)
      fail?.(code)
    },
  )
}

// Files that were sent

export function _patchFileRecords(records: FileRecord[]) {
  return records.map(record => {
    const { type, target } = record.conversation
    const { conversation } = _patchConversationInfo(
      VeskManager.getConversationInfo(record.conversation),
      false,
    )
    const partner = conversation._target?._displayName
    return Object.assign(record, describeFile(record), {
      _userDisplayName: getUser(record.userId, type === Group ? target : '')._displayName,
      _conversationDisplayName: type === Single ? `与${partner}的聊天` : partner,
      _timeStr: dateFormat(record.timestamp),
    })
  })
}

type FileAnswers = Answers<ReturnType<typeof _patchFileRecords>>

const patched = ([success, fail]: FileAnswers): Answers<FileRecord[]> => [
  records => success?.(_patchFileRecords(records)),
  fail,
]

export function searchFiles(text: string, beforeUid: Long, ...done: FileAnswers) {
  if (text) VeskManager.searchFiles(text, null, '', beforeUid, 20, ...patched(done))
}
export const getMyFileRecords = (beforeUid: Long, count: number, ...done: FileAnswers) =>
  VeskManager.getMyFileRecords(beforeUid, count, ...patched(done))
export const getConversationFileRecords = (
  where: Conversation,
  fromUser: string,
  beforeUid: Long,
  count: number,
  ...done: FileAnswers
) => VeskManager.getConversationFileRecords(where, fromUser, beforeUid, count, ...patched(done))

// What the user has chosen for this phone

type Flag =
  | 'enableNotification'
  | 'enableNotificationMessageDetail'
  | 'enableCloseWindowToExit'
  | 'enableAutoLogin'
  | 'enableMinimize'

const ownKey = (suffix: string) => () => `${VeskManager.getUserId()}-${suffix}`

/** Where each is stored, and what holds before anything was chosen. */
const localSettings: Record<Flag, { key: () => string; usual: boolean }> = {
  enableNotification: { key: ownKey('notification'), usual: true },
  enableNotificationMessageDetail: { key: ownKey('notificationDetail'), usual: true },
  enableCloseWindowToExit: { key: ownKey('closeWindowToExit'), usual: false },
  enableAutoLogin: { key: ownKey('autoLogin'), usual: false },
  enableMinimize: { key: () => 'minimizable', usual: true },
}
const flags = Object.keys(localSettings) as Flag[]

export function _loadUserLocalSettings() {
  for (const flag of flags) {
    const { key, usual } = localSettings[flag]
    const stored = storage.get<string>(key())
    misc[flag] = stored ? stored === '1' : usual
  }
}

const setter = (flag: Flag) => (enable: boolean) => {
  misc[flag] = enable
  storage.set(localSettings[flag].key(), enable ? '1' : '0')
}

export const setEnableNotification = setter('enableNotification')
export const setEnableNotificationDetail = setter('enableNotificationMessageDetail')
export const setEnableCloseWindowToExit = setter('enableCloseWindowToExit')
export const setEnableAutoLogin = setter('enableAutoLogin')
export const setEnableMinimize = setter('enableMinimize')
