/*
 * Turns the messages of calls and conferences into payloads and back. `CallContent` carries the
 * call's id in `content`, and its subclasses put their own data into `binaryContent`: as JSON, as
 * a bare 1 or 0, or as plain text. Each `encode` spreads the payload of its base first and then
 * lays its own members over it; each `decode` lets the base read first. Two contents descend from
 * `NotificationMessageContent` instead, and therefore handle the call's id themselves.
 */
import { b64_to_utf8, utf8_to_b64 } from '../base64'
import { MessageContentType } from '../codes'
import { type Long, longValue, parseLongs, stringifyLongs } from '../long'
import { fromBinary, toBinary } from './binary'
import { MessageContent, type MessagePayload } from './MessageContent'
import { NotificationMessageContent } from './NotificationMessageContent'

// How calls and conferences are arranged. The call kit does that; the app shows call records and invitations.

export const CallState = {
  STATUS_IDLE: 0,
  STATUS_OUTGOING: 1,
  STATUS_INCOMING: 2,
  STATUS_CONNECTING: 3,
  STATUS_CONNECTED: 4,
} as const

/**
 * These numbers travel as `s` in a call's record and as `r` when it ends, so a changed value would
 * be misread by other clients.
 */
export const CallEndReason = {
  REASON_Unknown: 0,
  REASON_Busy: 1,
  REASON_SignalError: 2,
  REASON_Hangup: 3,
  REASON_MediaError: 4,
  REASON_RemoteHangup: 5,
  REASON_OpenCameraFailure: 6,
  REASON_Timeout: 7,
  REASON_AcceptByOtherClient: 8,
  REASON_AllLeft: 9,
  RemoteBusy: 10,
  RemoteTimeout: 11,
  RemoteNetworkError: 12,
  RoomDestroyed: 13,
  RoomNotExist: 14,
  RoomParticipantsFull: 15,
} as const

/** Flags travel as 1 and 0. */
const flag = (value?: boolean) => Number(Boolean(value))

/** The base of contents that belong to a call or conference. Most of them pass unseen. */
class CallContent extends MessageContent {
  /**
   * Travels as the payload's `content`, which is therefore taken for subclasses.
   */
  callId?: string

  /**
   * Empty, so that nothing is shown for it; contents with something to tell override this.
   */
  override digest() {
    return ''
  }

  override encode(): MessagePayload {
    return { ...super.encode(), content: this.callId }
  }

  override decode(payload: MessagePayload) {
    super.decode(payload)
    this.callId = payload.content
  }
}

/** The record of a call. */
export class CallStartMessageContent extends CallContent {
  targetIds: string[] = []
  connectTime?: number
  endTime?: number
  /** One of `CallEndReason`. */
  status?: number
  audioOnly?: boolean
  pin?: string

  constructor(mentionedType?: number, mentionedTargets?: string[]) {
    super(MessageContentType.VOIP_CONTENT_TYPE_START, mentionedType, mentionedTargets)
  }

  override digest() {
    return this.audioOnly ? '[语音通话]' : '[视频通话]'
  }

  /**
   * Names the first person twice: with A and B called, `ts` holds both and `t` holds A, for
   * readers that know one person only.
   */
  override encode(): MessagePayload {
    const { connectTime, endTime, status, audioOnly, targetIds, pin } = this
    const record = {
      c: connectTime,
      e: endTime,
      s: status,
      a: flag(audioOnly),
      ts: targetIds,
      t: targetIds[0],
      p: pin,
    }
    return { ...super.encode(), binaryContent: toBinary(record) }
  }

  override decode(payload: MessagePayload) {
    super.decode(payload)
    // No 64-bit members are named here, so both times come back as ordinary numbers.
    const { c, e, s, a, ts, t, p } = fromBinary<{
      c?: number
      e?: number
      s?: number
      a?: number
      ts?: string[]
      t: string
      p?: string
    }>(payload.binaryContent)
    this.connectTime = c
    this.endTime = e
    this.status = s
    // A record without the flag counts as a call with pictures.
    this.audioOnly = a === 1
    // Older clients call one person only.
    this.targetIds = ts ?? [t]
    this.pin = p
  }
}

/** The base of contents that say only whether a call does without pictures. */
class CallMediaContent extends CallContent {
  audioOnly?: boolean

  /**
   * The whole `binaryContent` is the single character 1 or 0, not JSON, so a subclass with more to
   * say has to put it elsewhere. An unset flag goes out as 0.
   */
  override encode(): MessagePayload {
    return { ...super.encode(), binaryContent: utf8_to_b64(String(flag(this.audioOnly))) }
  }

  override decode(payload: MessagePayload) {
    super.decode(payload)
    // Anything but "1" reads as a call with pictures.
    this.audioOnly = b64_to_utf8(payload.binaryContent!) === '1'
  }
}

/**
 * The flag already fills `binaryContent`, so the uid travels as JSON in `extra`.
 */
export class CallAnswerMessageContent extends CallMediaContent {
  /** The message that called. */
  inviteMessageUid?: Long

  constructor(mentionedType?: number, mentionedTargets?: string[]) {
    super(MessageContentType.VOIP_CONTENT_TYPE_ACCEPT, mentionedType, mentionedTargets)
  }

  /**
   * Needs `inviteMessageUid` to be set beforehand. The `extra` written here replaces the one that
   * the base has put in.
   */
  override encode(): MessagePayload {
    return { ...super.encode(), extra: stringifyLongs({ u: longValue(this.inviteMessageUid!) }, 'u') }
  }

  override decode(payload: MessagePayload) {
    super.decode(payload)
    // Naming `u` keeps all digits of the uid, which may be too large for a number. Without `extra`
    // the uid stays as it was.
    if (payload.extra) this.inviteMessageUid = longValue((parseLongs(payload.extra, 'u') as { u: bigint }).u)
  }
}

/**
 * Carries the flag alone; unlike `CallAnswerMessageContent` it names no calling message, and
 * `extra` stays that of the base.
 */
export class CallAnswerTMessageContent extends CallMediaContent {
  constructor(mentionedType?: number, mentionedTargets?: string[]) {
    super(MessageContentType.VOIP_CONTENT_TYPE_ACCEPT_T, mentionedType, mentionedTargets)
  }
}

/** Changes a call with pictures into one without, or back. */
export class CallModifyMessageContent extends CallMediaContent {
  constructor(mentionedType?: number, mentionedTargets?: string[]) {
    super(MessageContentType.VOIP_CONTENT_TYPE_MODIFY, mentionedType, mentionedTargets)
  }
}

export class CallByeMessageContent extends CallContent {
  /** One of `CallEndReason`. */
  reason?: number
  inviteMsgUid?: Long

  constructor(mentionedType?: number, mentionedTargets?: string[]) {
    super(MessageContentType.VOIP_CONTENT_TYPE_END, mentionedType, mentionedTargets)
  }

  override encode(): MessagePayload {
    const { reason, inviteMsgUid } = this
    // The same JSON goes out twice, in base64 as `binaryContent` and readable as `pushData`. A
    // hangup gives {"r":3,"u":75735276990792721}, with the uid unquoted.
    const json = stringifyLongs({ r: reason, u: inviteMsgUid }, 'u')
    return { ...super.encode(), binaryContent: utf8_to_b64(json), pushData: json }
  }

  override decode(payload: MessagePayload) {
    super.decode(payload)
    // Reads `binaryContent` alone; the copy in `pushData` isn't looked at.
    const { r, u } = fromBinary<{ r?: number; u?: bigint }>(payload.binaryContent, 'u')
    this.reason = r
    this.inviteMsgUid = u
  }
}

/** What the call engines tell each other. */
export class CallSignalMessageContent extends CallContent {
  /**
   * Passed on as plain text and never parsed here, so its format is a matter between the two
   * engines.
   */
  payload?: string

  constructor(mentionedType?: number, mentionedTargets?: string[]) {
    super(MessageContentType.VOIP_CONTENT_TYPE_SIGNAL, mentionedType, mentionedTargets)
  }

  override encode(): MessagePayload {
    // An unset signal goes out as empty text.
    return { ...super.encode(), binaryContent: utf8_to_b64(this.payload ?? '') }
  }

  override decode(payload: MessagePayload) {
    super.decode(payload)
    this.payload = b64_to_utf8(payload.binaryContent!)
  }
}

/** Somebody in a call, as the call engine describes him. */
export interface ParticipantStatus {
  userId: string
  acceptTime?: number
  joinTime?: number
  videoMuted?: boolean
}

/**
 * Its base knows nothing of calls, so `callId` is written to and read from `content` here.
 */
export class AddParticipantsMessageContent extends NotificationMessageContent {
  callId?: string
  /** Who has added them. */
  initiator?: string
  audioOnly?: boolean
  pin?: string
  participants?: string[]
  existParticipants?: ParticipantStatus[]

  constructor() {
    super(MessageContentType.VOIP_CONTENT_TYPE_ADD_PARTICIPANT)
  }

  override formatNotification() {
    return 'add participant'
  }

  override encode(): MessagePayload {
    const { callId, initiator, audioOnly, pin, participants, existParticipants } = this
    // `audioOnly` becomes 1 or 0, while the participants go as they are, `videoMuted` within them
    // as a real boolean.
    const record = { initiator, audioOnly: flag(audioOnly), pin, participants, existParticipants }
    return { ...super.encode(), content: callId, binaryContent: toBinary(record) }
  }

  override decode(payload: MessagePayload) {
    super.decode(payload)
    const record = fromBinary<{
      initiator?: string
      audioOnly?: number
      pin?: string
      participants?: string[]
      existParticipants?: ParticipantStatus[]
    }>(payload.binaryContent)
    this.callId = payload.content
    this.initiator = record.initiator
    // Compared with the number 1, the form in which `encode` writes it; a missing flag gives
    // false.
    this.audioOnly = record.audioOnly === 1
    this.pin = record.pin
    this.participants = record.participants
    this.existParticipants = record.existParticipants
  }
}

/**
 * Like `AddParticipantsMessageContent` it looks after `callId` itself.
 */
export class MuteVideoMessageContent extends NotificationMessageContent {
  callId?: string
  videoMuted?: boolean
  existParticipants?: ParticipantStatus[]

  constructor() {
    super(MessageContentType.VOIP_CONTENT_TYPE_MUTE_VIDEO)
  }

  override formatNotification() {
    return 'mute video'
  }

  override encode(): MessagePayload {
    const { callId, existParticipants, videoMuted } = this
    // `videoMuted` stands in the JSON as true or false here, not as 1 or 0 like the flags of other
    // call contents. Readers of the record depend on that difference.
    return { ...super.encode(), content: callId, binaryContent: toBinary({ existParticipants, videoMuted }) }
  }

  override decode(payload: MessagePayload) {
    super.decode(payload)
    const { existParticipants, videoMuted } = fromBinary<{
      existParticipants?: ParticipantStatus[]
      videoMuted?: boolean
    }>(payload.binaryContent)
    this.callId = payload.content
    this.existParticipants = existParticipants
    this.videoMuted = videoMuted
  }
}

export class ConferenceInviteMessageContent extends CallContent {
  constructor(
    public override callId?: string,
    public host?: string,
    public title?: string,
    public desc?: string,
    public startTime?: number,
    public audioOnly?: boolean,
    /** Whoever joins listens, and doesn't speak. */
    public audience?: boolean,
    /** For very many people. */
    public advanced?: boolean,
    /** Needed to join. */
    public pin?: string,
  ) {
    // With each parameter optional, an empty invitation can be made first and filled by `decode`.
    super(MessageContentType.CONFERENCE_CONTENT_TYPE_INVITE)
  }

  override digest() {
    return '[会议邀请]'
  }

  override encode(): MessagePayload {
    const { host, startTime, title, desc, audience, advanced, audioOnly, pin } = this
    // Two flags keep their full names, because `a` is taken by `audioOnly`. In
    // `ConferenceChangeModeContent` the same letter stands for `audience`.
    const record = {
      h: host,
      s: startTime,
      t: title,
      d: desc,
      audience: flag(audience),
      advanced: flag(advanced),
      a: flag(audioOnly),
      p: pin,
    }
    return { ...super.encode(), binaryContent: toBinary(record) }
  }

  override decode(payload: MessagePayload) {
    super.decode(payload)
    // An invitation without a record keeps its present fields and the call's id, where
    // `fromBinary` would throw.
    if (!payload.binaryContent) return
    const { h, s, t, d, audience, advanced, a, p } = fromBinary<{
      h?: string
      s?: number
      t?: string
      d?: string
      audience?: number
      advanced?: number
      a?: number
      p?: string
    }>(payload.binaryContent)
    this.host = h
    this.startTime = s
    this.title = t
    this.desc = d
    // Takes 1 and true alike. A missing flag becomes NaN, which isn't above 0, and so gives false.
    this.audience = Number(audience) > 0
    this.advanced = Number(advanced) > 0
    this.audioOnly = Number(a) > 0
    this.pin = p
  }
}

/** Makes a speaker a listener, or the other way round. */
export class ConferenceChangeModeContent extends CallContent {
  constructor(
    public override callId?: string,
    public audience?: boolean,
  ) {
    super(MessageContentType.CONFERENCE_CONTENT_TYPE_CHANGE_MODE)
  }

  override encode(): MessagePayload {
    // Written as a boolean, without `flag`, unlike the invitation's `audience`.
    return { ...super.encode(), binaryContent: toBinary({ a: this.audience }) }
  }

  override decode(payload: MessagePayload) {
    super.decode(payload)
    if (!payload.binaryContent) return
    // Accepts a boolean as well as 1 or 0, whichever the sender writes.
    this.audience = Boolean(fromBinary<{ a?: boolean | number }>(payload.binaryContent).a)
  }
}

/**
 * The call's id is its whole message, so the `encode` and `decode` of `CallContent` suffice.
 */
export class ConferenceKickoffMemberMessageContent extends CallContent {
  constructor(public override callId?: string) {
    super(MessageContentType.CONFERENCE_CONTENT_TYPE_KICKOFF_MEMBER)
  }
}
