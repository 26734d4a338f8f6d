import { flushPromises } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { ApiError } from '@/common/api'
import { useQuestion } from './useQuestion'

it('stays open until the answer has arrived where it belongs', async () => {
  const question = useQuestion<string>()
  const send = vi.fn<(answer: string) => Promise<unknown>>().mockRejectedValueOnce(new ApiError({}))
  const asked = question.ask(undefined, send)
  question.answer('不需要了')
  await flushPromises()
  expect(question.show).toBe(true)
  question.answer('不需要了')
  expect(await asked).toBe('不需要了')
  expect(question.show).toBe(false)
  expect(send).toHaveBeenCalledTimes(2)

  // The second tap of a double tap, on the closing popup.
  question.answer('')
  await flushPromises()
  expect(send).toHaveBeenCalledTimes(2)
})
