import { MessageStatus } from '@/vesk/codes'
import { NotificationMessageContent } from '@/vesk/contents/NotificationMessageContent'
import { ConversationType } from '@/vesk/conversation'
import { getDraftText } from './drafts'
import type { ShownConversation } from './state'

/** What the list says of a conversation: a mark that catches the eye, and what was said last. */
export function getSummary({ conversation, draft, lastMessage, unreadCount }: ShownConversation) {
  const { unreadMention = 0, unreadMentionAll = 0 } = unreadCount ?? {}
  const typed = getDraftText({ draft })
  const isMentioned = unreadMention + unreadMentionAll > 0
  if (typed && !isMentioned) return { mark: '[草稿]', text: typed }
  const mark = isMentioned ? '[有人@我]' : ''
  if (!lastMessage) return { mark, text: '' }
  const { _from, direction, messageContent, status } = lastMessage
  const isNamed =
    conversation.type === ConversationType.Group &&
    direction !== 0 &&
    !(messageContent instanceof NotificationMessageContent)
  const words = messageContent.digest(lastMessage)
  return {
    mark: !mark && !direction && status === MessageStatus.SendFailure ? '[发送失败]' : mark,
    text: isNamed ? `${_from!._displayName}：${words}` : words,
  }
}
