import { Capacitor } from '@capacitor/core'

/**
 * Key-value storage with synchronous reads. A phone keeps the values in its native preferences, and secret ones in its
 * keychain or keystore; they are read once before start-up and written through. A browser uses its local storage.
 */
const values = new Map<string, string>()
const prefix = 'tamsel.'

interface Backend {
  load(): Promise<Iterable<[string, string]>> | Iterable<[string, string]>
  /** Only where somebody else may write, too. */
  read?(key: string): string | null
  write(key: string, value: string, isSecret?: boolean): void
  remove(key: string): void
}

const browser: Backend = {
  load: () =>
    Object.keys(localStorage)
      .filter(key => key.startsWith(prefix))
      .map(key => [key.slice(prefix.length), localStorage.getItem(key)!]),
  read: key => localStorage.getItem(prefix + key),
  write: (key, value) => localStorage.setItem(prefix + key, value),
  remove: key => localStorage.removeItem(prefix + key),
}

/** All secrets lie in one entry, so that a start waits for one answer only. */
const secretsEntry = 'tamsel.secrets'

async function nativeBackend(): Promise<Backend> {
  const [{ Preferences }, keychain] = await Promise.all([
    import('@capacitor/preferences'),
    // Without its native side the plugin never answers.
    Capacitor.isPluginAvailable('SecureStorage') ? import('@aparajita/capacitor-secure-storage') : undefined,
  ])
  let secrets: Record<string, string> = {}
  /** Keys of the preferences; older versions of the app kept secrets there. */
  let plain = new Set<string>()

  let saving = Promise.resolve()
  let isDue = false

  async function saveSecrets() {
    isDue = false
    if (!keychain) return
    const saved = { ...secrets }
    // Push messages wake the app while the phone is locked.
    const access = keychain.KeychainAccess.afterFirstUnlockThisDeviceOnly
    await keychain.SecureStorage.set(secretsEntry, saved, false, false, access)
    for (const key of Object.keys(saved)) if (plain.delete(key)) void Preferences.remove({ key })
  }
  /** What changes in one go is written once. */
  function saveSecretsSoon() {
    if (isDue) return
    isDue = true
    saving = saving.then(saveSecrets).catch(memoryOnly)
  }

  return {
    async load() {
      const opening = keychain?.SecureStorage.get(secretsEntry, false, false).catch(memoryOnly)
      const { keys } = await Preferences.keys()
      const values = await Promise.all(
        keys.map(async key => [key, (await Preferences.get({ key })).value ?? ''] as [string, string]),
      )
      plain = new Set(keys)
      if (keys.length) secrets = ((await opening) ?? {}) as typeof secrets
      // An iPhone keeps its keychain when the app is deleted, and whoever installs it again may be somebody else.
      else await keychain?.SecureStorage.clear().catch(memoryOnly)
      return [...values, ...Object.entries(secrets)]
    },
    write(key, value, isSecret) {
      if (!isSecret) return void Preferences.set({ key, value })
      if (secrets[key] === value) return
      secrets[key] = value
      saveSecretsSoon()
    },
    remove(key) {
      void Preferences.remove({ key })
      if (!(key in secrets)) return
      delete secrets[key]
      saveSecretsSoon()
    },
  }
}

let backend = browser

/** When the storage is full or forbidden, values last until the app is closed. */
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

/**
 * What a value lives until. One that doesn't say it belongs to the person who is signed in and to the present version of
 * the app: it ends with either.
 */
type Lifetime = 'signOut' | 'update' | 'uninstall'

/** Lifetimes are stored, too: what has written a value may not be loaded when it ends. */
const lifetimesKey = 'lifetimes'

const lifetimes = (): Record<string, Lifetime | undefined> => ({
  ...storage.get<object>(lifetimesKey),
  [lifetimesKey]: 'uninstall',
})

function write(key: string, value: unknown, isSecret?: boolean) {
  const text = JSON.stringify(value)
  values.set(key, text)
  try {
    backend.write(key, text, isSecret)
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
  /**
   * Keeps a value as long as the person's session, or longer: `storage.set('baseUrl', url, { until: 'update' })`. With a
   * secret one somebody else could act for him.
   */
  set(key: string, value: unknown, { until, isSecret }: { until?: Lifetime; isSecret?: boolean } = {}) {
    if (value === undefined) return storage.remove(key)
    const known = lifetimes()
    if (known[key] !== until) write(lifetimesKey, { ...known, [key]: until })
    write(key, value, isSecret)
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
  /** Removes every value that doesn't outlive the event. */
  end(event: 'signOut' | 'update') {
    const known = lifetimes()
    for (const key of storage.keys()) if (!known[key] || known[key] === event) storage.remove(key)
    write(lifetimesKey, Object.fromEntries(Object.entries(known).filter(([key]) => values.has(key))))
  },
  /** Calls `listener` when another tab of the browser changes the value. */
  watchOtherTabs(key: string, listener: () => void) {
    addEventListener('storage', event => event.key === prefix + key && listener())
  },
  /** Whether another tab of the browser has changed the value since this one started. */
  isChangedElsewhere(key: string) {
    try {
      return Boolean(backend.read) && backend.read!(key) !== (values.get(key) ?? null)
    } catch {
      return false
    }
  },
}
