import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import { h, nextTick, shallowRef } from 'vue'
import LongList from './LongList.vue'

test('an entry that moves to the top draws only rows again that say their place', async () => {
  type Row = { item: { id: number }; readonly index: number }
  const entries = [1, 2, 3, 4].map(id => ({ id }))
  const list = shallowRef(entries)
  let drawn: string[] = []
  const open = (say: (row: Row) => string) => {
    const draw = (row: Row) => {
      drawn.push(say(row))
      return h('p', say(row))
    }
    // Marked as those of a template, which stay the same.
    const slots = { default: draw, _: 1 }
    return mount({ render: () => h(LongList<{ id: number }>, { list: list.value, by: 'id' }, slots) })
  }
  const silent = open(({ item }) => `${item.id}`)
  const numbered = open(({ item, index }) => `${index + 1}:${item.id}`)

  drawn = []
  list.value = [3, 1, 2, 4].map(id => entries[id - 1]!)
  await nextTick()
  expect(silent.text()).toBe('3124')
  expect(numbered.text()).toBe('1:32:13:24:4')
  expect(drawn.toSorted()).toEqual(['1:3', '2:1', '3:2'])
})
