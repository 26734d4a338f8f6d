/*
 * Carries text messages and the quotes they may answer. A quote is a snapshot made from a message
 * and attached to a text with `setQuoteInfo`. When the text is encoded, its words go to
 * `searchableContent` and the quote, under short keys, to `binaryContent`; `decode` reverses this
 * and also understands quotes with long keys. A variant of the text differs only in its message
 * type.
 */
import { MessageContentType } from '../codes'
import { cut } from '../cut'
import { type Long, longValue } from '../long'
import type { Message } from '../Message'
import { getUserInfo } from '../people'
import { fromBinary, toBinary } from './binary'
import { MessageContent, type MessagePayload } from './MessageContent'

/** Clients know a quote by these keys. Some write out the names of the fields. */
interface QuoteRecord {
  /**
   * `encode` writes these four short keys; the long ones below are only read.
   */
  u?: Long
  i?: string
  n?: string
  d?: string
  messageUid?: Long
  userId?: string
  userDisplayName?: string
  messageDigest?: string
}

/** The message that a text answers. */
export class QuoteInfo {
  messageUid?: Long
  userId?: string
  /** The sender's name when the quote was made. */
  userDisplayName?: string
  messageDigest?: string

  static initWithMessage(message?: Message) {
    const quote = new QuoteInfo()
    // Without a message the result is an empty quote, not undefined.
    if (!message) return quote
    quote.messageUid = message.messageUid
    quote.userId = message.from
    quote.userDisplayName = getUserInfo(message.from).displayName
    // At most 48 code units. A two-unit emoji at positions 47 and 48 is dropped whole, which
    // leaves 47; a text of 48 or fewer stays as it is.
    quote.messageDigest = cut(message.messageContent.digest(), 48)
    return quote
  }

  encode(): QuoteRecord {
    const { messageUid, userId, userDisplayName, messageDigest } = this
    return { u: messageUid, i: userId, n: userDisplayName, d: messageDigest }
  }

  decode(record: QuoteRecord) {
    const { u, i, n, d, messageUid, userId, userDisplayName, messageDigest } = record
    // A `messageUid` that is neither missing nor zero marks a record with long keys, and the other
    // fields then come from the long keys too. Otherwise all four come from the short ones, so the
    // two sets never mix.
    this.messageUid = longValue(messageUid || u!)
    this.userId = messageUid ? userId : i
    this.userDisplayName = messageUid ? userDisplayName : n
    this.messageDigest = messageUid ? messageDigest : d
  }
}

export class TextMessageContent extends MessageContent {
  quoteInfo?: QuoteInfo

  constructor(
    public content = '',
    mentionedType?: number,
    mentionedTargets?: string[],
  ) {
    super(MessageContentType.Text, mentionedType, mentionedTargets)
  }

  setQuoteInfo(quoteInfo?: QuoteInfo) {
    this.quoteInfo = quoteInfo
  }

  override digest() {
    return this.content
  }

  override encode(): MessagePayload {
    const { content, quoteInfo } = this
    // "u" is named because it holds the uid, a bigint that plain `JSON.stringify` would refuse
    // with an error. Without a quote, `binaryContent` is undefined.
    const binaryContent = quoteInfo && toBinary({ quote: quoteInfo.encode() }, 'u')
    return { ...super.encode(), searchableContent: content, binaryContent }
  }

  override decode(payload: MessagePayload) {
    super.decode(payload)
    this.content = payload.searchableContent ?? ''
    // A text without binary content has no quote to read, so `quoteInfo` is left alone.
    if (!payload.binaryContent) return
    // Both names of the uid are listed, since either may occur.
    const { quote } = fromBinary<{ quote: QuoteRecord }>(payload.binaryContent, 'u', 'messageUid')
    this.quoteInfo = new QuoteInfo()
    this.quoteInfo.decode(quote)
  }
}

/** A text that isn't counted as unread. */
export class PTextMessageContent extends TextMessageContent {
  /**
   * The parent's constructor always sets the ordinary text type, so the type is replaced after
   * `super`.
   */
  constructor(...args: ConstructorParameters<typeof TextMessageContent>) {
    super(...args)
    this.type = MessageContentType.P_Text
  }
}
