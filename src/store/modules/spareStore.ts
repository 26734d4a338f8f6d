import { defineStore } from 'pinia'

/** The chosen lines of stock-in and stock-out documents. */
export const useSpareStore = defineStore('spareStore', { state: () => ({}) })
