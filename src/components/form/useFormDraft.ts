import { provide, reactive, type InjectionKey } from 'vue'
import type { PickedMedia } from '@/components/media/useMediaTiles'
import { dropDraft } from '@/platform/drafts'
import { reopenPage, showModal, toast, usePage } from '@/runtime'
import { draftKeyOf, useDraft } from './useDraft'

type Values = Record<string, unknown>

const isObject = (value: unknown): value is Values => typeof value === 'object' && value !== null

/** Writes into the objects and lists that are there, since the page may hold parts of its form by themselves. */
function lay(draft: Values, form: Values) {
  for (const [name, value] of Object.entries(draft)) {
    const present = form[name]
    if (Array.isArray(present) && Array.isArray(value)) present.splice(0, present.length, ...value)
    else if (isObject(present) && isObject(value)) lay(value, present)
    else form[name] = value
  }
}

/** By field, the picked files that are still on their way into the form. */
export const unsentKey: InjectionKey<Record<string, readonly PickedMedia[] | undefined>> = Symbol('unsent')

/**
 * Keeps what is entered into a form until it has been sent or given up, however often the phone closes the app
 * meanwhile. The draft belongs to the person and to what the page was opened with.
 *
 * `form` holds everything that was entered, the names of what was chosen and the addresses of files included; several
 * models go in as `{ device, fault, voicePath }`. `fill` loads what the form opens with; a draft comes in its place.
 */
export function useFormDraft(form: object, fill?: () => Promise<unknown>) {
  const { page } = usePage()
  const unsent = reactive({})
  provide(unsentKey, unsent)
  const values = reactive({ form, unsent })
  let untouched = JSON.stringify(values)
  const settle = () => (untouched = JSON.stringify(values))

  const key = draftKeyOf(page.url, JSON.stringify(page.record))
  useDraft(
    key,
    () => (JSON.stringify(values) === untouched ? undefined : values),
    async draft => {
      if (draft) {
        lay(draft, values)
        toast('已恢复上次填写的内容')
        page.barButton = { text: '重填', onClick: startAfresh }
      } else if (fill) {
        await fill().catch(console.error)
        settle()
      }
    },
  )

  /** To be called when the form has been sent. */
  function drop() {
    settle()
    dropDraft(key)
  }

  async function startAfresh() {
    const { confirm } = await showModal({
      title: '重新填写',
      content: '已填写的内容将被清空',
      confirmText: '清空',
      danger: true,
    })
    if (!confirm) return
    drop()
    reopenPage()
  }

  return { drop }
}
