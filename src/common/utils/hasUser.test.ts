import { expect, it } from 'vitest'
import { hasUser } from './hasUser'

it.each([
  [[9003, 9004], true],
  [['9003'], true],
  ['9001, 9003', true],
  [9003, true],
  ['19003', false],
  [[90031], false],
  [null, false],
  ['', false],
])('finds 9003 in %j: %s', (ids, found) => {
  expect(hasUser(ids, 9003)).toBe(found)
  expect(hasUser(ids, undefined)).toBe(false)
})
