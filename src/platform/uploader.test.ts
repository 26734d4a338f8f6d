import { expect, it, vi } from 'vitest'
import { uploadForm } from './uploader'

/** As the phone's own client sends: it tells no progress, and never gives up by itself. */
class SilentRequest extends EventTarget {
  upload = new EventTarget()
  open() {}
  setRequestHeader() {}
  send() {}
  abort() {}
}

it('gives up uploads that get no answer, and with them those that wait behind', async () => {
  vi.useFakeTimers()
  vi.stubGlobal('XMLHttpRequest', SilentRequest)
  const file = new File(['content'], 'photo.jpg')
  const uploads = Promise.allSettled(
    Array.from({ length: 4 }, () => uploadForm({ url: 'https://files', file })),
  )
  await vi.advanceTimersByTimeAsync(300_000)
  vi.useRealTimers()
  expect((await uploads).map(({ status }) => status)).toEqual(Array(4).fill('rejected'))
})
