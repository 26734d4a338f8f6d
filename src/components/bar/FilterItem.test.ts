import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import { reactive } from 'vue'
import { feedback } from '@/runtime'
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

test('the search bar tells whether a filter is set, and empties all fields on reset', async () => {
  const localParams = reactive<Record<string, unknown>>({ keywords: '机床', state: '', ids: [] })
  const bar = mount(SearchFilter, { props: { localParams } })
  const isLit = () => bar.get('.filter').classes('active')
  expect(isLit()).toBe(false)
  localParams.state = 0
  await bar.vm.$nextTick()
  expect(isLit()).toBe(true)

  localParams.ids = [4]
  await bar.get('.filter').trigger('click')
  const reset = bar.findAll('.panel footer button')[0]!
  await reset.trigger('click')
  expect(localParams).toEqual({ keywords: '', state: '', ids: [] })
  expect(bar.emitted('confirm')).toHaveLength(1)
  expect(bar.emitted('cancel')).toBeUndefined()
})
