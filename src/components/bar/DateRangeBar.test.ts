import { mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import DateRangeBar from './DateRangeBar.vue'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const lastRange = (bar: ReturnType<typeof mount>) => {
  const { startDate, endDate } = bar.emitted<[{ startDate: string; endDate: string }]>('change')!.at(-1)![0]
  return [startDate, endDate]
}

test.each([
  ['2026-03-01', '昨天', 1, '2026-02-28', '2026-02-28'],
  ['2024-03-01', '昨天', 1, '2024-02-29', '2024-02-29'],
  ['2026-03-01', '本周 on a Sunday', 2, '2026-02-23', '2026-03-01'],
  ['2026-01-01', '本周 across the year', 2, '2025-12-29', '2026-01-01'],
  ['2026-06-01', '本周 on a Monday', 2, '2026-06-01', '2026-06-01'],
  ['2026-01-31', '本月', 3, '2026-01-01', '2026-01-31'],
])('%s: %s', (today, _, value, start, end) => {
  vi.setSystemTime(`${today}T12:00:00`)
  const bar = mount(DateRangeBar)
  expect(lastRange(bar)).toEqual([today, today])
  bar.vm.changeValue(value)
  expect(lastRange(bar)).toEqual([start, end])
})

test.each([
  ['开始日期', ['2026', '05', '30'], ['2026-05-20', '2026-05-20']],
  ['结束日期', ['2026', '05', '01'], ['2026-05-10', '2026-05-10']],
  ['结束日期', ['2026', '06', '09'], ['2026-05-10', '2026-05-25']],
])('a picked %s of %j keeps the range in order and under its limit', async (label, picked, expected) => {
  const bar = mount(DateRangeBar, {
    props: { defaultStartDate: '2026-05-10', defaultEndDate: '2026-05-20', endDateLimit: '2026-05-25' },
    global: { stubs: { PopupContainer: { template: '<div><slot /></div>' } } },
  })
  await bar.get(`[aria-label=${label}]`).trigger('click')
  const picker = bar.getComponent({ name: 'van-date-picker' })
  picker.vm.$emit('update:modelValue', picked)
  picker.vm.$emit('confirm')
  await nextTick()
  expect(lastRange(bar)).toEqual(expected)
  expect(bar.get('.preset').text()).toBe('自定义')
})
