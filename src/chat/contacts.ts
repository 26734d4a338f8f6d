import { markPage } from '@/runtime'
import { Config } from '@/vesk/config'
import { Conversation, ConversationType } from '@/vesk/conversation'
import { type GroupInfo, GroupType } from '@/vesk/models/groups'
import type { FriendRequest, UserInfo } from '@/vesk/models/users'
import { VeskManager } from '@/vesk/VeskManager'
import { _loadDefaultConversationList, getUserOnlineState, setCurrentConversation } from './conversations'
import { getMemberIds } from './groupMembers'
import { getGroup, getUser, getUsers } from './names'
import { toFirstLetters, toPinyin } from './pinyin'
import { type ShownConversation, type ShownUser, state, withChanges } from './state'

const { contact, conversation, pick } = state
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
  const members = getMemberIds(groupId).filter(userId => includeSelf || userId !== own)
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
  const isHere = markPage()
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
      // Whoever has gone on to another page or conversation meanwhile stays there.
      const now = conversation.currentConversationInfo?.conversation
      if (isHere() && (before ? before.equal(now) : !now)) open(created)
      else success?.(created)
    },
    code => {
      console.error('create group error', code)
      fail?.(code)
    },
  )
}
