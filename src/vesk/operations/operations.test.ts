import { beforeEach, expect, it, vi } from 'vitest'
import { storage } from '@/platform/storage'
import type { Answer, ChatClient, MessageRecord } from '../client/ChatClient'
import { useRecordingClient } from '../client/recordingClient'
import { MessageStatus } from '../codes'
import { MarkUnreadMessageContent } from '../contents/signals'
import { ImageMessageContent } from '../contents/media'
import { TextMessageContent } from '../contents/text'
import { Conversation } from '../conversation'
import { EventType } from '../events'
import { fromJson, toJson } from '../json'
import { Message } from '../Message'
import { VeskManager } from '../VeskManager'
import { connection } from './nativeEvents'

const conversation = new Conversation(0, 'B')
const info = { conversation: { type: 0, target: 'B', line: 0 }, timestamp: 1, draft: '明天到' }
const uid = '75735276990792721'

const record = (changes: Partial<MessageRecord> = {}): MessageRecord => ({
  conversation: { type: 0, target: 'B', line: 0 },
  sender: 'B',
  content: { type: 1, searchableContent: '好' },
  messageId: 7,
  direction: 1,
  status: MessageStatus.Unread,
  messageUid: uid,
  serverTime: 1,
  ...changes,
})

let phone: ReturnType<typeof useRecordingClient>
let events: unknown[][]

beforeEach(async () => {
  vi.useFakeTimers()
  phone = useRecordingClient({
    getUserId: () => 'me',
    getConnectionStatus: () => 0,
    getConversationInfo: () => toJson(info),
  })
  connection.firstSync = true
  VeskManager.init(phone.opened)
  await VeskManager.connect('me', 'token')
  events = []
  VeskManager.eventEmitter.removeAllListeners()
  for (const name of Object.values(EventType))
    VeskManager.eventEmitter.on(name, (...values: unknown[]) => void events.push([name, ...values]))
  phone.calls.length = 0
})

const names = () => events.map(([name]) => name)
const receive = () => phone.raise('onReceiveMessage', toJson([record(), record()]), false)

it('announces messages only once the first connection is up to date', () => {
  receive()
  phone.raise('onConnectionStatusChange', 1)
  phone.raise('onConnectionStatusChange', 2)
  receive()
  expect(names()).toEqual(['connectionStatusChanged', 'connectionStatusChanged'])
  events = []
  phone.raise('onConnectionStatusChange', 1)
  receive()
  phone.raise('onConnectionStatusChange', 2)
  receive()
  expect(names().filter(name => name === EventType.ReceiveMessage)).toHaveLength(4)
})

it('lets nobody hear what concerns his predecessor, and connects him after a farewell', async () => {
  phone.raise('onConnectionStatusChange', 1)
  const heard = vi.fn()
  VeskManager.setConversationTop(conversation, true, heard, heard)
  const answer = phone.calls.at(-1)!.at(-2) as Answer
  phone.calls.length = 0
  events = []

  storage.set('IM_SERVER_HOST', 'im.example.com')
  void VeskManager.disconnect()
  void VeskManager.connect('next', 'token')
  receive()
  phone.raise('onConnectionStatusChange', -2)
  await vi.advanceTimersByTimeAsync(900)
  expect(phone.calls).toEqual([['disconnect', 0]])
  await vi.advanceTimersByTimeAsync(200)
  answer()
  expect(phone.calls).toEqual([
    ['disconnect', 0],
    ['connect', 'im.example.com', 'next', 'token'],
  ])
  expect(heard).not.toHaveBeenCalled()
  expect(names()).toEqual(['connectionStatusChanged'])
})

it('marks a conversation unread that the user has marked on another device', () => {
  phone.raise('onConnectionStatusChange', 1)
  const content = Object.assign(new MarkUnreadMessageContent(BigInt(uid)), { timestamp: 5n }).encode()
  phone.raise('onReceiveMessage', toJson([record({ content }), record({ content, sender: 'me' })]), false)
  expect(phone.calls.filter(([name]) => name === 'setLastReceivedMessageUnRead')).toEqual([
    ['setLastReceivedMessageUnRead', expect.stringContaining('"target":"B"'), uid, '5'],
  ])
})

const sendAnswers = () => phone.calls.find(([name]) => name === 'sendMessage')!.slice(5) as Answer<unknown>[]

it('tells a sent message how it fares, and where its picture lies now', async () => {
  const stored = { type: 3, remoteMediaUrl: 'https://files.example.com/1' }
  phone.answers.getMessage = () => toJson(record({ content: stored }))
  const message = new Message(conversation, new ImageMessageContent('/cache/1.jpg'))
  const steps: unknown[] = []
  VeskManager.eventEmitter.on(EventType.SendMessage, () => void steps.push('announced'))
  VeskManager.sendMessage(
    message,
    id => void steps.push(id),
    null,
    messageUid => void steps.push(messageUid),
  )
  expect(phone.calls).toEqual([])
  await Promise.resolve()
  const [prepared, , success] = sendAnswers()
  prepared!([7, '1550849394256'])
  success!([uid, 1550849394300])
  expect(steps).toEqual([7, 'announced', BigInt(uid)])
  expect(message).toMatchObject({
    from: 'me',
    messageId: 7,
    messageUid: BigInt(uid),
    timestamp: 1550849394300,
    status: MessageStatus.Sent,
    messageContent: { remotePath: stored.remoteMediaUrl },
  })
})

it.each<[string, (success: (answer: unknown) => void) => unknown, raw: unknown, answer: unknown]>([
  [
    'messages',
    success => VeskManager.loadRemoteMessages(conversation, [], 0, 20, success),
    [record(), { ...record(), conversation: null }],
    [expect.any(Message)],
  ],
  [
    'files',
    success => VeskManager.getMyFileRecords(uid, 20, success),
    [{ messageUid: uid, conversationType: 0, target: 'B', line: 0 }],
    [expect.objectContaining({ messageUid: BigInt(uid), conversation })],
  ],
])('gives %s as records to a caller who hears of no failure', (_, ask, raw, answer) => {
  const success = vi.fn()
  ask(success)
  const [answered, failed] = phone.calls
    .at(-1)!
    .filter(value => typeof value === 'function') as Answer<unknown>[]
  answered!(toJson(raw))
  failed!(4)
  expect(success.mock.calls).toEqual([[answer]])
})

it('says so when it can’t read a file that is to be uploaded', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  vi.stubGlobal('fetch', () => Promise.reject(new TypeError('Failed to fetch')))
  const fail = vi.fn()
  await VeskManager.uploadMedia('a.png', { path: '/cache/gone.png' }, 1, undefined, fail)
  expect(fail).toHaveBeenCalledWith(expect.any(Number))
})

it('marks a refused message as failed', async () => {
  const message = new Message(conversation, new TextMessageContent('好'))
  const fail = vi.fn()
  VeskManager.sendMessage(message, null, null, null, fail)
  await Promise.resolve()
  sendAnswers()[3]!(247)
  expect(message.status).toBe(MessageStatus.SendFailure)
  expect(fail).toHaveBeenCalledWith(247)
  expect(events).toEqual([])
})

it('reads a conversation again after a change, before anybody else hears of it', () => {
  const steps: unknown[] = []
  VeskManager.eventEmitter.on(EventType.ConversationInfoUpdate, ({ draft }) => void steps.push(draft))
  VeskManager.setConversationTop(Object.assign(new Conversation(0, 'B'), { _target: {} }), true, () => {
    steps.push('done')
  })
  const [, text, , success] = phone.calls.at(-1)!
  expect(fromJson(text as string)).toEqual({ ...info.conversation, conversationType: 0 })
  ;(success as Answer)()
  expect(steps).toEqual(['明天到', 'done'])
  VeskManager.setConversationDraft(conversation, '明天到')
  expect(steps).toHaveLength(2)
  VeskManager.setConversationDraft(conversation, '')
  expect(steps).toHaveLength(3)
})

it('tells its own recalls and deletions like those of others', () => {
  phone.raise('onConnectionStatusChange', 1)
  events = []
  VeskManager.recallMessage(uid)
  ;(phone.calls.at(-1)![2] as Answer)()
  VeskManager.deleteRemoteMessageByUid(BigInt(uid))
  ;(phone.calls.at(-1)![2] as Answer)()
  VeskManager.deleteMessage(7)
  expect(events).toEqual([
    ['recallMsg', 'me', BigInt(uid)],
    ['msgDeleted', BigInt(uid)],
    ['deleteMsg', 7],
  ])
})

it.each<[string, () => unknown, name: keyof ChatClient, args: unknown[]]>([
  [
    'the creator among the members',
    () => VeskManager.createGroup(undefined, 2, '主轴组', undefined, undefined, ['B']),
    'createGroup',
    ['', 2, '主轴组', '', '', ['B', 'me'], '', [0], '""'],
  ],
  ['no words for a change', () => VeskManager.quitGroup('g1'), 'quitGroup', ['g1', [0], '""']],
  [
    'who has invited whom',
    () => VeskManager.addGroupMembers('g1', ['B'], undefined, [0]),
    'addMembers',
    ['g1', ['B'], '', [0], expect.stringContaining('"type":105')],
  ],
  [
    'empty lists to a mute',
    () => VeskManager.muteGroupMembers('g1', true),
    'muteGroupMember',
    ['g1', true, [], [], '""'],
  ],
  [
    'content types in their place',
    () => VeskManager.getMessagesEx([0], [0]),
    'getMessagesEx',
    [[0], [0], [], 0, true, 20, ''],
  ],
  [
    'a search without a conversation',
    () => VeskManager.searchFiles('图纸', undefined, '', 0, 20),
    'searchFiles',
    ['图纸', '', '', '0', 20],
  ],
  [
    'the push service that the app uses',
    () => VeskManager.setDeviceToken(3, 'token'),
    'setDeviceToken',
    [7, 'token'],
  ],
  [
    'plain base64 to an upload',
    () => VeskManager.uploadMedia('a.png', 'data:image/png;base64,iVBO', 1),
    'uploadMedia',
    ['a.png', 'iVBO', 1],
  ],
])('hands %s', async (_, call, name, args) => {
  await call()
  const sent = phone.calls.find(([called]) => called === name)!
  expect(sent.slice(1).filter(value => typeof value !== 'function')).toEqual(args)
})
