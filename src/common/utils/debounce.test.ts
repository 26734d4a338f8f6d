import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { debounce } from './debounce'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

it('runs once for a burst of calls, with the last words', () => {
  const calls: string[] = []
  const run = debounce((text: string) => void calls.push(text), 1000)
  run('first')
  vi.advanceTimersByTime(900)
  run('second')
  vi.advanceTimersByTime(1000)
  run('later')
  vi.advanceTimersByTime(1000)
  expect(calls).toEqual(['second', 'later'])
})
