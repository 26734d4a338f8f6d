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

type Row = [key: string, value: unknown]

/** What was being stored when the page closed, which may have broken the transaction off. */
interface LastWords {
  userId: string
  rows: Row[]
}
const lastWordsKey = 'chatLastWords'

function leaveWords({ userId, rows }: LastWords) {
  if (!rows.length) return
  const left = storage.get<LastWords>(lastWordsKey)
  const before = left?.userId === userId ? left.rows : []
  storage.set(lastWordsKey, { userId, rows: [...before, ...rows] } satisfies LastWords)
}

/** Only what the server hasn't got, and no files: the page has no time for them. */
const isLastWord = ([key, value]: Row) =>
  (key.startsWith(unsentKey) && !(value as { file?: Blob } | undefined)?.file) || key.startsWith(unsetKey)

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

  const unfinished = new Set<LastWords>()

  /** Writes rows together or not at all; one without a value is removed. */
  async function put(userId: string, values: Row[]) {
    const words = { userId, rows: values.filter(isLastWord) }
    unfinished.add(words)
    const isWritten = await write((rows, owner) => {
      if (owner !== userId) return false
      for (const [key, value] of values)
        // JSON has no `undefined`.
        if (value === undefined || value === null) rows.delete(key)
        else rows.put(value, key)
    })
    unfinished.delete(words)
    return isWritten
  }

  async function writeLastWords() {
    const { userId, rows } = storage.get<LastWords>(lastWordsKey) ?? {}
    if (!userId) return
    await put(userId, rows!)
    storage.remove(lastWordsKey)
  }

  let isClosing = false
  globalThis.addEventListener?.('pagehide', () => {
    isClosing = true
    for (const words of unfinished) leaveWords(words)
  })
  // A browser may have kept the page, and show it again.
  globalThis.addEventListener?.('pageshow', () => {
    isClosing = false
    void writeLastWords()
  })

  return {
    put,

    /** For plain values that may come with the end of the page, as what somebody was typing does. */
    putAtOnce(userId: string, key: string, value: object) {
      if (isClosing) leaveWords({ userId, rows: [[key, value]] })
      else void put(userId, [[key, value]])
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
