import { createPinia, type StateTree } from 'pinia'
import { storage } from '@/platform/storage'

/** The state of the last run; each store takes its part when it is first used. */
let saved: Record<string, StateTree> = {}

export const pinia = createPinia().use(({ store }) => {
  const state = saved[store.$id]
  // Laid over the initial state, since an older version of the app may have saved fewer fields.
  if (state) store.$patch(current => void Object.assign(current, state))
})

/** Saves the state of all stores while somebody is signed in. */
export function saveState() {
  if (storage.get('accessToken')) storage.set('state', { ...saved, ...pinia.state.value })
}

/** Offers the saved state to the stores; without a token it belongs to nobody. */
export function restoreState() {
  const state = storage.get<typeof saved>('state')
  if (storage.get('accessToken') && state && typeof state === 'object') saved = state
}

/** For the end of a session: the next user starts without the last one's state. */
export function forgetState() {
  saved = {}
  storage.remove('state')
}
