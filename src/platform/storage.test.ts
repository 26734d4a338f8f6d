import { expect, it } from 'vitest'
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
  await loadStorage()
  storage.end(event)
  await loadStorage()
  expect(storage.keys().filter(key => key !== 'lifetimes')).toEqual(left)
})
