import { flushPromises, mount } from '@vue/test-utils'
import { Picker } from 'vant'
import { afterEach, expect, it, vi } from 'vitest'
import TimePicker from './TimePicker.vue'

afterEach(() => void vi.useRealTimers())

async function open(modelValue?: string) {
  const field = mount(TimePicker, { props: { modelValue } })
  await field.get('.navigate-line').trigger('click')
  await flushPromises()
  const picker = field.getComponent(Picker)
  const confirm = async () => {
    await picker.get('.van-picker__confirm').trigger('click')
    await flushPromises()
    return field.emitted('update:modelValue')?.at(-1)?.[0]
  }
  return { picker, confirm }
}

it('offers full and half hours, from the next one on', async () => {
  vi.useFakeTimers({ now: new Date('2025-12-31T23:40:00'), toFake: ['Date'] })
  const { picker, confirm } = await open()
  const columns = picker.props('columns') as { value: string }[][]
  expect(columns[4]!.map(({ value }) => value)).toEqual(['00', '30'])
  expect(await confirm()).toBe('2026-01-01 00:00')
})

it('keeps to the days of the month', async () => {
  const { picker, confirm } = await open('2024-01-31 08:30')
  const february = picker.findAll('.van-picker-column__item').find(option => option.text() === '02月')
  await february!.trigger('click')
  await flushPromises()
  expect(await confirm()).toBe('2024-02-29 08:30')
})
