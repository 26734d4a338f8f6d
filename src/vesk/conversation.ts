export const ConversationType = { Single: 0, Group: 1, ChatRoom: 2, Channel: 3 } as const

/** Names a conversation by its kind, its other side and its line, which is 0 in this app. */
export interface Conversation {
  type: number
  target: string
  line: number
}
