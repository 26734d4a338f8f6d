import { bytesToBase64 } from './base64'
import type { MessageRecord } from './client/ChatClient'
import { MessageContentType, MessageStatus, PersistFlag } from './codes'
import { Config } from './config'
import type { MessageContent, MessagePayload } from './contents/MessageContent'
import { NotificationMessageContent } from './contents/NotificationMessageContent'
import { UnknownMessageContent } from './contents/unknown'
import { type Conversation, type ConversationRecord, ConversationType, toConversation } from './conversation'
import { type Long, longValue, numberValue } from './long'
import { getUserId } from './people'
import { MessageConfig } from './registry'

/** A message as clients of the chat server's web interface have it. */
export interface WebMessageRecord {
  conversation: ConversationRecord
  fromUser: string
  /** May hold bytes in place of `binaryContent`. */
  content: MessagePayload & { data?: number[] | Uint8Array }
  /** The server's id. */
  messageId: Long
  serverTimestamp: Long
  localExtra?: string
}

/** Phones and computers; every other client speaks the web interface. */
const nativePlatforms = [-1, 1, 2, 3, 4]

export class Message {
  conversation: Conversation
  /** The sender's user id. */
  from = ''
  /** The content as it came, or as it was sent. */
  content: MessagePayload = {}
  messageContent: MessageContent
  /** By this number the phone keeps the message; 0 for one that it doesn't keep. */
  messageId = 0
  /** 0 sent by the signed-in user, 1 received. */
  direction = 0
  status: number = MessageStatus.Sending
  /** The server's id; −1 until it has taken the message. */
  messageUid = -1n
  /** By the server's clock; `bigint` within a forwarded chat history. Compare and convert it by long.ts. */
  timestamp: number | bigint = 0
  to = ''
  /** Stays on this phone. */
  localExtra = ''

  /** Whoever leaves something out sets it before anybody reads it. */
  constructor(conversation?: Conversation, messageContent?: MessageContent) {
    this.conversation = conversation!
    this.messageContent = messageContent!
  }

  /** A message of the client; nothing for one that isn't there, or that can't be read and needn't be kept. */
  static fromProtoMessage(record?: MessageRecord | WebMessageRecord | null) {
    if (!record?.conversation?.target) return
    return nativePlatforms.includes(Config.getVESKPlatform())
      ? fromNativeRecord(record as MessageRecord)
      : fromWebRecord(record as WebMessageRecord)
  }

  /** Throws when the payload can't be read. */
  static messageContentFromMessagePayload(payload: MessagePayload, from: string) {
    const content = decode(payload)
    // A recall is the deed of whoever recalled, not of the one who wrote the message.
    const author = content.type === MessageContentType.RecallMessage_Notification ? payload.content : from
    if (content instanceof NotificationMessageContent) content.fromSelf = author === getUserId()
    return content
  }

  static toMessagePayload = (message: Message) => message.messageContent.encode()
}

const typeOf = (payload: MessagePayload) => (payload.type ?? payload.messageContentType)!

function decode(payload: MessagePayload) {
  const content = new (MessageConfig.getMessageContentClazz(typeOf(payload)))()
  content.decode(payload)
  return content
}

/** A message whose payload can't be read is kept as one of an unknown type; a passing signal is dropped. */
function readContent(payload: MessagePayload, from: string) {
  try {
    const content = decode(payload)
    if (content instanceof NotificationMessageContent) content.fromSelf = from === getUserId()
    return content
  } catch (error) {
    console.error('decode message payload failed, fallback to unkownMessage', payload, error)
    const flag = MessageConfig.getMessageContentPersitFlag(typeOf(payload))
    const isKept = flag === PersistFlag.Persist || flag === PersistFlag.Persist_And_Count
    return isKept ? new UnknownMessageContent(payload) : undefined
  }
}

function fromNativeRecord(record: MessageRecord) {
  const messageId = Number(record.messageId)
  const messageContent = messageId !== -1 && readContent(record.content ?? {}, record.sender)
  if (!messageContent) return
  if (messageContent instanceof UnknownMessageContent) console.warn('unknownMessage Content', record)
  return Object.assign(new Message(), record, {
    conversation: toConversation(record.conversation),
    from: record.sender,
    messageContent,
    messageId,
    messageUid: longValue(record.messageUid ?? -1),
    timestamp: numberValue(record.serverTime ?? 0),
    localExtra: record.localExtra ?? '',
  })
}

function fromWebRecord(record: WebMessageRecord) {
  const { conversation, fromUser, content } = record
  if (content.data?.length) content.binaryContent = bytesToBase64(content.data)
  const messageContent = readContent(content, fromUser)
  if (!messageContent) return
  messageContent.extra = content.extra
  const message = Object.assign(new Message(toConversation(conversation), messageContent), {
    from: fromUser,
    content,
    messageUid: longValue(record.messageId),
    timestamp: numberValue(record.serverTimestamp),
    localExtra: record.localExtra ?? '',
  })
  const userId = getUserId()
  if (fromUser === userId) {
    message.status = MessageStatus.Sent
    return message
  }
  message.direction = 1
  message.status = MessageStatus.Unread
  if (message.conversation.type === ConversationType.Single) message.conversation.target = fromUser
  if (content.mentionedType === 2) message.status = MessageStatus.AllMentioned
  if (content.mentionedType === 1 && content.mentionedTarget?.includes(userId))
    message.status = MessageStatus.Mentioned
  return message
}
