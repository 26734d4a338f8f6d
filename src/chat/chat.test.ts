import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { feedback } from '@/runtime'
import { useLoginStore } from '@/store/modules/loginStore'
import type { ConversationInfoRecord, MessageRecord } from '@/vesk/client/ChatClient'
import { useRecordingClient } from '@/vesk/client/recordingClient'
import { Conversation } from '@/vesk/conversation'
import type { MessagePayload } from '@/vesk/contents/MessageContent'
import { QuoteInfo, TextMessageContent } from '@/vesk/contents/text'
import { fromJson, type Json, toJson } from '@/vesk/json'
import { Message } from '@/vesk/Message'
import { connection } from '@/vesk/operations/nativeEvents'
import { VeskManager } from '@/vesk/VeskManager'
import { store } from '.'
import { layCells } from './portraits'

const { conversation: shown, contact, misc, pick } = store.state

const partner = new Conversation(0, 'u0')
const other = new Conversation(0, 'u1')

/** What lies on the phone: two hundred conversations, and the messages of all. */
let stored: MessageRecord[]
let userId: string

const ofConversation = (target: string) =>
  stored.filter(({ conversation }) => conversation!.target === target)

const info = (target: string): ConversationInfoRecord => {
  const lastMessage = ofConversation(target).at(-1)
  const isOwn = lastMessage?.direction === 0
  return {
    conversation: { type: 0, target, line: 0 },
    lastMessage: lastMessage ?? notice(target),
    timestamp: Number(lastMessage?.serverTime ?? 1),
    draft: drafts.get(target) ?? '',
    unreadCount: { unread: lastMessage && !isOwn ? 1 : 0, unreadMention: 0, unreadMentionAll: 0 },
    isTop: false,
    isSilent: false,
  }
}
const drafts = new Map<string, string>()

const notice = (target: string): MessageRecord => ({
  conversation: { type: 0, target, line: 0 },
  sender: target,
  content: { type: 90, content: '你们已经是好友了' },
  messageId: 10_000,
  direction: 1,
  status: 6,
  messageUid: '1',
  serverTime: 1,
  localExtra: '',
})

const phone = useRecordingClient({
  getUserId: () => userId,
  getConnectionStatus: () => 0,
  getConversationInfos: () => toJson(Array.from({ length: 200 }, (_, index) => info(`u${index}`))),
  getConversationInfo: json => toJson(info(fromJson(json).target)),
  setConversationDraft: (json, draft) => void drafts.set(fromJson(json).target, draft),
  getUserInfo: (uid, _refresh, groupId) => toJson({ uid, displayName: `${uid}${groupId}` }),
  getUserInfos: ids => toJson(ids.map(uid => ({ uid, displayName: uid }))),
  getMessages(json, _types, fromIndex, _before, count) {
    const list = ofConversation(fromJson(json).target)
    const end = fromIndex ? list.findIndex(({ messageId }) => messageId === fromIndex) : list.length
    return toJson(list.slice(Math.max(end - count, 0), end))
  },
  getMessage: id => toJson(stored.find(({ messageId }) => messageId === id) ?? null),
  getMessageByUid: uid => toJson(stored.find(({ messageUid }) => messageUid === uid) ?? null),
})
setActivePinia(createPinia())
VeskManager.init(phone.opened)
store.init()
await VeskManager.connect('me', 'token')

/** Numbers hold only every other one of these. */
const firstUid = 2n ** 53n

const message = (messageId: number, changes: Partial<MessageRecord> = {}): MessageRecord => ({
  conversation: { type: 0, target: 'u0', line: 0 },
  sender: 'u0',
  content: { type: 1, searchableContent: `m${messageId}` },
  messageId,
  direction: 1,
  status: 5,
  messageUid: String(firstUid + BigInt(messageId)),
  serverTime: messageId * 1000,
  localExtra: '',
  ...changes,
})
const many = (from: number, to: number) =>
  Array.from({ length: to - from + 1 }, (_, index) => message(from + index))

function arrive(messages: MessageRecord[], hasMore = false) {
  stored.push(...messages)
  phone.raise('onReceiveMessage', toJson(messages), hasMore)
}

const texts = () => shown.currentConversationMessageList.map(one => one.messageContent.digest())
const numbers = (from: number, to: number) => many(from, to).map(({ messageId }) => `m${messageId}`)
const countOf = (name: string) => phone.calls.filter(([called]) => called === name).length
const turn = () => new Promise(resolve => void setTimeout(resolve))

beforeEach(async () => {
  stored = many(1, 50)
  drafts.clear()
  userId = 'me'
  phone.raise('onConnectionStatusChange', -2)
  phone.raise('onConnectionStatusChange', 1)
  store.setCurrentConversation(partner)
  await turn()
  phone.calls.length = 0
})

test('what the phone can’t read costs no more than itself', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  phone.answers.getMyFriendList = () => '['
  phone.raise('onFriendListUpdate', toJson([]))
  await turn()
  arrive([message(51)])
  await turn()
  expect(shown.conversationInfoList[0]!.lastMessage!.messageId).toBe(51)

  phone.raise('onConnectionStatusChange', -2)
  phone.raise('onConnectionStatusChange', 1)
  expect(shown.conversationInfoList).toHaveLength(200)
  delete phone.answers.getMyFriendList
})

test('a burst shows once and in order, with history in view, for few questions to the phone', async () => {
  store.loadConversationHistoryMessages(
    () => {},
    () => {},
  )
  const [first] = shown.currentConversationMessageList
  expect(texts()).toEqual(numbers(11, 50))
  const rows = shown.conversationInfoList

  phone.calls.length = 0
  arrive(many(51, 51))
  store.clearConversationUnreadStatus(partner)
  await turn()
  expect(phone.calls.length).toBeLessThanOrEqual(10)
  // Only the row that has changed is drawn again.
  expect(shown.conversationInfoList.filter((row, index) => row !== rows[index])).toHaveLength(1)
  expect(shown.unreadCount).toBe(1)
  expect(useLoginStore().unReadChatMesgCount).toBe(1)

  phone.calls.length = 0
  for (let from = 52; from < 552; from += 100) arrive(many(from, from + 99), from < 452)
  // The client may tell twice.
  phone.raise('onReceiveMessage', toJson(many(551, 551)), false)
  phone.raise('onMessageUpdate', toJson(message(551)))
  await turn()
  expect(texts()).toEqual(numbers(11, 551))
  expect(countOf('getConversationInfos')).toBe(1)

  // Reading the newest page again leaves the older ones, and the rows that haven't changed.
  store._loadCurrentConversationMessages()
  expect(texts()).toEqual(numbers(11, 551))
  expect(shown.currentConversationMessageList[0]).toBe(first)
})

test('unsent messages stand side by side, and each is followed by itself once it is sent', async () => {
  const prepared: (() => void)[] = []
  phone.answers.sendMessage = (...[, payload, , , prepare]) => {
    const messageId = 101 + prepared.length
    prepared.push(() => {
      stored.push(
        message(messageId, {
          sender: 'me',
          direction: 0,
          status: 0,
          messageUid: '-1',
          content: fromJson(payload),
        }),
      )
      prepare([messageId, messageId * 1000])
    })
  }
  for (const text of ['one', 'two'])
    VeskManager.sendConversationMessage(partner, new TextMessageContent(text))
  await turn()
  for (const answer of prepared) answer()
  arrive(many(103, 103))
  expect(texts().slice(-3)).toEqual(['m103', 'one', 'two'])

  const sent = {
    ...stored.find(({ messageId }) => messageId === 101)!,
    status: 1,
    messageUid: '900',
    serverTime: 110_000,
  }
  stored = [...stored.filter(({ messageId }) => messageId !== 101), sent]
  phone.raise('onSendSuccess', toJson(sent))
  expect(texts().slice(-3)).toEqual(['m103', 'one', 'two'])
  expect(shown.currentConversationMessageList.slice(-2).map(({ status }) => status)).toEqual([1, 0])
  expect(shown.currentConversationOldestMessageUid).toBe(firstUid + 31n)
})

test('a message that the server doesn’t take says why, and where if that is not in view', () => {
  const refused = { direction: 0, status: 2, messageUid: '-1' }
  phone.raise('onSendFail', toJson(message(51, refused)), 246)
  expect(feedback.toast?.text).toBe('消息没有发出，对方不接收您的消息')
  phone.raise('onSendFail', toJson(message(52, { ...refused, conversation: other })), 4)
  expect(feedback.toast?.text).toBe('发给“u1”的消息没有发出，点红色标记可重新发送')
})

test('what was missed joins the shown messages, and a gap that is too wide begins anew', () => {
  phone.raise('onConnectionStatusChange', 2)
  arrive(many(51, 90))
  expect(texts().at(-1)).toBe('m50')
  // What was written without a line is no sign that nothing is missing before it.
  store.addMessage(VeskManager.getMessageById(90)!)
  phone.raise('onConnectionStatusChange', 1)
  expect(texts()).toEqual(numbers(31, 90))
  stored.push(...many(91, 1700))
  phone.raise('onConnectionStatusChange', 1)
  expect(texts()).toEqual(numbers(1681, 1700))
})

test('a recalled or deleted message leaves the quote and the choice', () => {
  const [one, two] = shown.currentConversationMessageList.slice(-2)
  store.quoteMessage(one!)
  store.toggleMessageMultiSelection(one)
  store.selectOrDeselectMessage(two!)
  const recall = { type: 80, content: 'u0', binaryContent: btoa('49') }
  stored = stored.map(record => (record.messageId === 49 ? { ...record, content: recall } : record))
  phone.raise('onRecallMessage', 'u0', String(one!.messageUid))
  expect(shown.quotedMessage).toBeNull()
  expect(pick.messages).toEqual([two])
  expect(shown.currentConversationMessageList.at(-2)!.messageContent.type).toBe(80)
  phone.raise('onDeleteMessage', String(two!.messageUid))
  expect(pick.messages).toEqual([])
  expect(shown.currentConversationMessageList).toHaveLength(19)
})

test.each([
  ['half a word', 'half a word'],
  ['{ is how it begins', '{ is how it begins'],
  ['', ''],
])('the draft %j of another client is the text %j', (draft, text) => {
  drafts.set('u0', draft)
  expect(store.draftUtil.getConversationDraft(partner)).toEqual({ text, quotedMessage: null })
})

test('a draft keeps the quoted message with every digit of its number', () => {
  const messageUid = 9_007_199_254_740_993n + 4_000_000_000n
  stored.push(message(60, { messageUid: String(messageUid) }))
  const quote = QuoteInfo.initWithMessage(store.getMessageById(60))
  store.draftUtil.setConversationDraft(partner, 'say "messageUid":"1"', quote)
  expect(drafts.get('u0')).toContain(`"messageUid":${messageUid},`)
  const { text, quotedMessage } = store.draftUtil.getConversationDraft(partner)
  expect([text, quotedMessage?.messageId]).toEqual(['say "messageUid":"1"', 60])
  store.draftUtil.setConversationDraft(partner, '')
  expect(drafts.get('u0')).toBe('')
})

test('a conversation that is asked for before the client knows its user opens when it does', () => {
  userId = ''
  phone.raise('onConnectionStatusChange', -2)
  store.setCurrentConversation({ type: 0, target: 'u1', line: 0 })
  expect(shown.currentConversationInfo).toBeNull()
  userId = 'me'
  phone.raise('onConnectionStatusChange', 0)
  expect(shown.currentConversationInfo?.conversation.target).toBe('u1')
  expect(countOf('setConversationTimestamp')).toBe(0)
})

test.each([
  [3, 30.5, [16, 1, 1, 32.5, 32.5, 32.5]],
  [5, 20, [11.5, 11.5, 32.5, 11.5, 1, 32.5, 22, 32.5, 43, 32.5]],
  [7, 20, [22, 1, 1, 22, 22, 22, 43, 22, 1, 43, 22, 43, 43, 43]],
])('%i members of a group share its picture', (count, cell, edges) => {
  expect(layCells(count, cell).flat()).toEqual(edges)
})

test('who is called by name in one conversation is not called where the message goes on to', async () => {
  const call = Object.assign(new Message(partner, new TextMessageContent('@所有人 四点碰头', 2)), {
    from: 'u0',
  })
  store.forwardMessage(store.ForwardType.NORMAL, [other], [call], '看下')
  await turn()
  const sent = phone.calls.filter(([name]) => name === 'sendMessage')
  expect(sent.map(([, , payload]) => fromJson(payload as Json<MessagePayload>))).toMatchObject([
    { searchableContent: '@所有人 四点碰头', mentionedType: 0 },
    { searchableContent: '看下' },
  ])
})

test('older messages that were asked for before the conversation was opened anew leave no gap in it', () => {
  let answerHistory: (messages: MessageRecord[]) => void
  phone.answers.getRemoteMessages = (...[, , , success]) => {
    answerHistory = messages => success(toJson(messages))
  }
  stored = many(31, 50)
  store.loadConversationHistoryMessages(vi.fn(), vi.fn())
  store.setCurrentConversation(other)
  stored.push(...many(51, 90))
  store.setCurrentConversation(partner)
  answerHistory!(many(11, 30))
  expect(texts()).toEqual(numbers(71, 90))
})

test('a message that is deleted before the phone has had a connection leaves the screen', () => {
  connection.isLogined = false
  store.deleteMessage(50)
  connection.isLogined = true
  expect(texts().at(-1)).toBe('m49')
})

test('whoever was removed from a group is none of its members, and can be added again', () => {
  const members = [{ memberId: 'me', type: 2 }, { memberId: 'u1', type: 4 }, { memberId: 'u2' }]
  phone.answers.getGroupMembers = () => toJson(members)
  expect(store.getGroupMemberUserInfos('g', false).map(({ uid }) => uid)).toEqual(['u2'])
})

test('a voice message that plays is known after the line was broken, and a notification comes once', async () => {
  const playing = shown.currentConversationMessageList.at(-1)!
  store.playVoice(playing)
  phone.raise('onConnectionStatusChange', -1)
  phone.raise('onConnectionStatusChange', 1)
  const [before, now] = shown.currentConversationMessageList.slice(-2)
  expect(now).not.toBe(playing)
  expect([before!, now!].map(store.isPlaying)).toEqual([false, true])

  misc.isAppHidden = true
  for (const _ of 'ab') arrive([message(51)])
  misc.isAppHidden = false
  expect(countOf('notify')).toBe(1)
})

test('answers that come after the conversation or the person has gone change nothing', async () => {
  let answerHistory: (messages: MessageRecord[]) => void
  phone.answers.getRemoteMessages = (...[, , , success]) => {
    answerHistory = messages => success(toJson(messages))
  }
  const heard = vi.fn()
  const askServer = () => {
    shown.currentConversationOldestMessageId = 1
    store.loadConversationHistoryMessages(heard, heard)
  }
  askServer()
  store.setCurrentConversation(other)
  answerHistory!(many(1, 20))
  expect(shown.currentConversationMessageList).toEqual([])

  store.setCurrentConversation(partner)
  askServer()
  arrive([message(0, { content: { type: 91, content: '0' } })])
  expect(shown.inputtingUser?.uid).toBe('u0')
  phone.raise('onMessageRead', toJson([]))
  void VeskManager.disconnect()
  userId = ''
  phone.raise('onConnectionStatusChange', -2)
  answerHistory!(many(1, 20))
  arrive(many(51, 52))
  await turn()
  expect(heard).not.toHaveBeenCalled()
  expect([
    shown.conversationInfoList,
    shown.currentConversationMessageList,
    contact.friendList,
    shown.inputtingUser,
    shown.currentConversationInfo,
    shown.unreadCount,
    useLoginStore().unReadChatMesgCount,
    misc.connectionStatus,
  ]).toEqual([[], [], [], null, null, 0, 0, -1])
})
