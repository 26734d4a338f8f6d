import type { Answer, Done, Failure, MessageRecord, Notice } from '../client/ChatClient'
import { client } from '../client/client'
import type { MessageContent } from '../contents/MessageContent'
import type { Conversation } from '../conversation'
import { eventEmitter, EventType } from '../events'
import { type Fields, fromJson, items, type Json, list, one, toJson } from '../json'
import { Message } from '../Message'
import { ConversationInfo } from '../models/conversations'
import { connected } from '../people'

// How values cross to the client and back, so that an operation is one line.

export { items, list, one } from '../json'
export { stringValue as uid } from '../long'

/** A conversation for the client. Fields that begin with "_" are for our screens and stay here. */
export const text = (conversation: Conversation) =>
  JSON.stringify(conversation, (key, value: unknown) =>
    key.startsWith('_') ? undefined : value,
  ) as Json<Conversation>

export const payload = (content: MessageContent) => toJson(content.encode())

/** What a group reads about a change; without a content of ours the server finds the words. */
export const notice = (content?: MessageContent): Notice => toJson(content?.encode() ?? '')

/** Messages of the client, without those that can't be shown. */
export const messages = (json: Json<MessageRecord[] | null>) =>
  items(json)
    .map(Message.fromProtoMessage)
    .filter(message => message !== undefined)

/** The callbacks with which an operation ends; whoever doesn't care leaves them out. */
export type Answers<T = void> = [success?: Answer<T> | null, fail?: Failure | null]

/** A callback that falls silent when the user signs out: what he has asked is nobody else's business. */
export function untilDeparture<T extends unknown[]>(callback: (...values: T) => void) {
  const { departures } = connected
  return (...values: T) => {
    if (connected.departures === departures) callback(...values)
  }
}

/** The callbacks as the client wants them. */
export const answers = <T = void>(...[success, fail]: Answers<T>): Done<T> => [
  untilDeparture(answer => success?.(answer)),
  untilDeparture(errorCode => fail?.(errorCode)),
]

/** The same for a caller who gets what `convert` makes of the client's answer. */
export const answersAs = <T, Raw>(convert: (answer: Raw) => T, ...[success, fail]: Answers<T>) =>
  answers<Raw>(answer => success?.(convert(answer)), fail)

/** Records in an answer as our models, for `convert`. */
export const asOne =
  <T extends object>(Model: new () => T) =>
  (json: Json<Fields<T>>) =>
    one(Model, json)
export const asList =
  <T extends object>(Model: new () => T) =>
  (json: Json<Fields<T>[]>) =>
    list(Model, json)

/** Some questions fail with code 0 where there is just nothing new. */
export const exceptZero =
  (fail?: Failure | null): Failure =>
  errorCode => {
    if (errorCode) fail?.(errorCode)
  }

export const getConversationInfo = (conversation: Conversation) =>
  ConversationInfo.protoConversationToConversationInfo(
    fromJson(client.getConversationInfo(text(conversation))),
  )

/** Reads a conversation again after a change, and tells everybody. */
export const told = (conversation: Conversation) =>
  void eventEmitter.emit(EventType.ConversationInfoUpdate, getConversationInfo(conversation))
