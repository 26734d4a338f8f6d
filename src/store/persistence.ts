import { createPinia, type StateTree, type Store } from 'pinia'
import { storage } from '@/platform/storage'

/** The state of the last run; each store takes its part when it is first used. */
let saved: Record<string, StateTree> = {}
const stores = new Set<Store>()

const kindOf = (value: unknown) => (Array.isArray(value) ? 'list' : typeof value)

/**
 * Laid over the initial state: another version of the app may have saved other fields, nothing in some, or a list where
 * there is an object now.
 */
function fill(store: Store) {
  const state: StateTree = store.$state
  const fields = Object.entries(saved[store.$id] ?? {}).filter(
    ([field, value]) => field in state && value !== null && kindOf(state[field] ?? value) === kindOf(value),
  )
  store.$patch((current: StateTree) => void Object.assign(current, Object.fromEntries(fields)))
}

export const pinia = createPinia().use(({ store }) => {
  stores.add(store)
  fill(store)
})

/** What the session stores by itself, as a secret: no token lies among the other state. */
const session = {
  accessToken: undefined,
  userInfo: undefined,
  companyLoginInfo: undefined,
  adminLoginInfo: undefined,
}

/** Saves the state of all stores while somebody is signed in, unless another tab has saved a newer session. */
export function saveState() {
  if (!storage.get('accessToken') || storage.isChangedElsewhere('accessToken')) return
  const { loginStore, ...others } = { ...saved, ...pinia.state.value }
  storage.set('state', { ...others, loginStore: { ...loginStore, ...session } })
}

/** Offers the saved state to the stores; without a token it belongs to nobody. */
export function restoreState() {
  const state = storage.get<typeof saved>('state')
  if (storage.get('accessToken') && state && typeof state === 'object') saved = state
}

/** For the end of a session: the next user starts with fresh stores. Only the one named keeps what it holds. */
export function forgetState(kept: string) {
  saved = {}
  for (const store of stores) if (store.$id !== kept) store.$reset()
}

/*
 * What somebody was buying, for which purchase and where it is to go: when his session ends by itself it waits for him
 * among his drafts.
 */

const cartOf = (userId: unknown) => `${userId}:cart`

export function leaveCart(userId: unknown) {
  const { cartStore } = { ...saved, ...pinia.state.value }
  storage.set(cartOf(userId), cartStore, { until: 'uninstall' })
}

export function bringCart(userId: unknown) {
  const cartStore = storage.get<StateTree>(cartOf(userId))
  if (!cartStore) return
  storage.remove(cartOf(userId))
  saved = { cartStore }
  stores.forEach(fill)
}
