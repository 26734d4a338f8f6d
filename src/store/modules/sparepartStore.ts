import { defineStore } from 'pinia'

/** The spare parts chosen for an application. */
export const useSparepartStore = defineStore('sparepartStore', { state: () => ({}) })
