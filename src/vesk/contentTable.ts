import { MessageContentType, PersistFlag } from './codes'
import { DeleteMessageContent, MarkUnreadMessageContent, TypingMessageContent } from './contents/signals'
import { MessageConfig } from './registry'

const { No_Persist, Transparent } = PersistFlag

/* Every type of content that the app reads, and what becomes of its messages. */

MessageConfig.registerMessageContent('typing', Transparent, MessageContentType.Typing, TypingMessageContent)
MessageConfig.registerMessageContent(
  'delete',
  No_Persist,
  MessageContentType.DeleteMessage_Notification,
  DeleteMessageContent,
)
MessageConfig.registerMessageContent(
  'markUnreadMessage',
  No_Persist,
  MessageContentType.Mark_Unread_Sync,
  MarkUnreadMessageContent,
)
