import { expect, test, vi } from 'vitest'
import { startTestBackend } from '@/common/testBackend'
import { feedback } from '@/runtime'
import { readCode, useScan } from './useScan'

let typed = ''
const openScanner = vi.fn(async () => typed)
vi.mock('./openScanner', () => ({ openScanner: () => openScanner() }))

const device = { type: 'device', id: '12', assetId: '34' }
const product = { type: 'production', id: 'A001', kind: '33' }

test.each([
  ['12,34', device],
  ['12,34,56', device],
  ['33::A001', product],
  ['33::A001::x', product],
  ['7::B,2', { type: 'production', id: 'B,2', kind: '7' }],
  ['https://tamsel.test/d?id=12,34', device],
  ['https://tamsel.test/d?from=label&id=12,34&v=2#top', device],
  ['https://tamsel.test/d?id=33::A001', product],
  ['12,', undefined],
  [',34', undefined],
  ['12', undefined],
  ['33::', undefined],
  ['12,34&type=1', undefined],
  ['12,34#1', undefined],
  ['http://tamsel.test/d?id=12,34', undefined],
  ['https://tamsel.test/d,e', undefined],
  ['https://tamsel.test/d?id=', undefined],
])('%s', (text, result) => {
  expect(readCode(text)).toEqual(result)
})

async function type(number: string, options = {}) {
  // Those that only contain it may come first, by the hundred.
  const pages = [
    [{ id: 11, assetId: 33, assetNumber: 'LL-0041' }],
    [{ id: 12, assetId: 34, assetNumber: 'LL-004' }],
  ]
  startTestBackend({
    get '/deviceAsset/query/page'() {
      return { records: pages.shift(), pages: 2 }
    },
  })
  typed = number
  const take = vi.fn<(result: unknown) => void>()
  await useScan(take, options).open()
  return take.mock.calls.flat()
}

test('the number of a device may be typed in place of its code', async () => {
  expect(await type('ll-004')).toEqual([device])
  expect(await type('LL-004', { takesNumber: false })).toEqual([])
  expect(await type('LL-00')).toEqual([])
  expect(feedback.toast?.text).toBe('未识别到设备信息')
})

test('a double tap opens one scanner', async () => {
  typed = ''
  openScanner.mockClear()
  const { open } = useScan()
  await Promise.all([open(), open()])
  expect(openScanner).toHaveBeenCalledOnce()
})
