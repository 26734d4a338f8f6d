import { defineStore } from 'pinia'
import type { Conversation } from '@/vesk/conversation'
import { useLoginStore } from './loginStore'

type ConversationName = Pick<Conversation, 'type' | 'target' | 'line'>

/** The conversations of the signed-in user. */
export const useChatStore = defineStore('chatStore', {
  state: () => ({
    conversation: { unreadCount: 0 },
    /** What the conversation page shows. */
    currentConversation: undefined as ConversationName | undefined,
  }),
  actions: {
    /** The tab of the messages counts unread chats, too. */
    setUnreadCount(count: number) {
      this.conversation.unreadCount = count
      useLoginStore().setChatMesgCount(count)
    },
    setCurrentConversation(conversation: ConversationName) {
      this.currentConversation = conversation
    },
  },
})
