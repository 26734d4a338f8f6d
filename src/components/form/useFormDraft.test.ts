import { mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { reactive, ref } from 'vue'
import { feedback, pageKey, type Page } from '@/runtime'
import { useLoginStore } from '@/store/modules/loginStore'
import { useFormDraft } from './useFormDraft'

const drafts = vi.hoisted(() => new Map<string, string>())
vi.mock('@/platform/drafts', () => ({
  loadDraft: async (key: string) => drafts.has(key) && JSON.parse(drafts.get(key)!),
  saveDraft: (key: string, value: unknown) => drafts.set(key, JSON.stringify(value)),
  dropDraft: (key: string) => drafts.delete(key),
}))

beforeEach(() => {
  drafts.clear()
  setActivePinia(createPinia())
  useLoginStore().userInfo = { userId: 1 }
  vi.useFakeTimers()
})
afterEach(() => void vi.useRealTimers())

const pause = () => vi.advanceTimersByTimeAsync(300)

/** A page with a form in three parts, the way a person finds it. */
async function open(url: string, fill?: (fault: { text: string }) => Promise<void>) {
  const fault = reactive({ text: '', kinds: [] as number[] })
  const rows = reactive([{ name: '' }])
  const voice = ref('')
  const page = { url } as Page
  let draft!: ReturnType<typeof useFormDraft>
  const view = mount(
    {
      setup: () => void (draft = useFormDraft({ fault, rows, voice }, fill && (() => fill(fault)))),
      render: () => null,
    },
    { global: { provide: { [pageKey as symbol]: { page } } } },
  )
  await page.restored
  return { fault, rows, voice, page, draft, leave: () => view.unmount() }
}

it('brings back everything that was entered, to the same person and the same opening', async () => {
  const entered = await open('/repair?id=1')
  entered.fault.text = '异响'
  entered.fault.kinds.push(11)
  entered.rows.push({ name: '主轴' })
  entered.voice.value = 'blob:1'
  await pause()
  entered.leave()

  const { fault, rows, voice, page } = await open('/repair?id=1')
  expect([fault, rows, voice.value]).toEqual([
    { text: '异响', kinds: [11] },
    [{ name: '' }, { name: '主轴' }],
    'blob:1',
  ])
  expect([feedback.toast?.text, page.barButton?.text]).toEqual(['已恢复上次填写的内容', '重填'])

  expect((await open('/repair?id=2')).fault.text).toBe('')
  useLoginStore().userInfo = { userId: 2 }
  expect((await open('/repair?id=1')).fault.text).toBe('')
})

it('forgets what has been sent, however late the last letter came', async () => {
  const { fault, draft, leave } = await open('/repair')
  fault.text = '异'
  await pause()
  fault.text = '异响'
  draft.drop()
  await pause()
  expect(drafts.size).toBe(0)
  fault.text = '漏油'
  leave()
  await pause()
  expect(drafts.size).toBe(0)
})

it('loads what the form opens with, unless the person has been there before', async () => {
  const load = vi.fn(async (fault: { text: string }) => void (fault.text = '来自单据'))
  const first = await open('/repair?id=1', load)
  await pause()
  expect([first.fault.text, drafts.size]).toEqual(['来自单据', 0])
  first.fault.text += '，漏油'
  await pause()
  expect((await open('/repair?id=1', load)).fault.text).toBe('来自单据，漏油')
  expect(load).toHaveBeenCalledOnce()
})
