import { inject, reactive, ref, watch, type Ref } from 'vue'
import { isSet } from '@/common/utils'
import { pageKey, useKept, type PageContext } from '@/runtime'

const confirmations = new WeakMap<PageContext, Ref<number>>()

/** Counts how often filters of this page were confirmed. Its lists watch that: the same words ask again, too. */
export function useConfirmations() {
  const context = inject(pageKey, undefined)
  const count = (context && confirmations.get(context)) ?? ref(0)
  if (context) confirmations.set(context, count)
  return count
}

export interface Filters<Values extends object> {
  /** What the person is choosing; a filter panel edits it in place. */
  readonly draft: Values
  /** What the list goes by. */
  readonly applied: Readonly<Values>
  /** Whether one of these fields narrows the list, or any field when none is named. */
  isNarrowed: (fields?: readonly string[]) => boolean
  /** Applies single values at once, as a switch or the order of the list does; the draft keeps the others. */
  set: (values: Partial<Values>) => void
  confirm: () => void
  cancel: () => void
  /** Empties these fields, or every field when none is named, also what the page was opened with. */
  reset: (fields?: readonly string[]) => void
}

/**
 * The filters of a list, for `SearchFilter` and `usePagedList({ searchParams: filters.applied })`. They live and end with
 * their page, which may be reloaded meanwhile; where it has several lists, each has a `name`.
 */
export function useFilters<Values extends object>(initial: Values, name = 'filters'): Filters<Values> {
  // As text, because the browser's history takes nothing reactive.
  const kept = useKept(name, '')
  const before: { applied?: Values; draft?: Values } = kept.value ? JSON.parse(kept.value) : {}
  const applied = reactive({ ...initial, ...before.applied }) as Values
  const draft = reactive({ ...initial, ...before.draft }) as Values
  watch([applied, draft], () => (kept.value = JSON.stringify({ applied, draft })), { deep: true })

  const set = (values: Partial<Values>) => {
    Object.assign(draft, values)
    Object.assign(applied, values)
  }
  const count = useConfirmations()
  function confirm() {
    Object.assign(applied, draft)
    count.value++
  }

  return {
    draft,
    applied,
    isNarrowed: (fields = Object.keys(applied)) =>
      fields.some(field => isSet(applied[field as keyof Values])),
    set,
    confirm,
    cancel: () => void Object.assign(draft, applied),
    reset(fields = Object.keys(draft)) {
      for (const field of fields as (keyof Values)[])
        draft[field] = (Array.isArray(draft[field]) ? [] : '') as Values[keyof Values]
      confirm()
    },
  }
}
