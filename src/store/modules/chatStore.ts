import { defineStore } from 'pinia'
import type { Conversation } from '@/vesk/conversation'

/** The conversations of the signed-in user. */
export const useChatStore = defineStore('chatStore', {
  state: () => ({
    conversation: { unreadCount: 0 },
    /** What the conversation page shows. */
    currentConversation: undefined as Conversation | undefined,
  }),
  actions: {
    setCurrentConversation(conversation: Conversation) {
      this.currentConversation = conversation
    },
  },
})
