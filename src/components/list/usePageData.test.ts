import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { effectScope, nextTick } from 'vue'
import { ApiError, TransportError } from '@/common/api'
import { usePageData } from './usePageData'

test('shows nothing of what it was about before', async () => {
  const request = vi.fn<() => Promise<string>>().mockResolvedValueOnce('Monday')
  const day = usePageData(request)
  await day.reload()

  let answerLate!: (text: string) => void
  request
    .mockReturnValueOnce(new Promise(resolve => (answerLate = resolve)))
    .mockResolvedValueOnce('Wednesday')
  const late = day.restart()
  expect(day).toMatchObject({ phase: 'loading', data: undefined })
  await day.restart()
  answerLate('Tuesday')
  await late
  expect(day).toMatchObject({ phase: 'loaded', data: 'Wednesday' })
})

test('keeps what was loaded through a failed reload, and drops late answers', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const request = vi.fn<() => Promise<string>>()
  const detail = usePageData(request)

  request.mockRejectedValueOnce(new Error('offline'))
  await detail.reload()
  expect(detail).toMatchObject({ phase: 'failed' })

  let answerLate!: (text: string) => void
  request.mockReturnValueOnce(new Promise(resolve => (answerLate = resolve))).mockResolvedValueOnce('new')
  const late = detail.reload()
  expect(detail.phase).toBe('loading')
  await nextTick()
  await detail.reload()
  answerLate('old')
  await late
  expect(detail).toMatchObject({ phase: 'loaded', data: 'new' })

  request.mockRejectedValueOnce(new Error('offline'))
  detail.refresh()
  await vi.waitFor(() => expect(detail.isRefreshing).toBe(false))
  expect(detail).toMatchObject({ phase: 'loaded', data: 'new' })
  expect(detail.oldSince).toBeGreaterThan(0)
  request.mockResolvedValueOnce('newest')
  await detail.reload()
  expect(detail).toMatchObject({ data: 'newest', oldSince: undefined })
})

test.each([
  ['after the replaced one', [0, 1]],
  ['before it', [1]],
])('lets whoever waits for an answer have the newest, which comes %s', async (_, order) => {
  const answers: ((text: string) => void)[] = []
  const detail = usePageData(() => new Promise<string>(resolve => answers.push(resolve)))
  const found = detail.reload().then(() => detail.data)
  await nextTick()
  void detail.reload()
  for (const index of order) {
    answers[index]!(`answer ${index}`)
    await flushPromises()
  }
  expect(await found).toBe('answer 1')
})

test('asks again for everything that got lost once the line is back, but not for what was refused', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  let isOnline = false
  const ask = vi.fn(async () => {
    if (!isOnline) throw new TransportError('offline')
  })
  const [device, counts] = [usePageData(ask), usePageData(ask)]
  const refused = vi.fn<() => Promise<void>>().mockRejectedValue(new ApiError({ mesg: '不可以' }))
  const leftPage = effectScope()
  const left = leftPage.run(() => usePageData(ask))!
  const losing = Promise.all([device, counts, left, usePageData(refused)].map(({ reload }) => reload()))
  leftPage.stop()
  await losing
  expect([device.phase, counts.phase]).toEqual(['failed', 'failed'])
  isOnline = true
  await device.reload()
  await vi.waitFor(() => expect(counts.phase).toBe('loaded'))
  expect([ask, refused].map(({ mock }) => mock.calls.length)).toEqual([5, 1])
})
