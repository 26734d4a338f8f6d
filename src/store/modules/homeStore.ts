import { defineStore } from 'pinia'

/** What the company's home page showed last: it opens with that and changes it when the answers come. */
export const useHomeStore = defineStore('homeStore', {
  state: () => ({
    /** Positions of the operations that the user has chosen, from 1; unknown until the backend has told them. */
    operationOrder: undefined as Record<string, number> | undefined,
    /** How much waits for the user, by operation. */
    pendingCounts: {} as Record<string, number>,
    /** Numbers of devices, products and orders. */
    figures: {} as Record<string, number>,
  }),
})
