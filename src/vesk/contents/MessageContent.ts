import type { Message } from '../Message'

/** A content as it travels. Other clients read the same fields; what is unset is left out. */
export interface MessagePayload {
  type?: number
  /** Stands for `type` with some clients. */
  messageContentType?: number
  /** By this text a message is found, and shown in short. */
  searchableContent?: string
  pushContent?: string
  pushData?: string
  /** What these two hold is up to each content. */
  content?: string
  binaryContent?: string
  localContent?: string
  /** One of `MessageContentMediaType`. */
  mediaType?: number
  remoteMediaUrl?: string
  localMediaPath?: string
  /** 0 nobody, 1 `mentionedTargets`, 2 everybody. */
  mentionedType?: number
  mentionedTargets?: string[]
  /** Stands for `mentionedTargets` with some clients. */
  mentionedTarget?: string[]
  extra?: string
}

/** What a message says: the base of every kind of content. */
export class MessageContent {
  type: number
  mentionedType: number
  mentionedTargets: string[]
  extra?: string
  pushContent?: string

  constructor(type: number, mentionedType = 0, mentionedTargets: string[] = []) {
    this.type = type
    this.mentionedType = mentionedType
    this.mentionedTargets = mentionedTargets
  }

  /** The content in one line. Notifications need the message to name people. */
  digest(_message?: Message) {
    return '...digest...'
  }

  encode(): MessagePayload {
    const { type, mentionedType, mentionedTargets, extra } = this
    return { type, mentionedType, mentionedTargets, extra }
  }

  /** Throws when the payload can't be read; `Message` knows what to do then. */
  decode(payload: MessagePayload) {
    this.type = payload.type ?? payload.messageContentType ?? this.type
    this.mentionedType = payload.mentionedType ?? 0
    this.mentionedTargets = payload.mentionedTarget ?? payload.mentionedTargets ?? []
    this.extra = payload.extra
    this.pushContent = payload.pushContent
  }
}
