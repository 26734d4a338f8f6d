import { flushPromises, mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { reactive } from 'vue'
import PubForm from '@/components/form/PubForm.vue'

it.each([
  [false, ''],
  [true, '2026-03-02'],
])('lets go of a chosen day, unless one is required: %s', async (required, left) => {
  const form = reactive({ arrival: '2026-03-02' })
  const items = [{ type: 'day-picker', prop: 'arrival', label: '预计到货', placeholder: '请选择', required }]
  const view = mount(PubForm, { props: { form, items } as never })
  const line = view.get('.navigate-line')
  expect(line.attributes('aria-label')).toBe('预计到货：2026-03-02')
  await line.trigger('click')
  await flushPromises()
  const none = view.find('.none')
  expect(none.exists()).toBe(!required)
  if (none.exists()) await none.trigger('click')
  expect([form.arrival, line.text()]).toEqual([left, left || '请选择'])
})
