/*
 * Turns three kinds of pointers into payloads and back: a place, a web page, and a card for a
 * user, group, room or channel. Each spreads its fields over `content`, `searchableContent` and
 * `binaryContent` in its own way, so its `encode` and `decode` have to change together. Missing
 * texts mostly read as empty strings, which lets `digest` join them without a check.
 */
import { MessageContentType } from '../codes'
import { Config } from '../config'
import { fromBinary, toBinary } from './binary'
import { MessageContent, type MessagePayload } from './MessageContent'

// What leads somewhere: a place, a page, a person.

export class LocationMessageContent extends MessageContent {
  title = ''
  /** A map in base64. */
  thumbnail?: string
  lat?: number
  long?: number

  constructor() {
    super(MessageContentType.Location)
  }

  override digest() {
    return '位置'
  }

  /**
   * The picture takes up `binaryContent` as it is, already in base64, so the coordinates go as
   * JSON into `content`.
   */
  override encode(): MessagePayload {
    const { title, thumbnail, lat, long } = this
    return {
      ...super.encode(),
      searchableContent: title,
      binaryContent: thumbnail,
      content: JSON.stringify({ lat, long }),
    }
  }

  override decode(payload: MessagePayload) {
    super.decode(payload)
    this.title = payload.searchableContent ?? ''
    this.thumbnail = payload.binaryContent
    // Throws when `content` is missing or no JSON; a place can't be read without it.
    const { lat, long } = JSON.parse(payload.content!) as { lat?: number; long?: number }
    this.lat = lat
    this.long = long
  }
}

export class LinkMessageContent extends MessageContent {
  title = ''
  contentDigest = ''
  url = ''
  thumbnail = ''

  constructor() {
    super(MessageContentType.Link)
  }

  override digest() {
    // A description of nothing but blanks counts as none, and the address is shown instead.
    return this.contentDigest.trim() || this.url
  }

  override encode(): MessagePayload {
    const { title, contentDigest, url, thumbnail } = this
    return {
      ...super.encode(),
      searchableContent: title,
      binaryContent: toBinary({ d: contentDigest, u: url, t: thumbnail }),
    }
  }

  override decode(payload: MessagePayload) {
    super.decode(payload)
    const {
      d = '',
      u = '',
      t = '',
    } = fromBinary<{ d?: string; u?: string; t?: string }>(payload.binaryContent)
    this.title = payload.searchableContent ?? ''
    this.contentDigest = d
    this.url = u
    this.thumbnail = t
  }
}

/** By `cardType`. */
const cardTitles = ['[个人名片]', '[群组名片]', '[聊天室名]', '[频道名片]']

export class CardMessageContent extends MessageContent {
  /** The account name, where the sender has given it. */
  name?: string

  constructor(
    /** 0 a user, 1 a group, 2 a chat room, 3 a channel. */
    public cardType = 0,
    /** The id of that user, group, room or channel. */
    public target = '',
    public displayName = '',
    public portrait = '',
    public from = '',
  ) {
    super(MessageContentType.UserCard)
  }

  override digest() {
    // A user's card reads "[个人名片]顾明川". A type beyond the list, such as 4, gets the general title.
    return (cardTitles[this.cardType] ?? '[名片]') + this.displayName
  }

  override encode(): MessagePayload {
    const { cardType, target, name, displayName, portrait, from } = this
    return {
      ...super.encode(),
      content: target,
      binaryContent: toBinary({ t: cardType, n: name, d: displayName, p: portrait, f: from }),
    }
  }

  override decode(payload: MessagePayload) {
    super.decode(payload)
    const record = fromBinary<{ t?: number; n?: string; d?: string; p?: string; f?: string }>(
      payload.binaryContent,
    )
    this.target = payload.content ?? ''
    this.cardType = record.t ?? 0
    this.name = record.n
    this.displayName = record.d ?? ''
    // Redirected on reading only; `encode` writes the address that the card then holds.
    this.portrait = Config.urlRedirect(record.p ?? '')
    this.from = record.f ?? ''
  }
}
