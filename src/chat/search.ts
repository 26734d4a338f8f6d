import { type Conversation, ConversationType } from '@/vesk/conversation'
import type { Long } from '@/vesk/long'
import type { FileRecord } from '@/vesk/models/conversations'
import { SearchType, type UserInfo } from '@/vesk/models/users'
import type { Answers } from '@/vesk/operations/helpers'
import { VeskManager } from '@/vesk/VeskManager'
import { _patchConversationInfo, getConversationInfo } from './conversations'
import { dateFormat, describeFile } from './display'
import { _patchMessage } from './messages'
import { getUser } from './names'
import { toFirstLetters, toPinyin } from './pinyin'
import { emptySearch, type ShownUser, state } from './state'

const { contact, conversation, search } = state
const { Single, Group } = ConversationType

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
  const pinyin = toPinyin(text)
  return users.filter(user => hasText(textsOf(user), text) || hasText(textsOf(user), pinyin))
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
