/*
 * Stores, reads and removes a password for each account. The vault is chosen once, when the module
 * loads, and each call of `credentials` reaches it through `attempt`. A failure there is logged
 * and ends as undefined, so a caller can't tell it from a password that was never stored.
 */
import { isNative } from './device'

/**
 * Passwords that the person asked the app to remember, by account. A phone keeps them in its keychain or keystore, a
 * browser encrypted with a key that no script can read out. Where neither can be had they are not remembered.
 */
interface Vault {
  get(account: string): Promise<string | undefined>
  set(account: string, password: string): Promise<void>
  remove(account: string): Promise<void>
}

/**
 * Loaded on first use, so a browser never asks for the plugin.
 */
const plugin = () => import('@aparajita/capacitor-secure-storage')

const phoneVault: Vault = {
  get: async account => (await (await plugin()).SecureStorage.getItem(account)) ?? undefined,
  set: async (account, password) => (await plugin()).SecureStorage.setItem(account, password),
  remove: async account => (await plugin()).SecureStorage.removeItem(account),
}

/**
 * What the browser stores for an account. Decrypting needs the same `iv`, so it lies beside the
 * data.
 */
interface Secret {
  iv: Uint8Array<ArrayBuffer>
  data: ArrayBuffer
}

const answerOf = <T>(request: IDBRequest<T>) =>
  new Promise<T>((resolve, reject) => {
    request.addEventListener('success', () => resolve(request.result))
    request.addEventListener('error', () => reject(request.error))
  })

/**
 * Opens the database for one request and closes it even when that fails. `run` must make its
 * request at once, since an idle transaction ends by itself.
 */
async function inDatabase<T>(run: (values: IDBObjectStore) => IDBRequest<T>) {
  const opening = indexedDB.open('tamsel.credentials')
  // Fires before "success", and only when the database is new here.
  opening.addEventListener('upgradeneeded', () => opening.result.createObjectStore('values'))
  const database = await answerOf(opening)
  try {
    return await answerOf(run(database.transaction('values', 'readwrite').objectStore('values')))
  } finally {
    database.close()
  }
}

const algorithm = 'AES-GCM'

/**
 * The key is made on first use and stored before anything is encrypted with it; otherwise the
 * passwords would be unreadable after a reload.
 */
async function browserKey() {
  const known = await inDatabase<CryptoKey | undefined>(values => values.get('key'))
  if (known) return known
  // `false` makes the key non-extractable; IndexedDB can still store it as an object.
  const key = await crypto.subtle.generateKey({ name: algorithm, length: 256 }, false, ['encrypt', 'decrypt'])
  await inDatabase(values => values.put(key, 'key'))
  return key
}

const browserVault: Vault = {
  async get(account) {
    const secret = await inDatabase<Secret | undefined>(values => values.get(`account.${account}`))
    if (!secret) return undefined
    // Rejects when the key doesn't fit or the data has changed, which `attempt` turns into
    // undefined.
    const text = await crypto.subtle.decrypt(
      { name: algorithm, iv: secret.iv },
      await browserKey(),
      secret.data,
    )
    return new TextDecoder().decode(text)
  },
  async set(account, password) {
    // New for each password, because AES-GCM must not use an `iv` twice with the same key.
    const iv = crypto.getRandomValues(new Uint8Array(12))
    const text = new TextEncoder().encode(password)
    const data = await crypto.subtle.encrypt({ name: algorithm, iv }, await browserKey(), text)
    // The prefix keeps an account named "key" from overwriting the key itself.
    await inDatabase(values => values.put({ iv, data } satisfies Secret, `account.${account}`))
  },
  async remove(account) {
    await inDatabase(values => values.delete(`account.${account}`))
  },
}

/** Pages that came over plain HTTP have no `crypto.subtle`. */
const browser = crypto.subtle && browserVault
const vault = isNative ? phoneVault : browser

/** Signing in goes on without a remembered password. */
async function attempt<T>(use: (vault: Vault) => Promise<T>) {
  if (!vault) return undefined
  try {
    // Without `await` a rejection would pass by this `catch` and reach the caller.
    return await use(vault)
  } catch (error) {
    console.warn('The protected storage refused', error)
    return undefined
  }
}

export const credentials = {
  get: (account: string) => attempt(opened => opened.get(account)),
  set: (account: string, password: string) => attempt(opened => opened.set(account, password)),
  remove: (account: string) => attempt(opened => opened.remove(account)),
}
