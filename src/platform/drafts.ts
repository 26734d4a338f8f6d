import { createStore, delMany, entries, get, getMany, promisifyRequest, set } from 'idb-keyval'
import { storage } from './storage'
import { readLocalFile } from './uploader'

/*
 * What a person has entered and not sent yet. The phone may close the app at any moment, as when the camera needs its
 * memory, and a picture that has just been taken would be gone with it.
 */

interface Draft {
  savedAt: number
  /** JSON, in which a file stands by its name. */
  text: string
}

const store = createStore('drafts', 'drafts')
const lifetime = 30 * 86_400_000

/* Files lie beside their draft, so that typing a letter doesn't write a video anew. */

const fileKey = (key: string, name = '') => `${key}\0${name}`
const startingWith = (text: string) => IDBKeyRange.bound(text, `${text}\uffff`)

/** A file is named after the address that it had when it was first saved; after a restart it has another one. */
const localAddress = /blob:[^"]+/g
const names = new Map<string, string>()
const nameOf = (address: string) => names.get(address) ?? address

/** When the storage is full or missing, the page works as usual, but its draft doesn't survive a reload. */
const hasStorage = 'indexedDB' in globalThis
const memoryOnly = (error: unknown) => console.warn('drafts: kept in memory only', error)

let writes: Promise<unknown> = Promise.resolve()

function write(run: () => Promise<unknown>) {
  if (hasStorage) writes = writes.then(run).catch(memoryOnly)
}

const remove = (...keys: (string | IDBKeyRange)[]) =>
  store('readwrite', async drafts => {
    for (const key of keys) drafts.delete(key)
    await promisifyRequest(drafts.transaction)
  })

/**
 * IndexedDB may not finish a write while the app is being closed: until it has, the latest texts lie in `storage`. Like
 * all drafts they outlive a session that ends by itself.
 */
const latestKey = 'latestDrafts'
const latest = () => storage.get<Record<string, string>>(latestKey) ?? {}
const noteLatest = (key: string, text?: string) =>
  storage.set(latestKey, { ...latest(), [key]: text }, { until: 'uninstall' })

async function keepText(key: string, text: string) {
  await set(key, { savedAt: Date.now(), text } satisfies Draft, store)
  if (latest()[key] === text) noteLatest(key)
}

/** What the last run of the app has left unfinished. */
async function keepLatest() {
  for (const [key, text] of Object.entries(latest())) await keepText(key, text)
}

/** Keeps a value that JSON can hold, with the files that it names by their `blob:` addresses. */
export function saveDraft(key: string, value: unknown) {
  const text = JSON.stringify(value)
  const named = text.replace(localAddress, nameOf)
  if (hasStorage) noteLatest(key, named)
  write(async () => {
    const present = new Set<unknown>(
      await store('readonly', drafts => promisifyRequest(drafts.getAllKeys(startingWith(fileKey(key))))),
    )
    for (const address of new Set(text.match(localAddress))) {
      const file = fileKey(key, nameOf(address))
      if (present.delete(file)) continue
      // Who has taken it out again, or left, may have freed it.
      const content = await readLocalFile(address).catch(() => undefined)
      // What has been written is kept also where a video finds no room.
      if (content) await set(file, content, store).catch(memoryOnly)
    }
    await keepText(key, named)
    await remove(...([...present] as string[]))
  })
}

export function dropDraft(key: string) {
  noteLatest(key)
  write(() => remove(key, startingWith(fileKey(key))))
}

/** Drops all drafts whose keys begin with this text, also the small ones that lie in the storage. */
export function dropDrafts(start: string) {
  for (const key of storage.keys()) if (key.startsWith(start)) storage.remove(key)
  for (const key of Object.keys(latest())) if (key.startsWith(start)) noteLatest(key)
  write(() => remove(startingWith(start)))
}

async function dropForgotten() {
  for (const [key, { savedAt }] of await entries<string, Draft>(store))
    if (Date.now() - savedAt > lifetime) dropDraft(key)
}

/** What stands in the place of a file that wasn't kept. */
const lost = 'blob:'

/** A lost file leaves its list, as if it had never been picked; a field that holds but its address gets empty. */
function parse(text: string): unknown {
  const gone = new WeakSet<object>()
  return JSON.parse(text, function (this: object, key, value: unknown) {
    if (Array.isArray(value)) return value.filter(entry => !gone.has(entry as object))
    if (value !== lost) return value
    if (key === 'url') gone.add(this)
    return ''
  })
}

/** The value as it was saved last; its files have new addresses. `onLoss` hears that some are missing. */
export async function loadDraft<T>(key: string, onLoss?: () => void): Promise<T | undefined> {
  if (!hasStorage) return undefined
  try {
    write(keepLatest)
    await writes
    const text = latest()[key] ?? (await get<Draft>(key, store))?.text
    write(dropForgotten)
    if (text === undefined) return undefined
    const saved = [...new Set(text.match(localAddress))]
    const files = await getMany<Blob>(
      saved.map(name => fileKey(key, name)),
      store,
    )
    // One that was picked in the last moment may not have been kept.
    const addresses = new Map(
      saved.flatMap((name, index) => (files[index] ? [[name, URL.createObjectURL(files[index])]] : [])),
    )
    for (const [name, address] of addresses) names.set(address, name)
    if (addresses.size < saved.length) onLoss?.()
    return parse(text.replace(localAddress, name => addresses.get(name) ?? lost)) as T
  } catch (error) {
    memoryOnly(error)
    return undefined
  }
}

/*
 * What was sent and has got no answer yet: it may have arrived all the same. Stands among the drafts and ends with them,
 * but is written at once, however many files wait there.
 */

const sendingKey = (name: string) => `${name} sending`

export const sendings = {
  async has(...names: string[]) {
    if (!hasStorage) return false
    if (names.some(name => sendingKey(name) in latest())) return true
    const marks = await getMany(names.map(sendingKey), store).catch(memoryOnly)
    return Boolean(marks?.some(Boolean))
  },
  async add(...names: string[]) {
    if (!hasStorage) return
    const keys = names.map(sendingKey)
    // On a full phone they stay there, as the text of the draft does.
    for (const key of keys) noteLatest(key, '')
    await Promise.all(keys.map(key => keepText(key, ''))).catch(memoryOnly)
  },
  /** After the draft of what was sent: if that came back alone, it would be sent once more, unasked. */
  async remove(...names: string[]) {
    const keys = names.map(sendingKey)
    write(() => {
      for (const key of keys) noteLatest(key)
      return delMany(keys, store)
    })
    await writes
  },
}
