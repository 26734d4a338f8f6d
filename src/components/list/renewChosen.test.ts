import { expect, it } from 'vitest'
import type { Id } from '@/common/api'
import { renewChosen } from './renewChosen'

it("brings what was chosen up to today's stock, and leaves what can't be found", async () => {
  const chosen = [
    { id: '1', stockNum: 9, count: 3 },
    { id: 2, stockNum: 9, count: 4 },
    { id: 3, stockNum: 9, count: 5 },
  ]
  const find = async ({ id }: { id: Id }) => {
    if (id === 3) throw new TypeError('Failed to fetch')
    return { records: [{ id: 1 as Id, stockNum: 5 }] }
  }
  await renewChosen(chosen, find, ({ id }) => id)
  expect(chosen.map(({ stockNum, count }) => [stockNum, count])).toEqual([
    [5, 3],
    [9, 4],
    [9, 5],
  ])
})
