import { beforeEach, expect, it, vi } from 'vitest'
import type { MessageRecord } from './client/ChatClient'
import { useRecordingClient } from './client/recordingClient'
import { MessageContentType, MessageStatus, PersistFlag } from './codes'
import { Config } from './config'
import { MessageContent, type MessagePayload } from './contents/MessageContent'
import { NotificationMessageContent } from './contents/NotificationMessageContent'
import { UnknownMessageContent } from './contents/unknown'
import { toJson } from './json'
import { Message, type WebMessageRecord } from './Message'
import { messages } from './operations/helpers'
import { MessageConfig } from './registry'

const { Text, DeleteMessage_Notification, QuitGroup_Notification, RecallMessage_Notification } =
  MessageContentType

class Line extends MessageContent {
  words = ''

  constructor() {
    super(Text)
  }

  override decode(payload: MessagePayload) {
    super.decode(payload)
    if (!payload.searchableContent) throw new Error('no words')
    this.words = payload.searchableContent
  }
}

class Notice extends NotificationMessageContent {
  constructor() {
    super(QuitGroup_Notification)
  }
}

MessageConfig.registerMessageContent('text', PersistFlag.Persist_And_Count, Text, Line)
MessageConfig.registerMessageContent('delete', PersistFlag.No_Persist, DeleteMessage_Notification, Line)
MessageConfig.registerMessageContent('quit', PersistFlag.Persist, QuitGroup_Notification, Notice)
MessageConfig.registerMessageContent('recall', PersistFlag.Persist, RecallMessage_Notification, Notice)

const record = (changes: Partial<MessageRecord> = {}): MessageRecord => ({
  conversation: { conversationType: 1, target: 'group', line: 0 },
  sender: 'me',
  content: { type: Text, searchableContent: '主轴异响' },
  messageId: '52',
  direction: 0,
  status: MessageStatus.Sent,
  messageUid: '75735276990792721',
  serverTime: '1550849394256',
  ...changes,
})

beforeEach(() => {
  useRecordingClient({ getUserId: () => 'me' })
  for (const method of ['warn', 'error'] as const) vi.spyOn(console, method).mockImplementation(() => {})
})

it('reads a message of the client', () => {
  expect(Message.fromProtoMessage(record())).toMatchObject({
    conversation: { type: 1, conversationType: 1, target: 'group', line: 0 },
    from: 'me',
    messageContent: { words: '主轴异响' },
    messageId: 52,
    messageUid: 75735276990792721n,
    timestamp: 1550849394256,
    localExtra: '',
  })
})

it('shows the rest of a list in which one message can’t be read', () => {
  const broken = { type: Text, content: 'from a later version' }
  const read = messages(
    toJson([
      record({ content: broken }),
      record({ content: { messageContentType: DeleteMessage_Notification } }),
      record({ content: { type: 12 } }),
      record({ messageId: '-1' }),
      record({ conversation: { type: 0, target: '', line: 0 } }),
      record(),
    ]),
  )
  expect(read.map(({ messageContent }) => messageContent.constructor)).toEqual([
    UnknownMessageContent,
    UnknownMessageContent,
    Line,
  ])
  // Whoever forwards it sends what came.
  expect(Message.toMessagePayload(read[0]!)).toEqual(broken)
})

it('knows whose deed a notification reports', () => {
  const fromSelf = (type: number, from: string, content?: string) =>
    (Message.messageContentFromMessagePayload({ type, content }, from) as Notice).fromSelf
  expect(fromSelf(QuitGroup_Notification, 'me')).toBe(true)
  expect(fromSelf(QuitGroup_Notification, 'you')).toBe(false)
  expect(fromSelf(RecallMessage_Notification, 'me', 'you')).toBe(false)
  expect(fromSelf(RecallMessage_Notification, 'you', 'me')).toBe(true)
})

it.each<[string, Partial<WebMessageRecord>, object]>([
  ['received', {}, { conversation: { target: 'you' }, direction: 1, status: MessageStatus.Unread }],
  ['sent', { fromUser: 'me' }, { conversation: { target: 'me' }, direction: 0, status: MessageStatus.Sent }],
  [
    'that mentions me',
    { content: { type: Text, searchableContent: '@', mentionedType: 1, mentionedTarget: ['me'] } },
    { status: MessageStatus.Mentioned },
  ],
])('reads a message of the web interface, %s', (_, changes, expected) => {
  vi.spyOn(Config, 'getVESKPlatform').mockReturnValue(Config.SDK_PLATFORM_WEB)
  const message = Message.fromProtoMessage({
    conversation: { type: 0, target: 'me', line: 0 },
    fromUser: 'you',
    content: { type: Text, searchableContent: '到了' },
    messageId: '75735276990792721',
    serverTimestamp: 1550849394256,
    ...changes,
  })
  expect(message).toMatchObject({ ...expected, messageUid: 75735276990792721n, messageId: 0 })
})
