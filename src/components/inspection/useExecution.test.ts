import { mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { defineComponent } from 'vue'
import { ApiError, TransportError } from '@/common/api'
import { startTestBackend } from '@/common/testBackend'
import { wait } from '@/common/utils'
import { feedback, pageKey, type Page } from '@/runtime'
import { isIgnoringTaps } from '@/runtime/ignoreTaps'
import { stack } from '@/runtime/openPages'
import type { ShownItem } from './executions'
import { useExecution } from './useExecution'

vi.mock('@/platform/drafts', () => ({ loadDraft: async () => undefined, saveDraft() {}, dropDraft() {} }))

beforeEach(() => {
  vi.useFakeTimers()
  vi.spyOn(console, 'error').mockReturnValue()
})
afterEach(() => {
  vi.useRealTimers()
  stack.value = []
})

const settle = () => vi.advanceTimersByTimeAsync(0)

/** An execution whose items the test holds itself. */
async function open(...rules: Partial<ShownItem>[]) {
  const answers: Record<string, unknown> = { '/interface': {} }
  startTestBackend(answers)
  const items = rules.map(
    (rule, index) => ({ taskItemId: index + 1, itemState: 31, resultState: -1, ...rule }) as ShownItem,
  )
  const getItem = vi.fn(async (index: number) => ({ ...items[index]! }))
  const submit = vi.fn(async (index: number, { resultState }: { resultState: number }, _finish: boolean) => {
    Object.assign(items[index]!, { itemState: 32, resultState })
  })
  let execution!: ReturnType<typeof useExecution>
  const Host = defineComponent({
    setup() {
      execution = useExecution(
        async () => ({
          steps: items.map(({ resultState }, index) => ({
            id: index,
            resultState: resultState!,
            getItem: () => getItem(index),
            submit: (finding, finish) => submit(index, finding, finish),
          })),
          emptyText: '',
          canTransfer: false,
          canOutRepair: false,
          hasCollection: true,
          asksShift: false,
        }),
        'draft',
      )
      return () => null
    },
  })
  const page = { hooks: { show: new Set(), hide: new Set() } }
  mount(Host, { global: { provide: { [pageKey as symbol]: { page } } } })
  await execution.start()
  await settle()
  return { ...execution, items, answers, getItem, submit, send: execution.submit }
}

const all = { upPicFlag: 2, upVideoFlag: 2, reasonRule: 0, remarkRule: 0 }
const free = { upPicFlag: 1, upVideoFlag: 1, reasonRule: 1, remarkRule: 1 }

it('asks for what is missing, one after the other', async () => {
  const { input, missing, send, submit } = await open({ ...all, deviceCollectors: [{} as never] })
  expect(missing.value).toEqual({})
  const entries: [entry: object, message: string][] = [
    [{}, '请上传图片'],
    [{ imageList: [{ url: 'blob:1' }] }, '请上传视频'],
    [{ videoUrl: 'blob:2' }, '请输入结果备注'],
    [{ resultState: 1, resultRemark: '良好' }, '请输入异常原因'],
    [{ failReason: '异响' }, '请采集数据'],
  ]
  for (const [entry, message] of entries) {
    Object.assign(input.value, entry)
    await send()
    expect(feedback.toast?.text).toBe(message)
  }
  // A photo that was taken away again is missing again, and its field says so at once.
  input.value.imageList = []
  expect(Object.keys(missing.value)).toEqual(['imageList', 'collection'])
  await send()
  expect(feedback.toast?.text).toBe('请上传图片')
  expect(submit).not.toHaveBeenCalled()
})

it('submits the text that belongs to the result, and says which item is the last', async () => {
  const { input, send, submit, index, openSteps } = await open(free, free)
  Object.assign(input.value, { resultState: 1, failReason: '异响', resultRemark: '良好' })
  void send()
  await vi.advanceTimersByTimeAsync(1000)
  const media = { imageList: [], videoUrl: '' }
  expect(submit).toHaveBeenLastCalledWith(0, { ...media, resultState: 1, annotation: '异响' }, false)
  expect(index.value).toBe(1)

  input.value.resultRemark = '良好'
  void send()
  await settle()
  expect(submit).toHaveBeenLastCalledWith(1, { ...media, resultState: 0, annotation: '良好' }, true)
  expect(openSteps.value).toEqual([])
})

it('keeps what was entered, also when a submission fails', async () => {
  const { input, send, submit, move, index, isOpen } = await open(free, free, {
    ...free,
    resultState: 0,
    itemState: 32,
  })
  await move(1)
  Object.assign(input.value, { resultState: 1, failReason: '异响' })
  await move(-1)
  expect(input.value).toMatchObject({ resultState: 0, failReason: '' })
  await move(1)
  submit.mockRejectedValueOnce(new Error('offline'))
  await send()
  expect(index.value).toBe(1)
  expect(input.value).toMatchObject({ resultState: 1, failReason: '异响' })
  await move(1)
  expect(isOpen.value).toBe(false)
})

it('sends the item on screen also while it is loaded once more', async () => {
  const { send, submit, start } = await open(free, free)
  void start()
  await send()
  expect(submit).toHaveBeenCalledOnce()
})

it('sends one item at a time, and shields the next one from a double tap', async () => {
  const { send, submit, index } = await open(free, free)
  void send()
  void send()
  await vi.advanceTimersByTimeAsync(200)
  expect(index.value).toBe(1)
  expect(isIgnoringTaps.value).toBe(true)
  expect(submit).toHaveBeenCalledOnce()
})

it('counts the taps on the way through the items, and submits none that is not on screen yet', async () => {
  const { getItem, items, move, current, send, submit } = await open(free, free, free)
  let answer!: () => void
  getItem.mockReturnValueOnce(new Promise(resolve => (answer = () => resolve(items[1]!))))
  void move(1)
  await send()
  expect(submit).not.toHaveBeenCalled()
  await move(1)
  answer()
  await settle()
  expect(current.value?.item.taskItemId).toBe(3)
})

it('sends nothing for somebody who has left while the measurement was being looked for', async () => {
  const { answers, collection, send, submit } = await open({ ...free, deviceCollectors: [{} as never] })
  let answer!: (result: object) => void
  answers['/interface'] = new Promise(resolve => (answer = resolve))
  void collection.source.restart()
  void send()
  stack.value = [{} as Page]
  answer({ rmsX: 1 })
  await settle()
  expect(submit).not.toHaveBeenCalled()
})

it('stays at the item on which somebody goes on working while the next one is on its way', async () => {
  const { index, move, stay } = await open(free, free)
  const moving = move(1)
  stay()
  await moving
  expect(index.value).toBe(0)
  await move(1)
  expect(index.value).toBe(1)
})

it.each([
  ['shields an item that has come late', 3000, true],
  ['lets somebody leaf on quickly', 100, false],
])('%s', async (_, time, isShielded) => {
  const { items, getItem, move, index } = await open(free, free)
  await vi.advanceTimersByTimeAsync(1000)
  getItem.mockImplementationOnce(() => wait(time).then(() => items[1]!))
  void move(1)
  await vi.advanceTimersByTimeAsync(time)
  expect(index.value).toBe(1)
  expect(isIgnoringTaps.value).toBe(isShielded)
})

it('notices on the way that a colleague has done the rest', async () => {
  const { items, move, openSteps } = await open(free, free)
  for (const item of items) Object.assign(item, { itemState: 32, resultState: 0 })
  await move(1)
  expect(openSteps.value).toEqual([])
})

it('keeps what somebody has found while a colleague was quicker, until he has decided what becomes of it', async () => {
  const { items, input, unsent, send, submit, dismiss, index, waitingSteps } = await open(free, free)
  const refuse = async (stored: Partial<ShownItem>) => {
    // At first all seemed well.
    Object.assign(input.value, { resultState: 1, failReason: '异响', resultRemark: '已清洁' })
    submit.mockImplementationOnce(async step => {
      Object.assign(items[step]!, { itemState: 32, ...stored })
      throw new ApiError({ code: '500', mesg: '该项目已执行' })
    })
    await send()
  }
  await refuse({ resultState: 0 })
  expect([index.value, unsent.value]).toEqual([0, expect.objectContaining({ failReason: '异响' })])
  expect(waitingSteps.value).toHaveLength(2)
  await dismiss()
  expect(index.value).toBe(1)
  // Then it was he himself, and the first answer got lost.
  await refuse({ resultState: 1, annotation: '异响' })
  expect(waitingSteps.value).toEqual([])
})

it('goes past what has run out of time, and keeps what was found there', async () => {
  const late = { itemState: 33 }
  const { items, input, unsent, send, submit, dismiss, index, waitingSteps } = await open(
    { ...free, ...late },
    free,
    free,
  )
  expect([index.value, waitingSteps.value.length]).toEqual([1, 2])
  Object.assign(input.value, { resultState: 1, failReason: '异响' })
  submit.mockImplementationOnce(async step => {
    Object.assign(items[step]!, late)
    throw new ApiError({ code: '500', mesg: '任务已超时' })
  })
  await send()
  expect([index.value, unsent.value]).toEqual([1, expect.objectContaining({ failReason: '异响' })])
  await dismiss()
  expect(index.value).toBe(2)
  void send()
  await settle()
  expect(waitingSteps.value).toEqual([])
})

it('keeps what was found when the whole group runs out of time, and knows that nothing is left to do', async () => {
  const { items, input, unsent, send, submit, openSteps } = await open(free, free)
  Object.assign(input.value, { resultState: 1, failReason: '异响' })
  submit.mockImplementationOnce(async () => {
    items.length = 0
    throw new ApiError({ code: '500', mesg: '任务已超时' })
  })
  await send()
  expect([unsent.value, openSteps.value]).toEqual([expect.objectContaining({ failReason: '异响' }), []])
})

it('goes on with all that was being handed over once it has come back', async () => {
  const { items, renew, send, index, openSteps } = await open(free, free, free)
  for (const itemState of [34, 31]) {
    for (const item of items) item.itemState = itemState
    await renew()
  }
  void send()
  await settle()
  expect([index.value, openSteps.value.length]).toEqual([1, 2])
})

it('leaves the person at his item when he comes back, and shows what has become of it', async () => {
  const { items, input, renew, index, isOpen, openSteps } = await open(free, free)
  input.value.resultRemark = '良好'
  await renew()
  expect([input.value.resultRemark, isOpen.value]).toEqual(['良好', true])
  Object.assign(items[0]!, { itemState: 32, resultState: 0 })
  await renew()
  expect([index.value, isOpen.value, openSteps.value.length]).toEqual([0, false, 1])
})

it('wants a measurement for each item that demands one, and knows of it until the item changes', async () => {
  const measured = { ...free, deviceCollectors: [{} as never] }
  const { answers, move, start, collection } = await open(measured, measured, free)
  expect(collection.label.value).toBe('点击振动采集')
  answers['/interface'] = { rmsX: 1 }
  await move(1)
  await settle()
  expect(collection.label.value).toBe('查看结果')
  expect(collection.findMissing()).toBeUndefined()
  answers['/interface'] = new TypeError('Failed to fetch')
  await start()
  await settle()
  expect(collection.findMissing()).toBeUndefined()
  await move(-1)
  await settle()
  expect(collection.findMissing()).toBe('请采集数据')
})

it('shows the first item of an execution that is done already, since its end needs the device', async () => {
  const picList = [{ viewPath: 'https://1', archivePath: 'https://1' }]
  const done = { ...free, itemState: 32, resultState: 1, annotation: '异响', picList }
  const { current, input, isOpen } = await open(done, done)
  expect([current.value?.item.taskItemId, isOpen.value]).toEqual([1, false])
  expect(input.value).toMatchObject({ resultState: 1, failReason: '异响', imageList: [{ url: 'https://1' }] })
})

it('offers to try again where nothing on screen is of use', async () => {
  const { getItem, hasFailed, current, start, send, submit } = await open(free, free)
  getItem.mockRejectedValueOnce(new Error('offline'))
  void send()
  await settle()
  expect(submit).toHaveBeenCalledOnce()
  expect([hasFailed.value, current.value]).toEqual([true, undefined])
  await start()
  expect([hasFailed.value, current.value?.item.taskItemId]).toEqual([false, 2])
})

it('arrives also when the page comes up again while the first item is on its way', async () => {
  const { getItem, items, current, start } = await open(free, free)
  getItem.mockRejectedValueOnce(new Error('offline'))
  await start()
  getItem.mockImplementation(index => wait(1000).then(() => items[index]!))
  for (let turn = 0; turn < 2; turn++) {
    void start()
    await vi.advanceTimersByTimeAsync(500)
  }
  await vi.advanceTimersByTimeAsync(5000)
  expect(current.value?.item.taskItemId).toBe(1)
})

it('says why the backend gives nothing, as when a colleague has taken the task over', async () => {
  const { getItem, refusal, start } = await open(free)
  getItem.mockRejectedValueOnce(new ApiError({ mesg: '您没有该分组的任务' }))
  await start()
  expect(refusal.value).toBe('您没有该分组的任务')
  getItem.mockRejectedValueOnce(new TransportError('offline'))
  await start()
  expect(refusal.value).toBe('')
})
