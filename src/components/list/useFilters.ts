import { reactive } from 'vue'

export interface Filters<Values extends object> {
  /** What the person is choosing; a filter panel edits it in place. */
  readonly draft: Values
  /** What the list goes by. */
  readonly applied: Values
  /** Whether one of these fields narrows the list, or any field when none is named. */
  isNarrowed: (fields?: readonly string[]) => boolean
  confirm: () => void
  cancel: () => void
  /** Empties every field, also those that the page was opened with. */
  reset: () => void
}

const isSet = (value: unknown) => (Array.isArray(value) ? value.length > 0 : value === 0 || Boolean(value))

/**
 * The filters of a list, for `SearchFilter` and `usePagedList({ searchParams: filters.applied })`. They live and end with
 * their page.
 */
export function useFilters<Values extends object>(initial: Values): Filters<Values> {
  const draft = reactive({ ...initial }) as Values
  const applied = reactive({ ...initial }) as Values

  const confirm = () => void Object.assign(applied, draft)

  return {
    draft,
    applied,
    isNarrowed: (fields = Object.keys(applied)) =>
      fields.some(field => isSet(applied[field as keyof Values])),
    confirm,
    cancel: () => void Object.assign(draft, applied),
    reset() {
      for (const [field, value] of Object.entries(draft))
        draft[field as keyof Values] = (Array.isArray(value) ? [] : '') as Values[keyof Values]
      confirm()
    },
  }
}
