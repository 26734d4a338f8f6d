/*
 * Packs a list of messages into a single content and unpacks it again. On the way out each message
 * becomes a payload, `toEntry` flattens that payload and the message's own fields into one
 * short-keyed record, and the records travel as JSON under `ms` in `binaryContent`. On the way in
 * `toMessage` rebuilds each message from its record. `uid` and `serverTime` are 64-bit integers,
 * so encoding and decoding must name the same two members.
 */
import { MessageContentType } from '../codes'
import { Conversation } from '../conversation'
import type { Long } from '../long'
import { Message } from '../Message'
import { fromBinary, toBinary } from './binary'
import { MediaMessageContent } from './MediaMessageContent'
import { MessageContent, type MessagePayload } from './MessageContent'

/** A message within a chat history. */
interface Entry {
  uid?: Long
  type: number
  target: string
  line: number
  from: string
  tos?: string
  direction: number
  status: number
  serverTime?: Long
  /** From here on its payload. */
  ctype?: number
  csc?: string
  cpc?: string
  cpd?: string
  cc?: string
  cmt?: number
  cmts?: string[]
  ce?: string
  cbc?: string
  mt?: number
  mru?: string
}

/**
 * Takes the payload ready-made because `encode` needs it for the searchable words too. The local
 * path of a file is left out: it means nothing on another phone.
 */
function toEntry({ conversation, messageContent, ...message }: Message, payload: MessagePayload): Entry {
  const media = messageContent instanceof MediaMessageContent ? messageContent : undefined
  return {
    uid: message.messageUid,
    type: conversation.type,
    target: conversation.target,
    line: conversation.line,
    from: message.from,
    tos: message.to,
    direction: message.direction,
    status: message.status,
    serverTime: message.timestamp,
    ctype: payload.type ?? payload.messageContentType,
    csc: payload.searchableContent,
    cpc: payload.pushContent,
    cpd: payload.pushData,
    cc: payload.content,
    cmt: payload.mentionedType,
    cmts: payload.mentionedTargets,
    ce: payload.extra,
    cbc: payload.binaryContent || undefined,
    mt: media?.mediaType,
    mru: media?.remotePath,
  }
}

/**
 * The sender goes along with the payload, so that a notification within the history can tell
 * whether the signed-in user caused it.
 */
function toMessage(entry: Entry) {
  const { uid, type, target, line, from, tos = '', direction, status, serverTime } = entry
  const payload = {
    type: entry.ctype,
    searchableContent: entry.csc,
    pushContent: entry.cpc,
    pushData: entry.cpd,
    content: entry.cc,
    mentionedType: entry.cmt,
    mentionedTargets: entry.cmts,
    extra: entry.ce,
    binaryContent: entry.cbc,
    mediaType: entry.mt,
    remoteMediaUrl: entry.mru,
  }
  const message = new Message(
    new Conversation(type, target, line),
    Message.messageContentFromMessagePayload(payload, from),
  )
  // A record without uid or time keeps what the new `Message` gave itself.
  return Object.assign(message, {
    messageUid: uid ?? message.messageUid,
    timestamp: serverTime ?? message.timestamp,
    from,
    to: tos,
    direction,
    status,
  })
}

/** A chat history: messages of another conversation, forwarded as one. */
export class CompositeMessageContent extends MessageContent {
  title = ''
  messages: Message[] = []

  constructor() {
    super(MessageContentType.Composite_Message)
  }

  setMessages(messages: Message[]) {
    this.messages = messages
  }

  override digest() {
    return `[聊天记录]${this.title}`
  }

  override encode(): MessagePayload {
    const payloads = this.messages.map(Message.toMessagePayload)
    // A space follows each text, so 好 and 行 give "好 行 ". Messages without searchable text add
    // nothing.
    const words = payloads.map(({ searchableContent }) => (searchableContent ? `${searchableContent} ` : ''))
    const ms = this.messages.map((message, index) => toEntry(message, payloads[index]!))
    return {
      ...super.encode(),
      content: this.title,
      searchableContent: words.join('') || undefined,
      binaryContent: toBinary({ ms }, 'uid', 'serverTime'),
    }
  }

  override decode(payload: MessagePayload) {
    super.decode(payload)
    this.title = payload.content ?? ''
    const { ms } = fromBinary<{ ms: Entry[] }>(payload.binaryContent, 'uid', 'serverTime')
    // Adds to the list that is there; a new content starts with an empty one.
    this.messages.push(...ms.map(toMessage))
  }
}
