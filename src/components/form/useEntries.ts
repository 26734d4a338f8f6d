import { reactive, ref } from 'vue'
import { usePageData } from '@/components/list/usePageData'
import { dropDraft } from '@/platform/drafts'
import { useDraft } from './useDraft'

type Values = Record<string, unknown>

interface Draft {
  form: Values
  unsent: Values
  /** It holds everything that the form opens with. */
  isOpen: boolean
}

const isObject = (value: unknown): value is Values => typeof value === 'object' && value !== null

/**
 * Writes what differs from `initial` into the objects and lists that are there, since the page may hold parts of its
 * form by themselves.
 */
function lay(draft: Values, form: Values, initial: Values) {
  for (const [name, value] of Object.entries(draft)) {
    const [present, former] = [form[name], initial[name]]
    if (JSON.stringify(value) === JSON.stringify(former)) continue
    if (Array.isArray(present) && Array.isArray(value)) present.splice(0, present.length, ...value)
    else if (isObject(present) && isObject(value)) lay(value, present, isObject(former) ? former : {})
    else form[name] = value
  }
}

/**
 * Keeps what is entered into a form until it has been sent or given up, however often the phone closes the app
 * meanwhile. What `fill` loads is no entry; entries that were made before come on top of it.
 */
export function useEntries(
  key: string,
  form: object | undefined,
  fill?: () => Promise<unknown>,
  onRestored?: () => void,
) {
  const unsent = reactive({})
  const values = reactive({ form: form as Values, unsent })
  const snapshot = () => JSON.stringify(values)
  const initial = snapshot()
  let untouched = initial

  const touches = ref(0)
  const loads = ref(0)

  /** Loads something into the form. The person may write meanwhile: from then on all of it counts as entered. */
  async function load(work: () => Promise<unknown>) {
    const before = snapshot() === untouched ? touches.value : undefined
    loads.value++
    try {
      await work()
      if (touches.value === before) untouched = snapshot()
    } finally {
      loads.value--
    }
  }

  let draft: Draft | undefined
  const opening = usePageData(async () => {
    if (fill && !draft?.isOpen) await load(fill)
    if (draft) {
      const { isOpen: _, ...entered } = draft
      lay(entered, values, JSON.parse(initial) as Values)
      draft = undefined
      onRestored?.()
    }
    return true
  })

  useDraft<Draft>(
    key,
    () => {
      const isEntered = loads.value ? touches.value > 0 : snapshot() !== untouched
      return isEntered ? { ...values, isOpen: !loads.value && opening.phase === 'loaded' } : undefined
    },
    found => {
      draft = found
      return opening.reload()
    },
  )

  function drop() {
    untouched = snapshot()
    dropDraft(key)
  }

  return { opening, load, drop, unsent, touch: () => void touches.value++ }
}
