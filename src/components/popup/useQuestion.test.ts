import { flushPromises } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import { ApiError, TransportError } from '@/common/api'
import { GivenUp } from '@/components/form/useTask'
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

it('takes the answer to an earlier question for nothing else', async () => {
  const { question } = place()
  let finish = () => {}
  const first = question.ask(undefined, () => new Promise<void>(resolve => (finish = resolve)))
  question.answer('123456')
  question.show = false
  expect(await first).toBeUndefined()
  void question.ask()
  finish()
  await flushPromises()
  expect(question.show).toBe(true)
})

it.each<[name: string, outcome: Error | undefined, closes: 'at once' | 'meanwhile' | 'later', told: unknown]>(
  [
    ['tells nobody of a success who has turned back', undefined, 'at once', GivenUp],
    [
      'ends with the answer, also when the popup has been closed meanwhile',
      undefined,
      'meanwhile',
      undefined,
    ],
    ['tells of a refusal also then', new ApiError({ code: '1' }), 'meanwhile', ApiError],
    [
      'waits for another try after a refusal, or for who gives up',
      new ApiError({ code: '1' }),
      'later',
      GivenUp,
    ],
    [
      'sends nothing twice that may have arrived',
      Object.assign(new TransportError('timeout'), { mayBeDone: true }),
      'later',
      TransportError,
    ],
  ],
)('%s', async (_, outcome, closes, told) => {
  const { question } = place()
  let finish = () => {}
  const send = vi.fn(
    () => new Promise<void>((resolve, reject) => (finish = () => (outcome ? reject(outcome) : resolve()))),
  )
  const submitted = question.submit(undefined, send).then(
    () => undefined,
    (error: Error) => error.constructor,
  )
  if (closes !== 'at once') question.answer('不需要了')
  if (closes !== 'later') question.show = false
  await flushPromises()
  finish()
  await flushPromises()
  expect(question.show).toBe(told === GivenUp && closes === 'later')
  question.show = false
  expect(await submitted).toBe(told)
  expect(send).toHaveBeenCalledTimes(closes === 'at once' ? 0 : 1)
})
