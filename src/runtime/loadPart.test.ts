import { mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { h } from 'vue'
import { awaitPart, latePart, loadPart } from './loadPart'
import { stack, type Page } from './openPages'
import { isAtWork } from './work'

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

it('covers the page until what was tapped for has come, or turns out to be broken', async () => {
  vi.useFakeTimers()
  for (const method of ['error', 'warn'] as const) vi.spyOn(console, method).mockReturnValue()
  const page = { id: '1' } as Page
  stack.value = [page]
  const part = latePart(async () => {
    await new Promise(resolve => setTimeout(resolve, 1000))
    throw broken
  }, true)
  mount({ render: () => h(part) })
  await vi.advanceTimersByTimeAsync(500)
  expect(isAtWork(page)).toBe(true)
  await vi.advanceTimersByTimeAsync(30_000)
  expect(isAtWork(page)).toBeFalsy()
  stack.value = []
  vi.useRealTimers()
})

it('goes over to a newer version only once all of its files are on the server', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  const reload = vi.spyOn(location, 'reload').mockReturnValue()
  const copied = ['app.js']
  const page = '<script type="module" src="app.js"></script><script src="more.js"></script>'
  vi.stubGlobal('fetch', async (file: string) => {
    // For whatever is missing the server answers its page.
    const type = copied.includes(file) ? 'text/javascript' : 'text/html'
    return new Response(page, { headers: { 'Content-Type': type } })
  })
  const load = () => loadPart(() => Promise.reject(new Error('gone')))
  await expect(load()).rejects.toThrow('gone')
  expect(reload).not.toHaveBeenCalled()
  copied.push('more.js')
  void load()
  await vi.waitFor(() => expect(reload).toHaveBeenCalledOnce())
})

it('loads the app anew for a script that is there again but never comes, and not for ever', async () => {
  vi.useFakeTimers()
  vi.spyOn(console, 'error').mockReturnValue()
  vi.stubGlobal('fetch', async () => new Response())
  const reload = vi.spyOn(location, 'reload').mockReturnValue()
  const load = vi.fn(async () => {
    throw announce(new TypeError('Failed to fetch dynamically imported module: http://localhost/part.js'))
  })
  async function start() {
    vi.resetModules()
    const app = await import('./loadPart')
    for (const spy of [load, reload]) spy.mockClear()
    void app.awaitPart(load)
    // After the second try the app starts anew, or there is a third one.
    await vi.waitFor(() => expect(reload.mock.calls.length + load.mock.calls.length).toBeGreaterThan(2))
    return reload.mock.calls.length
  }
  expect([await start(), await start(), await start(), await start()]).toEqual([1, 1, 1, 0])
  vi.useRealTimers()
})
