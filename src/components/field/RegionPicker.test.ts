import { flushPromises, mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import RegionPicker from './RegionPicker.vue'

const capital = [
  { label: '北京市', value: '110000' },
  { label: '市辖区', value: '110100' },
  { label: '东城区', value: '110101' },
]
const suzhou = [
  { label: '江苏省', value: '320000' },
  { label: '苏州市', value: '320500' },
]

it.each([
  { name: 'the capital without a value', region: '', levels: undefined, chosen: capital },
  {
    name: 'its value, as far as the levels go',
    region: '江苏省-苏州市-吴中区',
    levels: { province: true, city: true },
    chosen: suzhou,
  },
  { name: 'a municipality named twice', region: '北京市-北京市-东城区', levels: undefined, chosen: capital },
])('opens at $name', async ({ region, levels, chosen }) => {
  const field = mount(RegionPicker, { props: { modelValue: region, params: levels } })
  await field.get('.navigate-line').trigger('click')
  await import('@vant/area-data')
  await flushPromises()
  // The phone finds out where it is.
  await field.setProps({ modelValue: '江苏省-常州市-武进区' })
  await field.get('.van-picker__confirm').trigger('click')
  await flushPromises()

  const [province, city, area] = chosen
  expect(field.emitted('change')).toEqual([[{ province, city, area }]])
  expect(field.emitted('update:modelValue')).toEqual([[chosen.map(({ label }) => label).join('-')]])
})
