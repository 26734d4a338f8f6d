import { beforeEach, expect, it } from 'vitest'
import { storage } from '@/platform/storage'
import {
  formatTypeName,
  formatTypeNameByRepair,
  formatTypeNameByRepUser,
  formatTypeNameByUser,
  initDictionaryData,
} from './dictionary'

const entries = [
  {
    id: 1,
    dicCode: 'rep_user_type',
    dicName: '类型',
    dicValue: '机械',
    childList: [{ id: 11, dicValue: '钳工' }],
  },
  { id: 2, dicCode: 'rep_user_type', dicName: '维修员类型', dicValue: '电气' },
  { id: 3, dicCode: 'other', dicName: '其他', dicValue: '其他' },
]

beforeEach(() => storage.set('dictionary', initDictionaryData(entries)))

it('groups entries by their dictionary', () => {
  const { rep_user_type: types, other } = initDictionaryData(entries)!
  expect(types).toEqual({ dicCode: 'rep_user_type', dicName: '维修员类型', data: entries.slice(0, 2) })
  expect(other!.data).toEqual([entries[2]])
})

it('names ids by the stored dictionaries', () => {
  expect(formatTypeNameByRepUser(['11', 2, 99])).toBe('钳工,电气')
  expect(formatTypeNameByUser([1, 2])).toBe('机械/电气')
  expect(formatTypeNameByUser([99])).toBe('')
  expect(formatTypeNameByUser()).toBe('-')
  expect(formatTypeNameByRepair([1])).toBe('-')
  expect(formatTypeName(undefined, [3], entries)).toBe('其他')
})
