/*
 * Checks which values survive a sign-out, an update and a restart, and where a phone puts its
 * secrets. Calling `loadStorage` again plays the restart: it empties the values in memory and
 * reads back what the backend holds. The first tests run on the browser's local storage, the
 * others on two maps in place of preferences and keychain.
 */
import { Capacitor } from '@capacitor/core'
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { loadStorage, storage } from './storage'

it.each([
  ['signOut', ['server', 'account']],
  ['update', ['session', 'account']],
] as const)('%s ends what doesn’t outlive it, also after a restart', async (event, left) => {
  storage.clear()
  storage.set('filter', 1)
  storage.set('session', 2, { until: 'signOut' })
  storage.set('server', 3, { until: 'update' })
  storage.set('account', 4, { until: 'uninstall' })
  storage.set('7:line', 5, { until: 'uninstall' })
  // `remove` leaves the lifetime of the key behind; `end` drops it, as it keeps only those of keys
  // that still have a value.
  storage.remove('7:line')
  await loadStorage()
  storage.end(event)
  await loadStorage()
  expect(storage.keys().filter(key => key !== 'lifetimes')).toEqual(left)
  // Each line of each order has one: they would become thousands.
  expect(storage.get('lifetimes')).not.toHaveProperty('7:line')
})

describe('on a phone', () => {
  const preferences = new Map<string, string>()
  const keychain = new Map<string, unknown>()

  beforeEach(() => {
    preferences.clear()
    keychain.clear()
    vi.spyOn(Capacitor, 'isNativePlatform').mockReturnValue(true)
    vi.spyOn(Capacitor, 'isPluginAvailable').mockReturnValue(true)
    // `doMock` isn't hoisted, but comes early enough: the backend imports both plugins only inside
    // `loadStorage`.
    vi.doMock('@capacitor/preferences', () => ({
      Preferences: {
        keys: async () => ({ keys: [...preferences.keys()] }),
        get: async ({ key }: { key: string }) => ({ value: preferences.get(key) }),
        set: async ({ key, value }: { key: string; value: string }) => preferences.set(key, value),
        remove: async ({ key }: { key: string }) => preferences.delete(key),
      },
    }))
    vi.doMock('@aparajita/capacitor-secure-storage', () => ({
      KeychainAccess: {},
      SecureStorage: {
        get: async (entry: string) => keychain.get(entry) ?? null,
        set: async (entry: string, value: object) => keychain.set(entry, structuredClone(value)),
        clear: async () => keychain.clear(),
      },
    }))
  })
  afterEach(() => void vi.restoreAllMocks())

  // Secrets are written behind a chain of promises; a timer fires after these have run.
  const settle = () => new Promise(resolve => setTimeout(resolve))
  const signIn = () => storage.set('accessToken', 'a-token', { until: 'signOut', isSecret: true })
  const lies = (place: Map<string, unknown>) => JSON.stringify([...place]).includes('a-token')

  it('moves the token of an old session into the keychain, from where the next start takes it', async () => {
    preferences.set('accessToken', '"a-token"')
    await loadStorage()
    expect(storage.get('accessToken')).toBe('a-token')
    signIn()
    await settle()
    // The old copy leaves the preferences only once the keychain has the token.
    expect([lies(preferences), lies(keychain)]).toEqual([false, true])
    await loadStorage()
    expect(storage.get('accessToken')).toBe('a-token')
    storage.end('signOut')
    await settle()
    expect(lies(keychain)).toBe(false)
  })

  it('gives nobody the token that an iPhone has kept from an earlier installation', async () => {
    await loadStorage()
    signIn()
    await settle()
    // Empty preferences beside a full keychain are what a new installation finds.
    preferences.clear()
    for (const start of ['first', 'second']) {
      await loadStorage()
      expect(storage.get('accessToken'), start).toBeUndefined()
      // With a stored preference the second start reads the keychain instead of emptying it, so a
      // token merely passed over by the first would show up here.
      storage.set('privacyAgreed', true, { until: 'uninstall' })
      await settle()
    }
  })
})
