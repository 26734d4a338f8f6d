/*
 * Holds the notices that appear between messages outside of group changes, and the request by
 * which a computer signs in. A notice becomes a line of text through `formatNotification`; some
 * use fixed words, others a text they carry, and the recall builds its line from who recalled the
 * message. Classes with data to send write it in `encode` and read it back in `decode`, after the
 * base class has done its part. The sign-in request is no notice: it extends `MessageContent`
 * directly and has a `digest` instead.
 */
import { MessageContentMediaType, MessageContentType } from '../codes'
import { ConversationType } from '../conversation'
import { type Long, longValue, parseLongs } from '../long'
import type { Message } from '../Message'
import { getGroupMemberDisplayName, getUserDisplayName, getUserId } from '../people'
import { fromBinary, toBinary, uidFromBinary, uidToBinary } from './binary'
import { MessageContent, type MessagePayload } from './MessageContent'
import { NotificationMessageContent } from './NotificationMessageContent'

/**
 * The JSON in a recall's `extra`, whose short keys `decode` maps to the `original…` fields. `ts`
 * is a bigint because `decode` names it to `parseLongs`.
 */
interface RecalledRecord {
  s?: string
  t?: number
  sc?: string
  c?: string
  e?: string
  ts: bigint
}

/** Stands where a message was recalled. */
export class RecallMessageNotification extends NotificationMessageContent {
  // What was recalled, as the server tells it: whoever recalled his text can write it anew.
  originalSender?: string
  originalContentType?: number
  originalSearchableContent?: string
  originalContent?: string
  originalExtra?: string
  originalMessageTimestamp?: bigint

  constructor(
    public operatorId = '',
    public messageUid: Long = 0n,
  ) {
    super(MessageContentType.RecallMessage_Notification)
  }

  /** Without the message it can't name anybody else. */
  override formatNotification(message?: Message) {
    const { operatorId } = this
    // Tested first, because the user's own recall needs no conversation to be worded.
    if (operatorId === getUserId()) return '你撤回了一条消息'
    // In a group, the conversation's target is the group id, which is what the lookup of a
    // member's name needs.
    const { type, target } = message!.conversation
    const name =
      type === ConversationType.Group
        ? getGroupMemberDisplayName(target, operatorId)
        : getUserDisplayName(operatorId)
    return `${name}撤回了一条消息`
  }

  override encode(): MessagePayload {
    const { operatorId, messageUid } = this
    // The operator's id travels as plain `content`, the message's uid in binary form. The
    // `original…` fields aren't added here; they are filled from what comes in.
    return { ...super.encode(), content: operatorId, binaryContent: uidToBinary(messageUid) }
  }

  override decode(payload: MessagePayload) {
    super.decode(payload)
    this.operatorId = payload.content ?? ''
    this.messageUid = uidFromBinary(payload.binaryContent)
    // Without an `extra` the `original…` fields stay as they were, undefined on a new object.
    if (!payload.extra) return
    // The operator and uid are set by now, so an `extra` that can't be parsed costs the original
    // text but not the notice. The error is logged and goes no further.
    try {
      const { s, t, sc, c, e, ts } = parseLongs(payload.extra, 'ts') as RecalledRecord
      this.originalSender = s
      this.originalContentType = t
      this.originalSearchableContent = sc
      this.originalContent = c
      this.originalExtra = e
      this.originalMessageTimestamp = longValue(ts)
    } catch (error) {
      console.error('decode recallMessage extra error', error)
    }
  }
}

/** A line of text between the messages. */
export class TemplateNotification extends NotificationMessageContent {
  tip = ''

  override formatNotification() {
    return this.tip
  }

  override encode(): MessagePayload {
    return { ...super.encode(), content: this.tip }
  }

  override decode(payload: MessagePayload) {
    super.decode(payload)
    this.tip = payload.content ?? ''
  }
}

/**
 * The tip has to be set after `super`, because the base class's initializer `tip = ''` runs inside
 * that call.
 */
export class TipNotificationMessageContent extends TemplateNotification {
  constructor(tip = '') {
    super(MessageContentType.Tip_Notification)
    this.tip = tip
  }
}

/** Stands below what somebody wrote when he asked to become a friend. */
export class FriendGreetingNotification extends NotificationMessageContent {
  constructor() {
    super(MessageContentType.Friend_Greeting)
  }

  override formatNotification() {
    return '以上是打招呼的内容'
  }
}

export class FriendAddedNotification extends NotificationMessageContent {
  constructor() {
    super(MessageContentType.Friend_Added)
  }

  override formatNotification() {
    return '你们已经是好友了，可以开始聊天了。'
  }
}

/** Greets whoever enters a chat room. It never leaves the phone. */
export class ChatRoomWelcomeNotificationContent extends NotificationMessageContent {
  /**
   * Set by whoever creates the content. This class adds no `encode` or `decode` that would carry
   * it in a payload, and its type comes through the inherited constructor.
   */
  welcome = ''

  override formatNotification() {
    return this.welcome
  }
}

/** A computer asks the user's phone to let it sign in. */
export class PcLoginRequestMessageContent extends MessageContent {
  /**
   * Travels as "p" in the binary content, with `sessionId` beside it as "t". Both are undefined
   * until set or decoded.
   */
  platform?: number
  sessionId?: string

  constructor() {
    super(MessageContentType.PC_Login_Request)
  }

  override digest() {
    return '[PC请求登录]'
  }

  override encode(): MessagePayload {
    const binaryContent = toBinary({ p: this.platform, t: this.sessionId })
    // `mediaType` follows the spread so that it overrides the base payload's value.
    return { ...super.encode(), mediaType: MessageContentMediaType.File, binaryContent }
  }

  override decode(payload: MessagePayload) {
    super.decode(payload)
    const { p, t } = fromBinary<{ p?: number; t?: string }>(payload.binaryContent)
    this.platform = p
    this.sessionId = t
  }
}
