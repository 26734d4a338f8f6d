import { CompositeMessageContent } from '@/vesk/contents/CompositeMessageContent'
import type { MessageContent } from '@/vesk/contents/MessageContent'
import { TextMessageContent } from '@/vesk/contents/text'
import { type Conversation, ConversationType } from '@/vesk/conversation'
import { numberValue } from '@/vesk/long'
import type { Message } from '@/vesk/Message'
import type { UserInfo } from '@/vesk/models/users'
import { VeskManager } from '@/vesk/VeskManager'
import { createConversation, getUserInfos } from './contacts'
import { withChanges } from './state'
import { untilAnswered } from './untilAnswered'

/** How messages are forwarded: one as it is, several one after the other, or several as one chat history. */
export const ForwardType = { NORMAL: 0, ONE_BY_ONE: 1, COMPOSITE: 2 } as const

/** The title of a chat history. */
export function getHistoryTitle({ type, target }: Conversation) {
  if (type !== ConversationType.Single) return '群的聊天记录'
  const names = getUserInfos([VeskManager.getUserId(), target]).map(user => user._displayName)
  return `${names.join('和')}的聊天记录`
}

/** Several messages as one, in the order in which they were written, however they were chosen. */
export function toHistory(messages: Message[]) {
  const content = new CompositeMessageContent()
  content.title = getHistoryTitle(messages[0]!.conversation)
  content.setMessages(
    messages.toSorted((one, other) => numberValue(one.timestamp) - numberValue(other.timestamp)),
  )
  return content
}

/** Who was called by name in one conversation is not called in another one. */
const withoutMentions = (content: MessageContent) =>
  withChanges(content, { mentionedType: 0, mentionedTargets: [] })

/** `forwardType` is one of `ForwardType`; the text goes after the messages. */
export function forwardMessage(
  forwardType: number,
  targets: Conversation[],
  messages: Message[],
  text?: string,
) {
  if (!messages.length) return
  const contents =
    forwardType === ForwardType.COMPOSITE
      ? [toHistory(messages)]
      : messages.map(({ messageContent }) => withoutMentions(messageContent))
  if (text) contents.push(new TextMessageContent(text))
  for (const target of targets)
    for (const content of contents) VeskManager.sendConversationMessage(target, content)
}

/** Answers whether the messages went on, as soon as the new conversation is there. */
export const forwardByCreateConversation = (
  forwardType: number,
  users: UserInfo[],
  messages: Message[],
  text?: string,
) =>
  untilAnswered('createConversation', '新建聊天失败，消息没有转发', (succeed, fail) => {
    const forward = (created: Conversation) => {
      forwardMessage(forwardType, [created], messages, text)
      succeed()
    }
    createConversation(users, forward, fail)
  })
