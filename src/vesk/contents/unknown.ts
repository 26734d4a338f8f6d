import { MessageContentType } from '../codes'
import { MessageContent, type MessagePayload } from './MessageContent'

/** A content that this version can't read. It is kept, and forwarded, as it came. */
export class UnknownMessageContent extends MessageContent {
  originalPayload: MessagePayload

  constructor(originalPayload: MessagePayload = {}) {
    super(MessageContentType.Unknown)
    this.originalPayload = originalPayload
  }

  override digest() {
    return '未知类型消息'
  }

  override encode() {
    return this.originalPayload
  }

  override decode(payload: MessagePayload) {
    this.originalPayload = payload
  }
}

/** A content of a type that is known but has no class of its own. */
export class UnsupportMessageContent extends MessageContent {
  constructor(type: number = MessageContentType.Unknown) {
    super(type)
  }

  override digest() {
    return `尚不支持该类型消息, 请手机查看 : ${this.type}`
  }
}
