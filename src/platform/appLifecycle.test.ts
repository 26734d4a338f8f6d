/*
 * Sends made-up touches to the swipe listener and counts the calls of `back`.
 */
import { expect, it, vi } from 'vitest'
import { watchBackSwipe } from './appLifecycle'

// On any other platform `watchBackSwipe` would listen to nothing.
vi.mock('./device', () => ({ platform: 'ios' }))

const touch = (type: string, clientX: number, clientY: number) => {
  const touches = [{ clientX, clientY }]
  dispatchEvent(Object.assign(new Event(type), { touches, changedTouches: touches }))
}

it('takes only a long swipe from the left edge for a step back', () => {
  const back = vi.fn()
  watchBackSwipe(back)
  const goesBack = (from: number, right: number, down = 0) => {
    back.mockClear()
    touch('touchstart', from, 400)
    touch('touchend', from + right, 400 + down)
    return back.mock.calls.length
  }
  expect(goesBack(5, 200)).toBe(1)
  // Each breaks one rule: 100 is not under 24, 30 is not over 80, and 300 down is not under half
  // of 200.
  expect([goesBack(100, 200), goesBack(5, 30), goesBack(5, 200, 300)]).toEqual([0, 0, 0])
})
