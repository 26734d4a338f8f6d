import { expect, it, vi } from 'vitest'
import { awaitPart } from './loadPart'

/** As the bundler says it of a file that can't be loaded. */
function announce(payload: Error) {
  dispatchEvent(Object.assign(new Event('vite:preloadError'), { payload }))
  return payload
}
const broken = new Error('not defined')

it.each([
  ['a file that is lost', () => announce(new TypeError('Failed to fetch')), true],
  ['a file that is there but broken', () => announce(broken), false],
  ['what the file does', () => new Error('The phone has no chat client'), false],
])('waits until it succeeds only where the line is to blame: %s', async (_, fail, waits) => {
  vi.useFakeTimers()
  vi.spyOn(console, 'error').mockReturnValue()
  vi.stubGlobal('fetch', () => Promise.reject(new TypeError('Failed to fetch')))
  let isBack = false
  const outcome = awaitPart(async () => {
    if (!isBack) throw fail()
    return 'there'
  }).catch(() => 'failed')
  await vi.advanceTimersByTimeAsync(30_000)
  isBack = true
  await vi.advanceTimersByTimeAsync(10_000)
  expect(await outcome).toBe(waits ? 'there' : 'failed')
  vi.useRealTimers()
})
