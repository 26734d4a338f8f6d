import { enableAutoUnmount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { h, nextTick } from 'vue'
import { openTestPage } from '@/common/testPage'
import { runHooks, topPage } from '@/runtime'
import DateRangeBar, { type DateRange } from './DateRangeBar.vue'

enableAutoUnmount(afterEach)
beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

async function open(today: string, recent?: number) {
  vi.setSystemTime(`${today}T12:00:00`)
  const { view } = await openTestPage(() => h(DateRangeBar, { recent }), '/pages/user/inventory-log/index')
  const bar = view.getComponent(DateRangeBar)
  return {
    changeValue: (preset: number) => bar.vm.changeValue(preset),
    /** What the page would ask for now. */
    range() {
      const { startDate, endDate } = bar.emitted<[DateRange]>('change')!.at(-1)![0]
      return [startDate, endDate]
    },
    shown: () => bar.findAll('.bar button').map(button => button.text()),
    async pick(side: string, day: string) {
      await bar.get(`[aria-label=${side}]`).trigger('click')
      const picker = bar.getComponent({ name: 'van-date-picker' })
      picker.vm.$emit('update:modelValue', day.split('-'))
      picker.vm.$emit('confirm')
      await nextTick()
    },
  }
}

test.each([
  ['2026-03-01', '昨天', 1, '2026-02-28', '2026-02-28'],
  ['2024-03-01', '昨天', 1, '2024-02-29', '2024-02-29'],
  ['2026-03-01', '本周 on a Sunday', 2, '2026-02-23', '2026-03-01'],
  ['2026-01-01', '本周 across the year', 2, '2025-12-29', '2026-01-01'],
  ['2026-06-01', '本周 on a Monday', 2, '2026-06-01', '2026-06-01'],
  ['2026-01-31', '本月', 3, '2026-01-01', '2026-01-31'],
])('%s: %s', async (today, _, value, start, end) => {
  const { range, changeValue } = await open(today)
  expect(range()).toEqual([today, today])
  changeValue(value)
  expect(range()).toEqual([start, end])
})

test.each([
  ['开始日期', '2026-05-30', ['2026-05-25', '2026-05-25']],
  ['结束日期', '2026-05-01', ['2026-05-15', '2026-05-15']],
  ['结束日期', '2026-06-09', ['2026-05-15', '2026-05-25']],
])('a picked %s of %s keeps the range in order and up to today', async (side, day, expected) => {
  const { range, pick, shown } = await open('2026-05-25', 10)
  await pick(side, day)
  expect(range()).toEqual(expected)
  expect(shown()).toEqual(expected)
})

test('goes on with the days, but for what was picked by hand', async () => {
  const { range, pick, shown } = await open('2026-05-25', 10)
  async function sleep(today: string) {
    vi.setSystemTime(`${today}T07:00:00`)
    runHooks(topPage.value, 'show')
    await nextTick()
    expect(shown()).toEqual(range())
    return range()
  }
  expect(await sleep('2026-05-26')).toEqual(['2026-05-16', '2026-05-26'])
  await pick('开始日期', '2026-05-01')
  expect(await sleep('2026-05-27')).toEqual(['2026-05-01', '2026-05-27'])
  await pick('结束日期', '2026-05-20')
  expect(await sleep('2026-05-28')).toEqual(['2026-05-01', '2026-05-20'])
})

test('says of days picked by hand that they are no preset', async () => {
  const { pick, shown } = await open('2026-05-25')
  expect(shown()[0]).toBe('今天')
  await pick('开始日期', '2026-05-01')
  expect(shown()).toEqual(['自定义', '2026-05-01', '2026-05-25'])
})
