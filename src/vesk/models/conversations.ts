import type { ConversationInfoRecord, ConversationSearchRecord } from '../client/ChatClient'
import { Conversation, ConversationType, toConversation } from '../conversation'
import { eq, numberValue } from '../long'
import { Message } from '../Message'
import { getGroupInfo, getUserDisplayName, getUserInfo } from '../people'

export class UnreadCount {
  unread = 0
  /** Messages that mention the user, and those that mention everybody in the group. */
  unreadMention = 0
  unreadMentionAll = 0
}

const unreadKeys = Object.keys(new UnreadCount()) as (keyof UnreadCount)[]

/** A row of the conversation list. */
export class ConversationInfo {
  conversation!: Conversation
  lastMessage?: Message
  timestamp = 0
  /** What the user has typed and not sent. */
  draft = ''
  unreadCount?: Partial<UnreadCount> = {}
  isTop = false
  isSilent = false

  static protoConversationToConversationInfo(record: ConversationInfoRecord) {
    return Object.assign(new ConversationInfo(), record, {
      conversation: toConversation(record.conversation ?? (record as Required<ConversationInfoRecord>)),
      lastMessage: Message.fromProtoMessage(record.lastMessage),
    })
  }

  /** Whether two rows tell the same about one conversation; where they stand in the list doesn't matter. */
  static equals(a?: ConversationInfo | null, b?: ConversationInfo | null) {
    return Boolean(
      a &&
      b &&
      a.conversation.equal(b.conversation) &&
      unreadKeys.every(key => a.unreadCount?.[key] === b.unreadCount?.[key]) &&
      a.lastMessage?.messageId === b.lastMessage?.messageId &&
      eq(a.timestamp, b.timestamp) &&
      a.draft === b.draft,
    )
  }

  portrait() {
    const { type, target } = this.conversation
    if (type === ConversationType.Single) return getUserInfo(target).portrait
    return type === ConversationType.Group ? getGroupInfo(target).portrait : ''
  }

  title() {
    const { type, target } = this.conversation
    if (type === ConversationType.Single) return getUserDisplayName(target)
    return type === ConversationType.Group ? getGroupInfo(target).name : target
  }
}

/** A conversation that a search has found. */
export class ConversationSearchResult {
  conversation!: Conversation
  /** Only where a single message matched. */
  matchMessage?: Message
  timestamp = 0
  matchCount = 0

  static fromProtoConversationSearchResult(record: ConversationSearchRecord) {
    const { conversation, marchedCount, marchedMessage, timestamp } = record
    return Object.assign(new ConversationSearchResult(), {
      conversation: toConversation(conversation),
      matchMessage: marchedCount === 1 ? Message.fromProtoMessage(marchedMessage) : undefined,
      timestamp: numberValue(timestamp),
      matchCount: marchedCount,
    })
  }
}

/** Until when somebody has read a conversation. */
export class ReadEntry {
  userId = ''
  conversation!: Conversation
  readTime = 0
}

/** A file that was sent in a conversation. */
export class FileRecord {
  userId = ''
  conversation!: Conversation
  messageUid = 0n
  name = ''
  url = ''
  size = 0
  downloadCount = 0
  timestamp = 0
}

/** Somebody who is mentioned in a text that is being typed. */
export class Mention {
  constructor(
    public start: number,
    public end: number,
    public uid: string,
    public isMentionAll: boolean,
  ) {}
}
