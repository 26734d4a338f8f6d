import { mount } from '@vue/test-utils'
import { beforeEach, expect, test } from 'vitest'
import { storage } from '@/platform/storage'
import PubSortTabs, { type SortChoice, type SortItem } from './PubSortTabs.vue'

const sortList: SortItem[] = [
  { name: '综合', key: '', arrowType: 'down', arrow: 'Down' },
  { name: '价格', key: 'price', arrowType: 'both', arrow: 'Both' },
]
const open = (current: number) =>
  mount(PubSortTabs, { props: { sortList, current, sortName: 'product-search' } })

beforeEach(() => storage.clear())

test('a tap turns the order of the current item, and the next visit starts with the last choice', async () => {
  const tabs = open(0)
  expect(tabs.emitted('search')).toBeUndefined()
  const tap = (index: number) => tabs.findAll('button')[index]!.trigger('click')
  await tap(0)
  await tap(1)
  await tabs.setProps({ current: 1 })
  await tap(1)
  expect(tabs.emitted('search')).toMatchObject([
    [{ index: 0, arrow: 'Down', xfields: '', xorders: '' }, 'click'],
    [{ index: 1, arrow: 'Down', xfields: 'price', xorders: 'desc' }, 'click'],
    [{ index: 1, arrow: 'Up', xfields: 'price', xorders: 'asc' }, 'click'],
  ])
  expect(open(0).emitted('search')).toMatchObject([[{ index: 1, xorders: 'asc' }, 'init']])
})

test('other items begin anew, with what was last chosen among them', async () => {
  const tabs = open(0)
  await tabs.findAll('button')[1]!.trigger('click')
  const others: SortItem[] = [{ name: '推荐', key: 'default', arrowType: 'both', arrow: 'Down' }]
  await tabs.setProps({ sortList: others, sortName: 'orders' })
  await tabs.setProps({ sortList, sortName: 'product-search' })
  const heard = tabs.emitted<[SortChoice, string]>('search')!
  expect(heard.map(([choice, source]) => [choice.xfields, source])).toEqual([
    ['price', 'click'],
    ['default', 'init'],
    ['price', 'init'],
  ])
  expect(tabs.findAll('button').map(tab => tab.attributes('aria-pressed'))).toEqual(['false', 'true'])
})
