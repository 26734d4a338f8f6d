import { createStore, del, delMany, entries, get, set } from 'idb-keyval'
import { readLocalFile } from './uploader'

/*
 * What a person has entered and not sent yet. The phone may close the app at any moment, as when the camera needs its
 * memory, and a picture that has just been taken would be gone with it.
 */

interface Draft {
  savedAt: number
  /** JSON, in which a file stands by the address that it had. */
  text: string
  files: Map<string, Blob>
}

const store = createStore('drafts', 'drafts')
const localAddress = /blob:[^"]+/g
const lifetime = 30 * 86_400_000

/** A phone without room or storage costs the draft its survival, not the person the page. */
const memoryOnly = (error: unknown) => console.warn('drafts: kept in memory only', error)

let writes: Promise<unknown> = Promise.resolve()

function write(run: () => Promise<unknown>) {
  writes = writes.then(run).catch(memoryOnly)
}

/** Keeps a value that JSON can hold, with the files that it names by their `blob:` addresses. */
export const saveDraft = (key: string, value: unknown) =>
  write(async () => {
    const text = JSON.stringify(value)
    const files = new Map<string, Blob>()
    for (const [address] of text.matchAll(localAddress)) files.set(address, await readLocalFile(address))
    await set(key, { savedAt: Date.now(), text, files } satisfies Draft, store)
  })

export const dropDraft = (key: string) => write(() => del(key, store))

async function dropForgotten() {
  const drafts = await entries<string, Draft>(store)
  await delMany(
    drafts.filter(([, { savedAt }]) => Date.now() - savedAt > lifetime).map(([key]) => key),
    store,
  )
}

/** The value as it was saved last; its files have new addresses. */
export async function loadDraft<T>(key: string): Promise<T | undefined> {
  try {
    await writes
    const draft = await get<Draft>(key, store)
    write(dropForgotten)
    if (!draft) return undefined
    const { text, files } = draft
    return JSON.parse(text.replace(localAddress, old => URL.createObjectURL(files.get(old)!))) as T
  } catch (error) {
    memoryOnly(error)
    return undefined
  }
}
