/*
 * Counts how often `createRetry` calls its work within ten minutes of fake time, and checks that a
 * late failure from before a restart starts nothing.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { ApiError, TransportError } from '@/common/api'
import { createRetry } from './retry'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

it.each([
  ['ever more seldom after a refusal', new ApiError({ code: '500' }), 14],
  ['ever more seldom where the backend has too much to do', new TransportError('status', 503), 14],
  ['soon again on a bad line', new TransportError('offline'), 121],
])('asks %s', async (_, error, times) => {
  // After a refusal the calls come at 0, 5, 15, 35 and 75 seconds, then once a minute: 13 by 600
  // seconds. A bad line keeps the pause at 5 seconds: 600 / 5 + 1 = 121.
  const work = vi.fn(() => Promise.reject(error))
  createRetry(work).restart()
  await vi.advanceTimersByTimeAsync(600_000)
  expect(Math.abs(work.mock.calls.length - times)).toBeLessThan(3)
})

it('forgets a failure from before it began anew, as for the next person', async () => {
  const answers: ((error: Error) => void)[] = []
  const work = vi.fn(() => new Promise((_, reject) => answers.push(reject)))
  const { restart } = createRetry(work)
  restart()
  await vi.advanceTimersByTimeAsync(0)
  restart()
  await vi.advanceTimersByTimeAsync(0)
  // This belongs to the first start, so it must not schedule a third call.
  answers[0]!(new TransportError('ended'))
  await vi.advanceTimersByTimeAsync(600_000)
  expect(work).toHaveBeenCalledTimes(2)
})
