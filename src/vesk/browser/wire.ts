import type { MessagePayload } from '../contents/MessageContent'
import type { ConversationRecord } from '../conversation'
import type { Fields } from '../json'
import type { GroupInfo } from '../models/groups'
import type { GroupMember } from '../models/GroupMember'
import type { UserInfo, UserSettingEntry } from '../models/users'
import type { OnlineStateRecord, TimeEntry } from '../client/ChatClient'

/* What the browser's client and the sandbox's chat server say to each other. */

export type Place = Required<ConversationRecord>

export const placeOf = ({ conversationType, type, target, line }: ConversationRecord): Place => {
  const kind = (conversationType ?? type)!
  return { type: kind, conversationType: kind, target, line }
}

/** Names a conversation in settings and stores. */
export const placeKey = ({ conversationType, type, target, line }: ConversationRecord) =>
  `${conversationType ?? type}-${line}-${target}`

export function readPlace(key: string) {
  const [type, line, ...target] = key.split('-')
  return placeOf({ type: Number(type), line: Number(line), target: target.join('-') })
}

/** Uids grow with time, and count milliseconds in their upper part. */
const countBits = 20n
export const uidAt = (time: number, count = 0) => (BigInt(time) << countBits) + BigInt(count)
export const timeOf = (uid: string) => Number(BigInt(uid) >> countBits)

export const isNewer = (uid: string, other: string) =>
  uid.length === other.length ? uid > other : uid.length > other.length

export interface WireMessage {
  uid: string
  time: number
  sender: string
  /** As the receiver sees it. */
  conversation: Place
  content: MessagePayload
  /** One of `PersistFlag`. */
  flag: number
  /** Grows when the content is replaced, as by a recall. */
  edition: number
  /** What the sender's client has called the message; only his own clients hear it. */
  key?: string
}

export interface ReadMark {
  userId: string
  conversation: Place
  readDt: number
}

export type Person = Fields<UserInfo> & { uid: string }
export type Group = Fields<GroupInfo> & { target: string }
export type Members = { groupId: string; members: Fields<GroupMember>[] }
export type Setting = Required<Fields<UserSettingEntry>>

/** The present state of what has changed; applying it twice does no harm. */
export interface Changes {
  users?: Person[]
  groups?: Group[]
  members?: Members[]
  friends?: string[]
  settings?: Setting[]
  messages?: WireMessage[]
  /** Uids. */
  deleted?: string[]
  reads?: ReadMark[]
  delivered?: TimeEntry[]
  online?: OnlineStateRecord[]
  /** Passing signals, as of somebody who types. */
  signals?: WireMessage[]
}

/** A line of the stream. */
export interface Batch extends Changes {
  /** Another one than before: the server has started anew. */
  world: string
  /** From where to go on after a break. */
  next: number
  /** Others follow at once. */
  more: boolean
  /** The server's clock. */
  time: number
  /** Takes the place of all that the client has. */
  isWhole?: boolean
}

/** What a client asks for; each question has a key, and the same key always gets the same answer. */
export interface ServerCalls {
  send(message: { conversation: Place; content: MessagePayload; flag: number; to: string[] }): void
  recall(message: { uid: string }): void
  deleteMessage(message: { uid: string }): void
  set(setting: { scope: number; key: string; value: string }): void
  history(page: { conversation: Place; before: string; count: number; types: number[] }): WireMessage[]
  watch(targets: { type: number; targets: string[] }): OnlineStateRecord[]
  createGroup(group: {
    groupId: string
    type: number
    name: string
    portrait: string
    extra: string
    memberIds: string[]
    notice: MessagePayload | ''
  }): string
  addMembers(change: GroupCall & { memberIds: string[] }): void
  kickoffMembers(change: GroupCall & { memberIds: string[] }): void
  quitGroup(change: GroupCall): void
  dismissGroup(change: GroupCall): void
  /** `type` is one of `ModifyGroupInfoType`. */
  modifyGroupInfo(change: GroupCall & { type: number; value: string }): void
  modifyGroupAlias(change: GroupCall & { alias: string }): void
}

interface GroupCall {
  groupId: string
  /** What the group reads about it; without one the server writes it. */
  notice: MessagePayload | ''
}

export type CallName = keyof ServerCalls
export type Sent<N extends CallName> = Parameters<ServerCalls[N]>[0]
export type Given<N extends CallName> = ReturnType<ServerCalls[N]>

/** `error` is one of `ErrorCode`. The changes are those that the call has made, so that they are there at once. */
export type Reply<N extends CallName = CallName> = { error: number } | { given: Given<N>; changes: Changes }
