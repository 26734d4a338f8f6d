import type { Answer, Done, Failure, MessageRecord, Notice } from '../client/ChatClient'
import { client } from '../client/client'
import type { MessageContent } from '../contents/MessageContent'
import type { Conversation } from '../conversation'
import { eventEmitter, EventType } from '../events'
import { fromJson, type Json, toJson } from '../json'
import { Message } from '../Message'
import { ConversationInfo } from '../models/conversations'

// How values cross to the client and back, so that an operation is one line.

export { list, one } from '../json'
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
  ((json && fromJson(json)) || []).map(Message.fromProtoMessage).filter(message => message !== undefined)

/** The callbacks with which an operation ends; whoever doesn't care leaves them out. */
export type Answers<T = void> = [success?: Answer<T> | null, fail?: Failure | null]

/** The callbacks as the client wants them. `convert` makes of its answer what the caller gets. */
export function answers<T>(success?: Answer<T> | null, fail?: Failure | null): Done<T>
export function answers<T, Raw>(
  success: Answer<T> | null | undefined,
  fail: Failure | null | undefined,
  convert: (answer: Raw) => T,
): Done<Raw>
export function answers(
  success?: Answer<unknown> | null,
  fail?: Failure | null,
  convert = (answer: unknown) => answer,
): Done<unknown> {
  return [answer => success?.(convert(answer)), errorCode => fail?.(errorCode)]
}

export const getConversationInfo = (conversation: Conversation) =>
  ConversationInfo.protoConversationToConversationInfo(
    fromJson(client.getConversationInfo(text(conversation))),
  )

/** Reads a conversation again after a change, and tells everybody. */
export const told = (conversation: Conversation) =>
  void eventEmitter.emit(EventType.ConversationInfoUpdate, getConversationInfo(conversation))
