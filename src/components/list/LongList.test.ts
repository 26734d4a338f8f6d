import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import { h, nextTick, shallowRef } from 'vue'
import LongList from './LongList.vue'

test('an entry that moves to the top leaves the others as they are', async () => {
  const entries = [1, 2, 3, 4].map(id => ({ id }))
  const list = shallowRef(entries)
  let drawn = 0
  const draw = ({ item }: { item: { id: number } }) => {
    drawn++
    return h('p', item.id)
  }
  // Marked as those of a template, which stay the same.
  const slots = { default: draw, _: 1 }
  const view = mount({ render: () => h(LongList<{ id: number }>, { list: list.value, by: 'id' }, slots) })

  drawn = 0
  list.value = [3, 1, 2, 4].map(id => entries[id - 1]!)
  await nextTick()
  expect(view.text()).toBe('3124')
  expect(drawn).toBe(0)
})
