import { defineStore } from 'pinia'

/** The conversations of the signed-in user. */
export const useChatStore = defineStore('chatStore', {
  state: () => ({ conversation: { unreadCount: 0 } }),
})
