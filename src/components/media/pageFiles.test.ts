import { mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { navigateBack, navigateTo, pageKey, reLaunch, startPages, topPage } from '@/runtime'
import { usePageFiles } from './pageFiles'

startPages({
  pages: [{ path: 'home' }, { path: 'form' }, { path: 'picker' }],
  tabPages: [],
  guard: () => undefined,
})
beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test('picked files are freed some time after their page has gone, and no earlier', async () => {
  const free = vi.spyOn(URL, 'revokeObjectURL')
  reLaunch('/home')
  navigateTo('/form')
  const Field = { setup: () => usePageFiles()('blob:photo'), render: () => null }
  mount(Field, { global: { provide: { [pageKey as symbol]: { page: topPage.value } } } }).unmount()

  navigateTo('/picker')
  await vi.runAllTimersAsync()
  navigateBack()
  await vi.runAllTimersAsync()
  expect(free).not.toHaveBeenCalled()

  navigateBack()
  // What was being sent when the person left still needs its files.
  await vi.advanceTimersByTimeAsync(60_000)
  expect(free).not.toHaveBeenCalled()
  await vi.runAllTimersAsync()
  expect(free).toHaveBeenCalledWith('blob:photo')
})
