import { flushPromises, mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import BaseSelect from './BaseSelect.vue'

const selectList = [1, 2, 4, 24, 48].map(hours => ({ value: hours, label: `${hours}小时内` }))

it.each([
  { modelValue: ['24'], shown: '24小时内', confirmed: 24 },
  { modelValue: [5], shown: '请选择', confirmed: 1 },
  { modelValue: [], shown: '尽快', confirmed: 1 },
])('shows $shown for $modelValue and opens there', async ({ modelValue, shown, confirmed }) => {
  const field = mount(BaseSelect, {
    props: { modelValue, selectList, defaultName: '尽快', config: { placeholder: '请选择' } },
  })
  expect(field.get('.navigate-line').text()).toBe(shown)

  await field.get('.navigate-line').trigger('click')
  await field.get('.van-picker__confirm').trigger('click')
  await flushPromises()
  expect(field.emitted('update:modelValue')).toEqual([[[confirmed]]])
  expect(field.emitted('change')).toEqual([[[{ value: confirmed, label: `${confirmed}小时内` }]]])
})
