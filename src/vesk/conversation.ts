export const ConversationType = { Single: 0, Group: 1, ChatRoom: 2, Channel: 3 } as const

/** Names a conversation by its kind, its other side (a user, group, room or channel) and its line, 0 in this app. */
export class Conversation {
  type: number
  /** The kind again, under the name by which some clients know it. */
  conversationType: number
  target: string
  line: number

  constructor(type: number, target: string, line = 0) {
    this.type = type
    this.conversationType = type
    this.target = target
    this.line = line
  }

  /** Tells it from all others, as the key of a row. */
  get key() {
    return `${this.type} ${this.line} ${this.target}`
  }

  equal(other?: Pick<Conversation, 'type' | 'target' | 'line'> | null) {
    return other?.type === this.type && other.target === this.target && other.line === this.line
  }
}

/** A conversation as the client hands it over: its kind stands under either name, or both. */
export interface ConversationRecord {
  type?: number
  conversationType?: number
  target: string
  line: number
}

export const toConversation = ({ conversationType, type, target, line }: ConversationRecord) =>
  new Conversation((conversationType ?? type)!, target, line)
