import { flushPromises, mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { reactive, ref } from 'vue'
import { feedBack } from '@/common/api'
import { refusal, startTestBackend } from '@/common/testBackend'
import { feedback, pageKey, type Page } from '@/runtime'
import type { PageHook } from '@/runtime/openPages'
import { useLoginStore } from '@/store/modules/loginStore'
import PubForm from './PubForm.vue'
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

beforeEach(() => {
  phone.drafts.clear()
  phone.sendings.clear()
  startTestBackend({})
  useLoginStore().userInfo = { userId: 1 }
})
afterEach(() => void vi.useRealTimers())

interface Setting {
  record?: number
  fill?: (fault: { text: string; kinds: number[] }) => Promise<unknown>
  options?: Partial<Parameters<typeof useForm>[0]>
}

/** A page with a form in several parts, the way a person finds it. */
async function open({ record, fill, options }: Setting = {}) {
  const fault = reactive({ text: '', kinds: [] as number[] })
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
      components: { PubForm },
      setup() {
        form = useForm({
          key: ['fault', record],
          values: { fault, rows, voice },
          fill: fill && (() => fill(fault)),
          send: () => feedBack({ content: fault.text }),
          done,
          ...options,
        })
        return { fault, items: [{ type: 'input', prop: 'text', label: '描述', required: true }] }
      },
      template: '<PubForm :form="fault" :items="items" />',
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

/** Aborted by the phone's network, by a proxy or by whoever gives away the Wi-Fi. */
const answers = {
  'no network any more': () => Promise.reject(new TypeError('Failed to fetch')),
  'no answer in time': () => Promise.reject(new DOMException('', 'TimeoutError')),
  'a gateway that gives up': async () => new Response('', { status: 504 }),
  "a hot spot's page": async () => new Response('<html>请登录</html>'),
  "a hot spot's JSON": async () => Response.json({}),
  'a refusal': async () => Response.json(refusal),
  'an address that is not there': async () => new Response('', { status: 404 }),
}
const settled = ['a refusal', 'an address that is not there']

it.each(Object.entries(answers))(
  'after %s asks before it sends again, unless that was an answer',
  async (name, give) => {
    const send = vi.fn(give)
    vi.stubGlobal('fetch', send)
    const first = await open()
    await first.type('异响')
    await first.submit()
    expect([send.mock.calls.length, first.done.mock.calls.length]).toEqual([1, 0])

    // Also on the same page, whatever was changed meanwhile.
    await first.type('异响，漏油')
    if (!settled.includes(name)) {
      void first.submit()
      await flushPromises()
      await answer(false)
      expect(send).toHaveBeenCalledOnce()
    }
    first.leave()

    vi.stubGlobal('fetch', async () => Response.json({ code: '000000' }))
    const second = await open()
    expect(second.fault.text).toBe('异响，漏油')
    void second.submit()
    await flushPromises()
    if (!settled.includes(name)) await answer(true)
    expect(second.done).toHaveBeenCalledOnce()
    expect([phone.drafts.size, phone.sendings.size]).toEqual([0, 0])
  },
)
