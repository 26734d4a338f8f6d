import { defineStore } from 'pinia'

/** The purchase being put together in the mall. */
export const useCartStore = defineStore('cartStore', { state: () => ({}) })
