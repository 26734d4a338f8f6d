import { enableAutoUnmount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { defineComponent } from 'vue'
import { ApiError, TransportError } from '@/common/api'
import { startTestBackend } from '@/common/testBackend'
import { openTestPage } from '@/common/testPage'
import { navigateHelper } from '@/router'
import { usePolledData } from './usePolledData'

enableAutoUnmount(afterEach)
beforeEach(() => {
  vi.useFakeTimers()
  vi.spyOn(console, 'error').mockImplementation(() => {})
})
afterEach(() => void vi.useRealTimers())

it.each([
  ['as usual', undefined, 60],
  ['as usual on a bad line', new TransportError('offline'), 60],
  ['ever more seldom after refusals', new ApiError({ code: '500' }), 12],
  ['ever more seldom where the backend has too much to do', new TransportError('status', 503), 12],
])('asks %s', async (_, error, times) => {
  startTestBackend({})
  const request = vi.fn(() => (error ? Promise.reject(error) : Promise.resolve(1)))
  const page = defineComponent(() => {
    usePolledData(request, () => 10_000)
    return () => null
  })
  await openTestPage(page, navigateHelper.deviceDetail)
  await vi.advanceTimersByTimeAsync(600_000)
  expect(Math.abs(request.mock.calls.length - times)).toBeLessThan(3)
})
