import { reactive, watch } from 'vue'
import { isSet } from '@/common/utils'
import { useKept } from '@/runtime'

/** Among the applied filters, unseen by the backend: how often they were confirmed. The same words ask again. */
export const confirmations = Symbol('confirmations')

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
  const start = { ...initial, ...(kept.value && JSON.parse(kept.value)) }
  const draft = reactive({ ...start }) as Values
  const applied = reactive({ ...start }) as Values
  watch(applied, values => (kept.value = JSON.stringify(values)), { deep: true })

  const set = (values: Partial<Values>) => {
    Object.assign(draft, values)
    Object.assign(applied, values)
  }
  let count = 0
  const confirm = () => void Object.assign(applied, draft, { [confirmations]: ++count })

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
