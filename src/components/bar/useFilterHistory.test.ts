import { beforeEach, expect, it } from 'vitest'
import { storage } from '@/platform/storage'
import { useFilterHistory } from './useFilterHistory'

beforeEach(() => storage.clear())

const names = (options: { text: string }[]) => options.map(({ text }) => text)

it('keeps the last six choices in the order in which they were new', () => {
  const { add } = useFilterHistory('history-team-list')
  for (const tenantId of [1, 2, 3, 4, 5, 6, '2', 7]) add({ tenantId, teamName: `${tenantId}队` })
  const { options } = useFilterHistory('history-team-list')
  expect(options.value.map(({ value }) => Number(value))).toEqual([7, 6, 5, 4, 3, 2])
})

const tree = [
  { id: '1', name: '轴承', children: [{ id: '11', name: '球轴承', popular: true, children: null }] },
  { id: '2', name: '传感器', popular: true },
]

it('asks for a category with all below it where the list wants them', () => {
  expect(useFilterHistory('spare.historySpareTypeList').add(tree[0]!)).toBe('1')
  const all = useFilterHistory('spare.historySpareTypeList.all')
  expect(all.add(tree[0]!)).toBe('1,11')
  expect(all.options.value).toEqual([{ text: '轴承', value: '1,11' }])
  expect(all.find(tree, '1,11')).toBe(tree[0])
  expect(storage.get('spare.historySpareTypeList.all')).toEqual([
    { id: '1', name: '轴承', deviceTypeIds: ['1', '11'] },
  ])
})

it('offers popular categories from the second opening on, and keeps them beside what is chosen', () => {
  const first = useFilterHistory('spare.historySpareTypeList')
  first.seed(tree)
  expect(first.options.value).toEqual([])
  first.add(tree[0]!)
  const second = useFilterHistory('spare.historySpareTypeList')
  second.seed([{ id: '3', name: '气缸', popular: true }])
  expect(names(second.options.value)).toEqual(['轴承', '球轴承', '传感器'])
})

it('gives each warehouse places of its own', () => {
  useFilterHistory('spare.historyLocationList', 7).add({ id: 70, name: 'A区' })
  expect(useFilterHistory('spare.historyLocationList', 8).options.value).toEqual([])
  expect(storage.get('spare.historyLocationList.7')).toEqual([{ id: 70, name: 'A区', locationIds: [70] }])
})
