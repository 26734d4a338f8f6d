import { Capacitor } from '@capacitor/core'

/**
 * Key-value storage with synchronous reads. A phone keeps the values in its native preferences, which are
 * read once before start-up and written through; a browser uses its local storage.
 */
const values = new Map<string, string>()
const prefix = 'tamsel.'

interface Backend {
  load(): Promise<Iterable<[string, string]>> | Iterable<[string, string]>
  write(key: string, value: string): void
  remove(key: string): void
}

const browser: Backend = {
  load: () =>
    Object.keys(localStorage)
      .filter(key => key.startsWith(prefix))
      .map(key => [key.slice(prefix.length), localStorage.getItem(key)!]),
  write: (key, value) => localStorage.setItem(prefix + key, value),
  remove: key => localStorage.removeItem(prefix + key),
}

async function nativeBackend(): Promise<Backend> {
  const { Preferences } = await import('@capacitor/preferences')
  return {
    async load() {
      const { keys } = await Preferences.keys()
      return Promise.all(
        keys.map(async key => [key, (await Preferences.get({ key })).value ?? ''] as [string, string]),
      )
    },
    write: (key, value) => void Preferences.set({ key, value }),
    remove: key => void Preferences.remove({ key }),
  }
}

let backend = browser

/** A full or forbidden browser storage costs the values their survival of a restart, not the session. */
const memoryOnly = (error: unknown) => console.warn('storage: values are kept in memory only', error)

/** Reads everything stored; start-up awaits it before any store exists. */
export async function loadStorage() {
  values.clear()
  try {
    if (Capacitor.isNativePlatform()) backend = await nativeBackend()
    for (const [key, value] of await backend.load()) values.set(key, value)
  } catch (error) {
    memoryOnly(error)
  }
}

export const storage = {
  /** The stored value, or undefined when there is none or it can't be read. */
  get<T>(key: string): T | undefined {
    const text = values.get(key)
    if (text === undefined) return undefined
    try {
      return JSON.parse(text) as T
    } catch {
      return undefined
    }
  },
  set(key: string, value: unknown) {
    if (value === undefined) return storage.remove(key)
    const text = JSON.stringify(value)
    values.set(key, text)
    try {
      backend.write(key, text)
    } catch (error) {
      memoryOnly(error)
    }
  },
  remove(key: string) {
    values.delete(key)
    try {
      backend.remove(key)
    } catch (error) {
      memoryOnly(error)
    }
  },
  keys: () => [...values.keys()],
  clear() {
    for (const key of storage.keys()) storage.remove(key)
  },
}
