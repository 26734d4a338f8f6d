import { MessageContentType } from '../codes'
import type { Long } from '../long'
import { fromBinary, toBinary, uidFromBinary, uidToBinary } from './binary'
import { MessageContent, type MessagePayload } from './MessageContent'

// Contents that no conversation shows: they tell other clients to do something.

export const TypingType = {
  TYPING_TEXT: 0,
  TYPING_VOICE: 1,
  TYPING_CAMERA: 2,
  TYPING_LOCATION: 3,
  TYPING_FILE: 4,
} as const

/** Somebody is about to write, speak or choose something. */
export class TypingMessageContent extends MessageContent {
  /** One of `TypingType`. */
  typingType: number

  constructor(typingType: number = TypingType.TYPING_TEXT) {
    super(MessageContentType.Typing)
    this.typingType = typingType
  }

  override digest() {
    return ''
  }

  override encode(): MessagePayload {
    return { ...super.encode(), content: String(this.typingType) }
  }

  override decode(payload: MessagePayload) {
    super.decode(payload)
    this.typingType = parseInt(payload.content ?? '', 10)
  }
}

/** The user has marked a conversation unread on another device: from which message on. */
export class MarkUnreadMessageContent extends MessageContent {
  timestamp: Long = 0n

  constructor(public messageUid: Long = 0n) {
    super(MessageContentType.Mark_Unread_Sync)
  }

  override encode(): MessagePayload {
    const binaryContent = toBinary({ u: this.messageUid, t: this.timestamp }, 'u', 't')
    return { ...super.encode(), binaryContent }
  }

  override decode(payload: MessagePayload) {
    super.decode(payload)
    const { u = 0n, t = 0n } = fromBinary<{ u?: bigint; t?: bigint }>(payload.binaryContent, 'u', 't')
    this.messageUid = u
    this.timestamp = t
  }
}

/** Somebody has deleted a message for everybody. */
export class DeleteMessageContent extends MessageContent {
  constructor(
    public operatorId = '',
    public messageUid: Long = 0n,
  ) {
    super(MessageContentType.DeleteMessage_Notification)
  }

  override encode(): MessagePayload {
    const { operatorId, messageUid } = this
    return { ...super.encode(), content: operatorId, binaryContent: uidToBinary(messageUid) }
  }

  override decode(payload: MessagePayload) {
    super.decode(payload)
    this.operatorId = payload.content ?? ''
    this.messageUid = uidFromBinary(payload.binaryContent)
  }
}
