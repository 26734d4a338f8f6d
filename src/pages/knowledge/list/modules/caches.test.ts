import { beforeEach, expect, test } from 'vitest'
import { storage } from '@/platform/storage'
import { readSearches, recentTags, rememberSearch, rememberTags } from './caches'

beforeEach(() => storage.clear())

const tags = (ids: string) => [...ids].map(id => ({ id, name: id }))
const recent = () =>
  recentTags('plc')
    .read()
    .map(({ id }) => id)
    .join('')

test('of the tags of a category the last six stay, in their places while nothing is new', () => {
  for (const id of 'abcdef') rememberTags('plc', tags(id))
  expect(recent()).toBe('fedcba')
  rememberTags('plc', tags('ab'))
  expect(recent()).toBe('fedcba')
  rememberTags('plc', tags('ag'))
  expect(recent()).toBe('agfedc')
  expect(storage.get('knowledge.historyPlcList')).toHaveLength(6)
})

test('searches are kept once, the latest first, and outlive the session', () => {
  for (const text of ['4005', '主轴 ', '  ', '4005']) rememberSearch(text)
  storage.end('signOut')
  expect(readSearches()).toEqual(['4005', '主轴 '])
})
