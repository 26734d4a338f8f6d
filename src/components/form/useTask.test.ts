import { flushPromises } from '@vue/test-utils'
import { beforeEach, expect, it, vi } from 'vitest'
import { feedBack } from '@/common/api'
import { feedback, toast } from '@/runtime'
import { GivenUp, useTask } from './useTask'

const answer = (body: object) => async () => {
  vi.stubGlobal('fetch', async () => Response.json(body))
  await feedBack({ content: '' })
}

beforeEach(() => {
  vi.spyOn(console, 'error').mockReturnValue()
  toast('before')
})

it.each<[what: string, work: () => Promise<unknown>, said: string]>([
  ['a plain false', answer({ code: '000000', data: false, mesg: '处理成功' }), '操作失败，请稍后重试'],
  ['a silent code', answer({ code: '040003' }), '操作失败，请稍后重试'],
  ['a silent code with a reason', answer({ code: '040003', mesg: '用户不存在' }), '用户不存在'],
  ['a refusal', answer({ code: '500', mesg: '库存不足' }), '库存不足'],
  [
    'an error of the app itself',
    async () => Promise.reject(new TypeError('undefined')),
    '操作失败，请稍后重试',
  ],
  ['second thoughts', async () => Promise.reject(new GivenUp()), 'before'],
])('%s ends a task with a sentence', async (_, work, said) => {
  const { run, isRunning } = useTask(work)
  await run()
  expect([feedback.toast?.text, isRunning.value]).toEqual([said, false])
})

it('says it once, though one task waits for the other', async () => {
  const refused = answer({ code: '000000', data: false })().catch((error: unknown) => error)
  const { run } = useTask(async () => Promise.reject((await refused) as Error))
  await run()
  toast('said')
  await run()
  expect(feedback.toast?.text).toBe('said')
})

it('does its work once at a time', async () => {
  const work = vi.fn(() => new Promise(resolve => setTimeout(resolve)))
  const { run } = useTask(work)
  void run()
  await run()
  await flushPromises()
  expect(work).toHaveBeenCalledTimes(1)
})

it('takes what stands in the field, and leaves nobody typing on in vain', async () => {
  const field = document.body.appendChild(document.createElement('input'))
  field.focus()
  const { run } = useTask(async () => expect(document.activeElement).toBe(document.body))
  await run()
  expect(console.error).not.toHaveBeenCalled()
  field.remove()
})
