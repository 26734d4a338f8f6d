import { createStore, get, promisifyRequest } from 'idb-keyval'
import { storage } from '@/platform/storage'

/*
 * What this browser keeps of one person's chats. All his tabs write here, and one of them may have signed him out while
 * another is still writing: each transaction asks first whose chats these are.
 */

const ownerKey = 'owner'
/** Messages that the server hasn't taken yet, which outlive the sign-out, and settings. */
export const unsentKey = 'unsent '
export const unsetKey = 'unset '

/** What was to be stored while the page was closing: a transaction would no longer complete. */
interface LastWords {
  userId: string
  rows: [key: string, value: unknown][]
}
const lastWordsKey = 'chatLastWords'

/** Without storage, or with a full disk, the chat works, but nothing of it survives a reload. */
const memoryOnly = (error: unknown) => console.warn('chat: kept in memory only', error)

export function openStore() {
  const store = 'indexedDB' in globalThis ? createStore('chat', 'chat') : undefined
  /** Answers whether it is written; `run` says false where it has written nothing. */
  async function write(run: (rows: IDBObjectStore, owner: unknown) => unknown) {
    try {
      const answer = await store?.('readwrite', async rows => {
        const result = await run(rows, await promisifyRequest(rows.get(ownerKey)))
        await promisifyRequest(rows.transaction)
        return result
      })
      return Boolean(store) && answer !== false
    } catch (error) {
      memoryOnly(error)
      return false
    }
  }

  /** Writes rows together or not at all; `undefined` removes one. */
  const put = (userId: string, values: [key: string, value: unknown][]) =>
    write((rows, owner) => {
      if (owner !== userId) return false
      for (const [key, value] of values)
        if (value === undefined) rows.delete(key)
        else rows.put(value, key)
    })

  async function writeLastWords() {
    const { userId, rows } = storage.get<LastWords>(lastWordsKey) ?? {}
    if (!userId) return
    await put(userId, rows!)
    storage.remove(lastWordsKey)
  }

  let isClosing = false
  globalThis.addEventListener?.('pagehide', () => (isClosing = true))
  // A browser may have kept the page, and show it again.
  globalThis.addEventListener?.('pageshow', () => {
    isClosing = false
    void writeLastWords()
  })

  return {
    put,

    /** For plain values that may come with the end of the page, as what somebody was typing does. */
    putAtOnce(userId: string, key: string, value: object) {
      if (!isClosing) return void put(userId, [[key, value]])
      const { rows = [] } = storage.get<LastWords>(lastWordsKey) ?? {}
      storage.set(lastWordsKey, { userId, rows: [...rows, [key, value]] } satisfies LastWords)
    },

    /** Everything, by key, or only what waits: its keys come after the owner's. */
    async load({ onlyWaiting = false } = {}) {
      await writeLastWords()
      const read = store?.('readonly', async rows => {
        const range = onlyWaiting ? IDBKeyRange.lowerBound(ownerKey) : undefined
        const [keys, values] = await Promise.all([
          promisifyRequest(rows.getAllKeys(range)),
          promisifyRequest(rows.getAll(range)),
        ])
        return new Map(keys.map((key, index) => [key as string, values[index] as unknown]))
      })
      return (await read?.catch(memoryOnly)) || new Map<string, unknown>()
    },

    /** Makes it this person's store; what somebody else has left goes. */
    own: (userId: string) =>
      write((rows, owner) => {
        if (owner === userId) return
        rows.clear()
        rows.put(userId, ownerKey)
      }),

    /** True as well where nothing can be kept. */
    has: async (key: string) => !store || (await get(key, store).catch(() => true)) !== undefined,

    /** The person signs out. */
    leave: (userId: string) =>
      write(async (rows, owner) => {
        if (owner !== userId) return
        const keys = (await promisifyRequest(rows.getAllKeys())) as string[]
        const isWaiting = keys.some(key => key.startsWith(unsentKey))
        for (const key of keys)
          if (!key.startsWith(unsentKey) && !(isWaiting && key === ownerKey)) rows.delete(key)
      }),
  }
}

export type Store = ReturnType<typeof openStore>
