import type { SearchMemory } from '@/components/bar/SearchLayer.vue'
import { storage } from '@/platform/storage'

const historyKey = 'historySearchList'
const switchKey = 'isShowHotContent'

const read = () => storage.get<string[]>(historyKey) ?? []

/** What has been looked for in the mall. */
export const searchMemory: SearchMemory = {
  read,
  remember: text => storage.set(historyKey, [...new Set([text, ...read()])]),
  clear: () => storage.set(historyKey, []),
  hotWords: {
    read: () => storage.get<boolean>(switchKey) ?? true,
    write: isShown => storage.set(switchKey, isShown),
  },
}
