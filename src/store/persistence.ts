import { createPinia, type StateTree, type Store } from 'pinia'
import { storage } from '@/platform/storage'

/** The state of the last run; each store takes its part when it is first used. */
let saved: Record<string, StateTree> = {}
const stores = new Set<Store>()

export const pinia = createPinia().use(({ store }) => {
  stores.add(store)
  // Laid over the initial state: an older version of the app may have saved fewer fields, or nothing in some.
  const fields = Object.entries(saved[store.$id] ?? {}).filter(([, value]) => value !== null)
  store.$patch(current => void Object.assign(current, Object.fromEntries(fields)))
})

/** Saves the state of all stores while somebody is signed in, unless another tab has saved a newer session. */
export function saveState() {
  if (storage.get('accessToken') && !storage.isChangedElsewhere('accessToken'))
    storage.set('state', { ...saved, ...pinia.state.value })
}

/** Offers the saved state to the stores; without a token it belongs to nobody. */
export function restoreState() {
  const state = storage.get<typeof saved>('state')
  if (storage.get('accessToken') && state && typeof state === 'object') saved = state
}

/** For the end of a session: the next user starts with fresh stores. Only the one named keeps what it holds. */
export function forgetState(kept: string) {
  saved = {}
  storage.remove('state')
  for (const store of stores) if (store.$id !== kept) store.$reset()
}
