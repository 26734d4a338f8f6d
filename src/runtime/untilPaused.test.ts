import { afterAll, afterEach, beforeAll, expect, it, vi } from 'vitest'
import { addBackLayer } from './backLayers'
import { stack, type Page } from './openPages'
import { untilPaused } from './untilPaused'
import { showWork } from './work'

const field = document.createElement('input')
const button = document.createElement('button')
document.body.append(field, button)

const press = (type: string) => field.dispatchEvent(new Event(type, { bubbles: true }))

beforeAll(() => void vi.useFakeTimers())
afterAll(() => void vi.useRealTimers())
afterEach(() => {
  field.blur()
  vi.runAllTimers()
})

/** Whether something would come up within this time. */
async function comesUp(time = 0, ownLayers = 0) {
  const comes = vi.fn()
  void untilPaused(ownLayers).then(comes)
  await vi.advanceTimersByTimeAsync(time)
  return comes.mock.calls.length > 0
}

it('keeps nobody waiting who only taps', async () => {
  button.focus()
  button.click()
  expect(await comesUp()).toBe(true)
})

it('waits from the field that is tapped until its last letter', async () => {
  const comes = vi.fn()
  field.focus()
  void untilPaused().then(comes)
  for (let letters = 0; letters < 5; letters++) {
    await vi.advanceTimersByTimeAsync(1500)
    press('input')
  }
  expect(comes).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(2000)
  expect(comes).toHaveBeenCalled()
})

it('waits for letters that a keyboard has not put together yet', async () => {
  field.focus()
  press('compositionstart')
  expect(await comesUp(60_000)).toBe(false)
  press('compositionend')
  expect(await comesUp(2000)).toBe(true)
})

it('waits for an open picker, unless it stands in that itself', async () => {
  const close = addBackLayer(() => {})
  expect(await comesUp(60_000)).toBe(false)
  expect(await comesUp(0, 1)).toBe(true)
  close()
  expect(await comesUp(2000)).toBe(true)
})

it('waits for what somebody has tapped for: the app would take him away from it', async () => {
  stack.value = [{ id: '1' } as Page]
  let arrive = () => {}
  const work = showWork(() => new Promise<void>(resolve => (arrive = resolve)))
  expect(await comesUp(60_000)).toBe(false)
  arrive()
  await work
  expect(await comesUp(2000)).toBe(true)
  stack.value = []
})
