import { inject, watch } from 'vue'
import { pageKey, type Page } from '@/runtime'
import { livePages } from '@/runtime/openPages'

/* A picked file stays in memory as long as its `blob:` address is valid. */

const files = new Map<Page, Set<string>>()

/** What was being sent when the person left may still need its files. */
const timeToSend = 120_000

export const isLocalFile = (address: string) => address.startsWith('blob:')
export const freeFile = (address: string) => URL.revokeObjectURL(address)

watch(livePages, pages => {
  for (const [page, addresses] of files) {
    if (pages.includes(page)) continue
    files.delete(page)
    setTimeout(() => addresses.forEach(freeFile), timeToSend)
  }
})

/** Answers a function that binds files, by their addresses, to the page: they are freed when it has gone. */
export function usePageFiles() {
  const page = inject(pageKey, undefined)?.page
  return (address: string) => {
    if (!page || !isLocalFile(address)) return
    if (!files.has(page)) files.set(page, new Set())
    files.get(page)!.add(address)
  }
}
