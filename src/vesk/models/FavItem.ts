/*
 * Turns a message into a favourite and a favourite back into a message. On the way in, `keepers`
 * picks by content type what goes into title, url and data; on the way out, `payloads` builds from
 * these a payload that `Message` decodes into a content. Both tables have the same six types and
 * must agree on the layout of `data`, so a change to one entry needs its counterpart changed too.
 * A content of another type is kept without these three fields and can't be built again.
 */
import { utf8_to_b64 } from '../base64'
import { MessageContentType } from '../codes'
import { Config } from '../config'
import type { MessageContent, MessagePayload } from '../contents/MessageContent'
import { UnknownMessageContent } from '../contents/unknown'
import { type Conversation, ConversationType } from '../conversation'
import { type Long, longValue } from '../long'
import { Message } from '../Message'
import { getChannelInfo, getGroupInfo, getUserDisplayName } from '../people'

/** What a favourite keeps of a content. */
interface Extras {
  thumb?: string
  size?: number
  duration?: number
}

/** The fields of contents that can be favourites. */
type Content = MessageContent & {
  content?: string
  name?: string
  title?: string
  remotePath?: string
  thumbnail?: string
  size?: number
  duration?: number
}

const { Text, Voice, Image, File, Video, Composite_Message } = MessageContentType

/**
 * A conversation of another type has no entry, and its favourites have no origin.
 */
const origins: Record<number, (message: Message) => string> = {
  [ConversationType.Single]: ({ from }) => getUserDisplayName(from),
  [ConversationType.Group]: ({ conversation }) => getGroupInfo(conversation.target).name,
  [ConversationType.Channel]: ({ conversation }) => getChannelInfo(conversation.target).name,
}

/** Title, address and data of each type of content; the others keep none. */
const keepers: Record<number, (content: Content) => Pick<FavItem, 'title' | 'url' | 'data'>> = {
  [Text]: ({ content }) => ({ title: content }),
  // A voice message of 4 gives the data {"duration":4}, from which the entry in `payloads` takes
  // the 4 again.
  [Voice]: ({ remotePath, duration }) => ({ url: remotePath, data: JSON.stringify({ duration }) }),
  // Without a thumbnail there is no JSON to write; `buildContent` then reads the missing or empty
  // data as an empty record.
  [Image]: ({ remotePath, thumbnail }) => ({
    url: remotePath,
    data: thumbnail && JSON.stringify({ thumb: thumbnail }),
  }),
  [File]: ({ name, remotePath, size }) => ({ title: name, url: remotePath, data: JSON.stringify({ size }) }),
  // Undefined makes `JSON.stringify` leave the member out, so an empty thumbnail isn't stored.
  [Video]: ({ remotePath, duration, thumbnail }) => ({
    url: remotePath,
    data: JSON.stringify({ duration, thumb: thumbnail || undefined }),
  }),
  // The data here is the encoded content and not JSON, so its entry in `payloads` must take it as
  // it stands and never call `extras`.
  [Composite_Message]: content => ({ title: content.title, data: content.encode().binaryContent }),
}

/** The payload from which each type of content is built again. */
const payloads: Record<number, (item: FavItem, extras: () => Extras) => MessagePayload> = {
  [Text]: ({ title }) => ({ searchableContent: title }),
  [Voice]: (_, extras) => ({ content: JSON.stringify({ duration: extras().duration }) }),
  [Image]: (_, extras) => ({ binaryContent: extras().thumb }),
  // The size travels as text: 2048 is kept as {"size":2048} and comes back as "2048", or as "0"
  // where none was kept.
  [File]: ({ title }, extras) => ({ searchableContent: title, content: String(extras().size ?? 0) }),
  [Video]: (_, extras) => ({
    binaryContent: extras().thumb,
    content: JSON.stringify({ duration: extras().duration ?? 0 }),
  }),
  // Without data it becomes a composite message with an empty list.
  [Composite_Message]: ({ title, data }) => ({
    content: title,
    binaryContent: (data as string) || utf8_to_b64('{"ms":[]}'),
  }),
}

/** A message that somebody wants to find again. */
export class FavItem {
  id?: Long
  messageUid?: Long
  /** The content's type. */
  favType!: number
  timestamp?: number
  conversation!: Conversation
  /** The group, person or channel that it comes from. */
  origin?: string
  sender?: string
  title?: string
  url?: string
  thumbUrl?: string
  /** JSON text as a rule; some hand the record itself over. */
  data?: string | Extras

  /**
   * Fields of the content are spread last; for a type without a keeper the spread adds nothing.
   */
  static fromMessage(message: Message) {
    const { conversation, from, messageContent, messageUid } = message
    const item = Object.assign(new FavItem(), {
      messageUid,
      favType: messageContent.type,
      conversation,
      origin: origins[conversation.type]?.(message),
      sender: from,
      ...keepers[messageContent.type]?.(messageContent),
    })
    // The address is redirected once, when the favourite is made; `toMessage` uses it as it
    // stands.
    if (item.url) item.url = Config.urlRedirect(item.url)
    return item
  }

  toMessage() {
    const message = new Message(this.conversation, this.buildContent())
    // The uid may have come as text or as a number, while a message gets it as `bigint`. Without
    // one the new message keeps its own default.
    if (this.messageUid) message.messageUid = longValue(this.messageUid)
    return message
  }

  private buildContent() {
    const { data = {} } = this
    // A function, so that data is parsed only for the types that hold JSON there. An error in
    // parsing is thrown within the `try` below.
    const extras = () => (typeof data === 'string' ? (JSON.parse(data || '{}') as Extras) : data)
    try {
      const payload = payloads[this.favType]?.(this, extras)
      // For a type without an entry the message is made with an undefined content.
      if (!payload) return
      const media = { type: this.favType, remoteMediaUrl: this.url }
      return Message.messageContentFromMessagePayload({ ...media, ...payload }, this.sender ?? '')
    } catch (error) {
      // Data that can't be read costs the favourite its content, but `toMessage` still returns a
      // message.
      console.error('toMessage Error', error)
      return new UnknownMessageContent()
    }
  }
}
