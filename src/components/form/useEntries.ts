import { onScopeDispose, reactive, ref, shallowRef } from 'vue'
import { useFixedData } from '@/components/list/usePageData'
import { dropDraft, saveDraft } from '@/platform/drafts'
import { bringBack } from './bringBack'
import { useDraft } from './useDraft'

type Values = Record<string, unknown>

interface Draft {
  form: Values
  unsent: Values
  /** What the person found when he began. */
  opened?: Values
  /** `fill` had finished: the draft has all that the form opens with. */
  isOpen: boolean
}

interface Options {
  /** Loads what something new opens with. */
  fill?: () => Promise<unknown>
  /** Loads the stored record that the form changes; the answer puts it into the form. */
  record?: () => Promise<() => unknown>
  /** Others may have changed meanwhile what the form changes. */
  isChange: () => boolean
  onRestored: () => void
}

/**
 * Keeps what is entered into a form until it has been sent or given up, however often the phone closes the app
 * meanwhile. What the form opens with is no entry; entries that were made before come on top of it.
 */
export function useEntries(
  key: string,
  form: object | undefined,
  { fill, record, isChange, onRestored }: Options,
) {
  const unsent = reactive({})
  const values = reactive({ form: form as Values, unsent })
  const snapshot = () => JSON.stringify(values)
  const formOf = (text: string) => (JSON.parse(text) as typeof values).form
  const initial = snapshot()
  let untouched = initial

  const touches = ref(0)
  const loads = ref(0)
  /** When the loading began; undefined if something had been entered before. */
  let touchesBefore: number | undefined

  /** Loads something into the form. The person may write meanwhile: from then on all of it counts as entered. */
  async function load(work: () => Promise<unknown>) {
    if (!loads.value) touchesBefore = snapshot() === untouched ? touches.value : undefined
    loads.value++
    try {
      await work()
      if (touches.value === touchesBefore) untouched = snapshot()
    } finally {
      loads.value--
    }
  }

  /** A stored draft, until the form is filled and takes it. */
  const waiting = shallowRef<Draft>()
  let release = () => {}
  // The page waits for its drafts, but not for that of a form that has gone.
  onScopeDispose(() => release())

  function restore({ form: entered, unsent: files, opened }: Draft, isWhole: boolean) {
    bringBack(entered, (!isWhole && opened) || formOf(initial), values.form, isChange())
    Object.assign(unsent, files)
    if (snapshot() !== untouched) onRestored()
  }

  const opening = useFixedData(
    async () => {
      const draft = waiting.value
      let isWhole = false
      const bring = record ? async () => (await record())() : fill
      if (bring)
        await load(bring).catch(error => {
          // The draft of something new has all that the form opens with, as it was then.
          if (!draft?.isOpen || isChange()) throw error
          isWhole = true
        })
      if (draft) restore(draft, isWhole)
      waiting.value = undefined
      release()
      return true
    },
    { waits: true },
  )

  const toDraft = (): Draft => ({
    ...values,
    opened: formOf(untouched),
    isOpen: !loads.value && opening.phase === 'loaded',
  })

  // What isn't kept has no draft to wait for.
  if (!form) void opening.reload()
  else
    useDraft<Draft>(
      key,
      () => {
        if (waiting.value) return waiting.value
        const isEntered = loads.value ? touches.value !== touchesBefore : snapshot() !== untouched
        return isEntered ? toDraft() : undefined
      },
      found => {
        waiting.value = found
        // Until then the page holds back what a picker has answered: that comes on top of both.
        const restored = new Promise<void>(resolve => (release = resolve))
        void opening.reload()
        return restored
      },
    )

  /** Puts what the person has changed on top of the record as it is today. */
  async function renew() {
    if (!record) return
    const put = await record()
    // He may have gone on writing until now.
    const [opened, entered] = [untouched, formOf(snapshot())]
    put()
    untouched = snapshot()
    bringBack(entered, formOf(opened), values.form, false)
  }

  /** It has been sent or given up, but for what `takeOut` leaves: that waits for the person also where he has left. */
  function drop(takeOut?: () => unknown) {
    takeOut?.()
    untouched = takeOut ? initial : snapshot()
    if (snapshot() === untouched) dropDraft(key)
    else saveDraft(key, toDraft())
  }

  return {
    opening,
    load,
    renew,
    drop,
    unsent,
    touch: () => void touches.value++,
  }
}
