import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, onTestFinished, vi } from 'vitest'
import { reactive, ref, type Component } from 'vue'
import { ApiError, feedBack, TransportError } from '@/common/api'
import { bus } from '@/common/bus'
import { refusal, startTestBackend } from '@/common/testBackend'
import { feedback, pageKey, type Page } from '@/runtime'
import { stack, type PageHook } from '@/runtime/openPages'
import { useLoginStore } from '@/store/modules/loginStore'
import { usePageData } from '@/components/list/usePageData'
import { useFormCheck } from './formContext'
import PubForm from './PubForm.vue'
import { underWay } from './useDraft'
import { useForm } from './useForm'

const phone = vi.hoisted(() => ({ drafts: new Map<string, string>(), sendings: new Set<string>() }))
vi.mock('@/platform/drafts', () => ({
  loadDraft: async (key: string) => phone.drafts.has(key) && JSON.parse(phone.drafts.get(key)!),
  saveDraft: (key: string, value: unknown) => phone.drafts.set(key, JSON.stringify(value)),
  dropDraft: (key: string) => phone.drafts.delete(key),
  sendings: {
    has: async (...names: string[]) => names.some(name => phone.sendings.has(name)),
    add: async (...names: string[]) => names.forEach(name => phone.sendings.add(name)),
    remove: async (...names: string[]) => names.forEach(name => phone.sendings.delete(name)),
  },
}))

const reopenPage = vi.hoisted(() => vi.fn())
vi.mock('@/runtime', async getReal => ({ ...(await getReal<object>()), reopenPage }))

enableAutoUnmount(afterEach)
beforeEach(() => {
  phone.drafts.clear()
  phone.sendings.clear()
  underWay.clear()
  startTestBackend({})
  useLoginStore().userInfo = { userId: 1 }
})
afterEach(() => void vi.useRealTimers())

interface Setting {
  record?: number
  /** What the page knows before it makes the form. */
  stored?: Partial<typeof blank>
  fill?: (fault: { text: string; kinds: number[] }) => Promise<unknown>
  /** Answers the record that the form changes. */
  load?: () => Promise<Partial<typeof blank>>
  options?: Partial<Parameters<typeof useForm>[0]>
  /** Stands beside the fields. */
  address?: Component
}

const blank = { text: '', kinds: [] as number[] }

/** A page with a form in several parts, the way a person finds it. */
async function open({ record, stored, fill, load, options, address = { render: () => null } }: Setting = {}) {
  const fault = reactive(structuredClone({ ...blank, ...stored }))
  const rows = reactive([{ name: '' }])
  const voice = ref('')
  const hooks = { show: new Set(), hide: new Set(), reachBottom: new Set() } as Record<
    PageHook,
    Set<() => void>
  >
  const page = { hooks } as Page
  const done = vi.fn()
  let form!: ReturnType<typeof useForm>
  const view = mount(
    {
      components: { PubForm, Address: address },
      setup() {
        form = useForm({
          key: ['fault', record],
          values: { fault, rows, voice },
          fill: fill && (() => fill(fault)),
          record:
            load &&
            (async () => {
              const found = structuredClone(await load())
              return () => Object.assign(fault, found)
            }),
          send: () => feedBack({ content: fault.text }),
          done,
          ...options,
        })
        return { fault, items: [{ type: 'input', prop: 'text', label: '描述', required: true }] }
      },
      template: '<PubForm :form="fault" :items="items" /><Address />',
    },
    { global: { provide: { [pageKey as symbol]: { page } } } },
  )
  await flushPromises()
  return {
    fault,
    rows,
    voice,
    page,
    done,
    load: form.load,
    type: (text: string) => view.get('input').setValue(text),
    submit: async () => {
      await form.submit()
      await flushPromises()
    },
    leave: () => view.unmount(),
  }
}

const answer = async (confirm: boolean) => {
  const [question] = feedback.modals
  expect(question?.title).toBe('可能已经提交成功')
  question!.answer({ confirm, value: '' })
  await flushPromises()
}

/** How an answer gets lost, or doesn't. */
const answers = {
  'a network that breaks off': () => Promise.reject(new TypeError('Failed to fetch')),
  'no answer in time': () => Promise.reject(new DOMException('', 'TimeoutError')),
  'no answer before the app was closed': () => new Promise<Response>(() => {}),
  'a gateway that gives up': async () => new Response('', { status: 504 }),
  "a hot spot's page": async () => new Response('<html>请登录</html>'),
  "a hot spot's JSON": async () => Response.json({}),
  'a refusal': async () => Response.json(refusal),
  'an address that is not there': async () => new Response('', { status: 404 }),
}
const readable = ['a refusal', 'an address that is not there']

it.each(Object.entries(answers))(
  'after %s sends again unasked only what was answered',
  async (name, give) => {
    const isAsked = !readable.includes(name)
    const send = vi.fn(give)
    vi.stubGlobal('fetch', send)
    const unanswered = vi.fn()
    const stop = bus.on('unanswered', unanswered)
    onTestFinished(() => void stop())
    const first = await open()
    await first.type('异响')
    void first.submit()
    await flushPromises()
    expect([send.mock.calls.length, first.done.mock.calls.length]).toEqual([1, 0])
    // Lists look for what may be there.
    expect(unanswered).toHaveBeenCalledTimes(isAsked && !name.endsWith('closed') ? 1 : 0)
    first.leave()
    if (name.endsWith('closed')) underWay.clear()

    // Opened again, and whatever was changed meanwhile.
    const second = await open()
    expect(second.fault.text).toBe('异响')
    await second.type('异响，漏油')
    void second.submit()
    await flushPromises()
    if (isAsked) await answer(false)
    expect(send).toHaveBeenCalledTimes(isAsked ? 1 : 2)

    vi.stubGlobal('fetch', async () => Response.json({ code: '000000' }))
    void second.submit()
    await flushPromises()
    if (isAsked) await answer(true)
    expect(second.done).toHaveBeenCalledOnce()
    second.leave()
    expect([phone.drafts.size, phone.sendings.size]).toEqual([0, 0])
  },
)

it.each([
  ['before', 'this'],
  ['after', 'this'],
  ['after', 'another'],
])(
  'asks who brings the same again without a draft, also when the first one arrives %s his tap on %s page',
  async (moment, place) => {
    let arrive = () => {}
    const send = vi.fn(() => new Promise<void>(resolve => (arrive = resolve)))
    const options = { values: undefined, send, subject: () => ['machine'] }
    const first = await open({ options: { ...options, key: ['this'] } })
    await first.type('异响')
    void first.submit()
    await flushPromises()
    first.leave()
    const second = await open({ options: { ...options, key: [place] } })
    await second.type('异响')
    if (moment === 'before') arrive()
    await flushPromises()
    void second.submit()
    await flushPromises()
    // He is to find it when he looks.
    if (moment === 'after') expect(feedback.modals).toHaveLength(0)
    arrive()
    await flushPromises()
    await answer(false)
    expect(send).toHaveBeenCalledOnce()
  },
)

it('asks nobody who goes elsewhere while he waits for the first one', async () => {
  let arrive = () => {}
  const send = vi.fn(() => new Promise<void>(resolve => (arrive = resolve)))
  for (const form of [await open({ options: { send } }), await open({ options: { send } })]) {
    await form.type('异响')
    void form.submit()
    await flushPromises()
  }
  stack.value = [{} as Page]
  arrive()
  await flushPromises()
  expect([feedback.modals.length, send.mock.calls.length]).toEqual([0, 1])
})

it('leads on who has waited for what leaves nothing to do', async () => {
  let answer = () => {}
  const findDone = vi.fn(async () => undefined as number | undefined)
  const send = () => new Promise<void>(resolve => (answer = resolve))
  const first = await open({ options: { send, findDone } })
  await first.type('已更换轴承')
  void first.submit()
  await flushPromises()
  first.leave()
  const second = await open({ options: { findDone } })
  findDone.mockResolvedValue(7)
  answer()
  await flushPromises()
  expect(second.done).toHaveBeenCalledExactlyOnceWith(7)
  expect(feedback.toast?.text).toBe('提交成功')
})

it('speaks of no failure once it has arrived, whatever its answer lacks', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  const done = (order?: { id: number }) => order!.id
  const form = await open({ options: { done: done as () => unknown } })
  await form.type('轴响')
  await form.submit()
  expect(feedback.toast?.text).toBe('提交成功')

  // What a colleague has done is no success of his.
  const fail = () => Promise.reject(new TypeError('no order'))
  const found = await open({ options: { done: fail, findDone: async () => ({}) } })
  await found.type('漏油')
  await found.submit()
  expect(feedback.toast?.text).toBe('该单据已处理，请核对')
})

it('sends without a word what never went out', async () => {
  vi.stubGlobal('fetch', () => Promise.reject(new TypeError('Failed to fetch')))
  const isOnline = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false)
  const { type, submit, done } = await open()
  await type('异响')
  await submit()
  isOnline.mockReturnValue(true)
  vi.stubGlobal('fetch', async () => Response.json({ code: '000000' }))
  await submit()
  expect(done).toHaveBeenCalledOnce()
})

it('knows on any page what was sent for a machine', async () => {
  vi.stubGlobal('fetch', answers['a gateway that gives up'])
  const subject = () => ['fault', 'machine 7']
  const first = await open({ record: 1, options: { subject } })
  await first.type('异响')
  await first.submit()

  const second = await open({ record: 2, options: { subject } })
  await second.type('异响')
  void second.submit()
  await flushPromises()
  await answer(false)
})

it.each([
  ['at once', 1],
  ['when the page is opened again', 2],
])('finds out %s that a request without an answer has arrived', async (_, misses) => {
  vi.stubGlobal('fetch', answers['a gateway that gives up'])
  const findDone = vi.fn(async () => 7 as number | undefined)
  // Nothing is there before it is sent.
  for (let miss = 0; miss < misses; miss++) findDone.mockResolvedValueOnce(undefined)
  const options = { findDone }
  const first = await open({ options })
  await first.type('异响')
  await first.submit()
  first.leave()
  const second = misses > 1 ? await open({ options }) : first
  expect(second.done.mock.calls).toEqual([[7]])
  // A colleague may have done it: nobody is told that his own words have arrived.
  expect(feedback.toast?.text).toBe('该单据已处理，请核对')
  expect([phone.drafts.size, phone.sendings.size]).toEqual([0, 0])
})

it('tells nobody else what has become of a request', async () => {
  vi.stubGlobal('fetch', () => {
    useLoginStore().userInfo = { userId: 2 }
    return answers['a gateway that gives up']()
  })
  const findDone = vi.fn().mockResolvedValueOnce(undefined).mockResolvedValue(7)
  const { type, submit, done } = await open({ options: { findDone } })
  await type('异响')
  await submit()
  expect(done).not.toHaveBeenCalled()
})

it('brings back everything that was entered, to the same person and the same record', async () => {
  const entered = await open({ record: 1 })
  await entered.type('异响')
  entered.fault.kinds.push(11)
  entered.rows.push({ name: '主轴' })
  entered.voice.value = 'blob:1'
  await flushPromises()
  // The phone closes the app before the person has paused.
  entered.page.hooks.hide.forEach(hide => hide())

  const { fault, rows, voice, page } = await open({ record: 1 })
  expect([fault, rows, voice.value]).toEqual([
    { text: '异响', kinds: [11] },
    [{ name: '' }, { name: '主轴' }],
    'blob:1',
  ])
  expect([feedback.toast?.text, page.barButton?.text]).toEqual(['已恢复上次填写的内容', '重填'])

  expect((await open({ record: 2 })).fault.text).toBe('')
  useLoginStore().userInfo = { userId: 2 }
  expect((await open({ record: 1 })).fault.text).toBe('')
})

it('keeps the last letters of a page that is left, but nothing after a sign-out', async () => {
  const first = await open()
  await first.type('异响')
  first.leave()
  const second = await open()
  expect(second.fault.text).toBe('异响')
  await second.type('异响，漏油')
  phone.drafts.clear()
  useLoginStore().userInfo = {}
  second.leave()
  expect(phone.drafts.size).toBe(0)
})

it('keeps what is written while the form is still being filled', async () => {
  let arrive = () => {}
  const fill = async (fault: { kinds: number[] }) => {
    await new Promise<void>(resolve => (arrive = resolve))
    fault.kinds = [11]
  }
  const first = await open({ fill })
  await first.type('异响')
  first.leave()

  // The record has never come: it is loaded again, under what was written.
  const second = await open({ fill })
  expect(second.fault).toEqual({ text: '', kinds: [] })
  arrive()
  await flushPromises()
  expect(second.fault).toEqual({ text: '异响', kinds: [11] })
})

it('keeps a draft that has come back while the page still loads something into the form', async () => {
  const first = await open()
  await first.type('异响')
  first.leave()
  const second = await open()
  void second.load(() => new Promise(() => {}))
  await flushPromises()
  second.leave()
  expect((await open()).fault.text).toBe('异响')
})

it('takes nothing that a form opens with for an entry', async () => {
  const fill = vi.fn(async (fault: { text: string }) => void (fault.text = '来自单据'))
  const first = await open({ fill })
  first.leave()
  expect([first.fault.text, phone.drafts.size]).toEqual(['来自单据', 0])
  const second = await open({ fill })
  await second.type('来自单据，漏油')
  second.leave()
  expect((await open({ fill })).fault.text).toBe('来自单据，漏油')
})

it('brings what the record says today under the draft of something new, and the draft alone without a line', async () => {
  const record = { text: '', kinds: [1] }
  let isOnline = true
  const fill = async (fault: object) => {
    if (!isOnline) throw new Error('offline')
    Object.assign(fault, structuredClone(record))
  }
  const first = await open({ fill })
  await first.type('漏油')
  first.leave()
  record.kinds = [2]
  const second = await open({ fill })
  expect(second.fault).toEqual({ text: '漏油', kinds: [2] })
  second.leave()
  isOnline = false
  expect((await open({ fill })).fault).toEqual({ text: '漏油', kinds: [2] })
})

const machine = { text: '主轴异响', kinds: [1] }

it.each([
  { others: {}, found: { text: '漏油', kinds: [1, 2] } },
  { others: { text: '已换轴承' }, found: { text: '已换轴承', kinds: [1, 2] } },
  { others: { kinds: [3] }, found: { text: '漏油', kinds: [3] } },
  { others: { text: '已换轴承', kinds: [3] }, found: { text: '已换轴承', kinds: [3] } },
])('puts no old draft over what others have changed in the record: $others', async ({ others, found }) => {
  const load = (record: typeof machine): Setting[] => [
    { options: { isRepeatable: true }, stored: record },
    { load: async () => record },
  ]
  const later = load({ ...machine, ...others })
  for (const [index, way] of load(machine).entries()) {
    const first = await open(way)
    await first.type('漏油')
    first.fault.kinds.push(2)
    first.leave()
    // However often the phone reloads the page.
    for (const _ of [1, 2]) {
      const again = await open(later[index])
      expect(again.fault).toEqual(found)
      again.leave()
    }
    phone.drafts.clear()
  }
})

it.each([
  ['what the person has changed', '漏油', '漏油'],
  ['nothing where he has changed nothing', undefined, '已换轴承'],
])('changes %s, and leaves what a colleague has corrected meanwhile', async (_, typed, sent) => {
  const record = structuredClone(machine)
  const send = vi.fn(async () => {})
  const { fault, type, submit } = await open({ load: async () => record, options: { send } })
  if (typed) await type(typed)
  Object.assign(record, { text: '已换轴承', kinds: [3] })
  await submit()
  expect(send).toHaveBeenCalledOnce()
  expect(fault).toEqual({ text: sent, kinds: [3] })
})

it('sends what is written until the record has been loaded once more', async () => {
  const load = vi.fn(async () => machine)
  const { fault, type, submit } = await open({ load, options: { send: async () => {} } })
  vi.useFakeTimers()
  load.mockImplementation(() => new Promise(resolve => setTimeout(() => resolve(machine), 5000)))
  const sending = submit()
  await vi.advanceTimersByTimeAsync(1000)
  void type('漏油')
  await vi.advanceTimersByTimeAsync(5000)
  await sending
  expect(fault).toEqual({ text: '漏油', kinds: [1] })
})

it('leaves alone what the person has not touched, and keeps his words while the record cannot be had', async () => {
  const options = { isRepeatable: true }
  const first = await open({ options, stored: machine })
  await first.type('漏油')
  first.leave()

  let isOnline = false
  const load = async () => {
    if (!isOnline) throw new Error('offline')
    return { kinds: [3] }
  }
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const second = await open({ load, stored: machine })
  second.page.hooks.hide.forEach(hide => hide())
  second.leave()
  isOnline = true
  expect((await open({ load, stored: machine })).fault).toEqual({ text: '漏油', kinds: [3] })
})

it('waits for what a check goes by, as an address that is on its way', async () => {
  let arrive = () => {}
  const source = usePageData(() => new Promise<boolean>(resolve => (arrive = () => resolve(true))))
  const address = { setup: () => useFormCheck(() => Boolean(source.data), source), render: () => null }
  const { type, submit, done } = await open({ address })
  await type('异响')
  void submit()
  await flushPromises()
  expect(done).not.toHaveBeenCalled()
  arrive()
  await flushPromises()
  expect(done).toHaveBeenCalledOnce()
})

it('is not told of a lost answer when its session has ended instead', async () => {
  const { type, submit } = await open()
  await type('异响')
  // The answer ends the session, and with it the name of whoever has asked.
  vi.stubGlobal('fetch', async () => {
    useLoginStore().userInfo = {}
    return Response.json(refusal)
  })
  await submit()
  expect([...phone.sendings]).toEqual([])
})

it('is not sent for somebody who has left while the record was loaded once more', async () => {
  const load = vi.fn(async () => ({ text: '异响' }))
  const send = vi.fn(async () => {})
  const { page, submit, leave } = await open({ record: 7, load, options: { send } })
  stack.value = [page]
  let answer = () => {}
  load.mockReturnValueOnce(new Promise(resolve => (answer = () => resolve({ text: '异响' }))))
  const sending = submit()
  await flushPromises()
  stack.value = []
  leave()
  answer()
  await sending
  expect(send).not.toHaveBeenCalled()
})

const lost = Object.assign(new TransportError('timeout'), { mayBeDone: true })

it.each([
  ['begins anew', undefined, '', 0],
  ['finds what was not to be sent yet', undefined, '明天再报', 0],
  ['finds what was refused', new ApiError({ code: '1' }), '异响', 0],
  ['finds what may have arrived, and is asked', lost, '异响', 1],
])('lets who has left while it was sent, and comes back, wait until he %s', async (_, error, text, marks) => {
  let answer = () => {}
  const send = () =>
    new Promise<void>((resolve, reject) => (answer = () => (error ? reject(error) : resolve())))
  const takeOut = text && !error ? () => (first.fault.text = text) : undefined
  const first = await open({ options: { send, takeOut } })
  await first.type('异响')
  void first.submit()
  await flushPromises()
  first.leave()
  const { fault } = await open()
  const isWaiting = () => feedback.loadings.some(loading => loading.text.startsWith('正在提交'))
  expect([fault.text, isWaiting()]).toEqual(['', true])
  answer()
  await flushPromises()
  expect([fault.text, isWaiting(), phone.sendings.size]).toEqual([text, false, marks])
})
