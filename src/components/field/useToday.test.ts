import { enableAutoUnmount, flushPromises } from '@vue/test-utils'
import { afterEach, expect, it, vi } from 'vitest'
import { openTestPage } from '@/common/testPage'
import { runHooks, topPage } from '@/runtime'
import { useToday } from './useToday'

enableAutoUnmount(afterEach)
afterEach(() => void vi.useRealTimers())

const clock = {
  setup() {
    const today = useToday()
    return () => today.value
  },
}

it('names the new day at midnight, and to whoever is back in the morning', async () => {
  vi.useFakeTimers({ now: new Date(2026, 11, 30, 23, 59), toFake: ['Date', 'setTimeout', 'clearTimeout'] })
  const { view } = await openTestPage(clock, '/pages/user/inventory-log/index')
  expect(view.text()).toContain('2026-12-30')
  await vi.advanceTimersByTimeAsync(60_000)
  expect(view.text()).toContain('2026-12-31')

  // A phone asleep runs no timers.
  vi.setSystemTime(new Date(2027, 0, 2, 7))
  runHooks(topPage.value, 'show')
  await flushPromises()
  expect(view.text()).toContain('2027-01-02')
})
