import { expect, it } from 'vitest'
import { displayed } from './display'
import { listed } from './operation'

it.each([null, undefined, { records: null }])('takes %j for an empty list', async answer => {
  const run = async () => answer as never
  expect(Array.from((await listed(run)()) as never)).toEqual([])
  expect((await displayed(run, () => ({}))()).records).toEqual([])
})

it.each(['', { id: 1 }])('takes %j for a failure', async answer => {
  await expect(listed(async () => answer)()).rejects.toThrow(TypeError)
})
