import { expect, test, vi } from 'vitest'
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
