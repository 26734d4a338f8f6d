import { flushPromises } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import { ApiError } from '@/common/api'
import { useQuestion } from './useQuestion'

function place() {
  const scope = effectScope()
  return { question: scope.run(() => useQuestion<string>())!, leave: () => scope.stop() }
}

it('stays open until the answer has arrived where it belongs', async () => {
  const { question } = place()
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

it('keeps nobody waiting when the person has left the tab that it stands on', async () => {
  const { question, leave } = place()
  const asked = question.ask()
  leave()
  expect(await asked).toBeUndefined()
  // Who was still preparing it comes too late.
  expect(await question.ask()).toBeUndefined()
})
