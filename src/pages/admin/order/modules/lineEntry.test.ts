import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it } from 'vitest'
import type { PurchaseItem } from '@/common/api'
import { dropDrafts } from '@/platform/drafts'
import { useLoginStore } from '@/store/modules/loginStore'
import { billLines, clearTerms, keepEntry, openEntry, pricedLine, readEntry } from './lineEntry'

const signIn = (userId: number) => (useLoginStore().userInfo = { userId })
beforeEach(() => {
  setActivePinia(createPinia())
  signIn(1)
})

const line = (fields?: Partial<PurchaseItem>): PurchaseItem => ({
  id: 2003601,
  productName: '伺服电机',
  productModel: '3.0kW',
  stockNum: 3,
  ...fields,
})

it.each([
  ['13', 0.13],
  ['7', 0.07],
  ['1', 0.01],
  ['0.5', 0.005],
  ['0', 0],
  ['', undefined],
])('sends a tax of %s per cent as %s', (taxRate, fraction) => {
  const entry = { ...readEntry(line()), purchaseWay: 1, taxRate }
  expect(pricedLine(line(), entry).taxRate).toBe(fraction)
  expect(billLines([line()], [entry]).products[0]!.taxRate).toBe(fraction)
})

it.each([
  [0.07, '7', '7'],
  [0.005, '0.5', '0.5'],
  [0, '13', '0'],
  [undefined, '13', ''],
  [1, '13', '13'],
])('shows a stored tax of %s as %s per cent, and once the line is priced as %s', (taxRate, open, priced) => {
  expect(readEntry(line({ taxRate })).taxRate).toBe(open)
  expect(readEntry(line({ taxRate, purchaseWay: 1, truePrice: 20 })).taxRate).toBe(priced)
})

it('reckons without the digits that binary fractions leave', () => {
  const priced = pricedLine(line(), { ...readEntry(line()), truePrice: '0.10' })
  expect(priced).toMatchObject({ truePrice: 0.1, totalPrice: 0.3 })
})

it('keeps what was typed, emptied fields included, until somebody else has changed the line', () => {
  const refused = line({ purchaseWay: 1, truePrice: 20, channelName: '恒沛' })
  const entry = openEntry(refused)
  keepEntry(refused, Object.assign(entry, { truePrice: '18.50', channelName: '' }))
  expect(openEntry(refused)).toMatchObject({ truePrice: '18.50', channelName: '' })
  expect(openEntry({ ...refused, truePrice: 19 })).toMatchObject({ truePrice: '19', channelName: '恒沛' })
  expect(openEntry(refused).truePrice).toBe('20')
})

it('keeps what was typed when the session ends, for the same person alone, until he signs out', () => {
  const asked = line({ stockNum: 25 })
  keepEntry(asked, { ...readEntry(asked), purchaseWay: 1, truePrice: '12' })
  useLoginStore().clearLoginInfo()
  signIn(2)
  expect(openEntry(asked).truePrice).toBe('')
  signIn(1)
  expect(openEntry(asked)).toMatchObject({ purchaseWay: 1, truePrice: '12' })
  dropDrafts('1:')
  expect(openEntry(asked).truePrice).toBe('')
})

it('leaves a parcel that a colleague has entered, and what was typed beside it', () => {
  const ordered = line({ purchaseWay: 1, truePrice: 20, transportOrder: 'SF1' })
  keepEntry(ordered, { ...readEntry(ordered), expectedArrival: '2026-03-09', transportOrder: 'SF2' })
  expect(openEntry({ ...ordered, transportOrder: 'SF3' })).toMatchObject({
    expectedArrival: '2026-03-09',
    transportOrder: 'SF3',
  })
})

it('takes no price into the mall', () => {
  const entry = { ...readEntry(line()), purchaseWay: 2, truePrice: '12.50', remarks: '急用' }
  clearTerms(line(), entry)
  expect(entry).toMatchObject({ purchaseWay: 2, truePrice: '', remarks: '' })
})
