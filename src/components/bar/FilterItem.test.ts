import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import { reactive } from 'vue'
import { feedback, pageKey } from '@/runtime'
import { useFilters, type Filters } from '@/components/list/useFilters'
import FilterItem from './FilterItem.vue'
import SearchFilter from './SearchFilter.vue'

const states = [0, 1, 2].map(value => ({ text: `状态${value}`, value }))

test('a single choice is set, and cleared by a second tap', async () => {
  const localParams = reactive<{ state: unknown }>({ state: '1' })
  const group = mount(FilterItem, { props: { localParams, options: states } })
  const chosen = () => group.findAll('[aria-pressed=true]').map(option => option.text())
  const tap = (index: number) => group.findAll('.option')[index]!.trigger('click')
  // The page's query brings numbers as text; an empty field is not the state 0.
  expect(chosen()).toEqual(['状态1'])
  await tap(1)
  expect(localParams.state).toBe('')
  expect(chosen()).toEqual([])
  await tap(0)
  expect(localParams.state).toBe(0)
  expect(chosen()).toEqual(['状态0'])
})

test('a multiple choice refuses more than its limit', async () => {
  const localParams = reactive<{ ids: unknown }>({ ids: '' })
  const options = ['一', '二', '三', '四', '五', '六', '七']
  const group = mount(FilterItem, { props: { localParams, prop: 'ids', type: 'checkbox', options } })
  for (const option of group.findAll('.option')) await option.trigger('click')
  expect(localParams.ids).toEqual(options.slice(0, 6))
  expect(feedback.toast?.text).toBe('您最多可以选择6个')
  expect(group.emitted('click')).toHaveLength(6)
  await group.findAll('.option')[0]!.trigger('click')
  expect(localParams.ids).toEqual(options.slice(1, 6))
})

function openFilters<Values extends object>(initial: Values) {
  let filters!: Filters<Values>
  const list = { setup: () => ((filters = useFilters(initial)), () => undefined) }
  mount(list, { global: { provide: { [pageKey as symbol]: { page: {} } } } })
  return filters
}

test('the search bar applies what is confirmed, forgets what is left, and tells whether a filter is set', async () => {
  const filters = openFilters<Record<string, unknown>>({ keywords: '机床', state: '', ids: [] })
  const bar = mount(SearchFilter, { props: { filters } })
  const isLit = () => bar.get('.filter').classes('active')
  const tapIcon = () => bar.get('.filter').trigger('click')
  const press = async (button: number) => {
    await tapIcon()
    await bar.findAll('.panel footer button')[button]!.trigger('click')
  }

  filters.draft.state = 0
  await tapIcon()
  await tapIcon()
  expect(filters.draft.state).toBe('')
  expect(isLit()).toBe(false)

  filters.draft.state = 0
  filters.set({ ids: [4] })
  expect(filters.applied).toMatchObject({ state: '', ids: [4] })
  await press(1)
  expect(filters.applied).toMatchObject({ state: 0, ids: [4] })
  expect(isLit()).toBe(true)

  await press(0)
  for (const values of [filters.draft, filters.applied])
    expect(values).toMatchObject({ keywords: '', state: '', ids: [] })
  expect(isLit()).toBe(false)
})

test('a reset keeps what the panel does not offer', async () => {
  const filters = openFilters({ keywords: '机床', state: 3, sortType: 2 })
  const bar = mount(SearchFilter, { props: { filters, filterKeys: ['state'] } })
  await bar.get('.filter').trigger('click')
  await bar.get('.panel footer button').trigger('click')
  expect(filters.applied).toMatchObject({ keywords: '', state: '', sortType: 2 })
})
