import { watch } from 'vue'
import { useAbout, useKept } from '@/runtime'

/**
 * Keeps what is entered, as the reason of a refusal, while the phone reloads the page. It goes with the page: what has
 * to outlive that belongs into the `values` of `useForm`. Words that were meant for one thing alone, as for one step of
 * an approval, say so with `about`; for the next one the fields are empty.
 */
export function useKeptValues(name: string, values: object, about?: () => unknown) {
  const blank = JSON.stringify(values)
  const kept = useKept(name, blank)
  Object.assign(values, JSON.parse(kept.value))
  // At once: a browser keeps nothing any more after it has begun to reload the page, or the session has ended.
  watch(
    () => JSON.stringify(values),
    text => (kept.value = text),
    { flush: 'sync' },
  )
  if (!about) return
  useAbout(name, about, () => {
    const empty = Object.fromEntries(Object.keys(values).map(field => [field, undefined]))
    Object.assign(values, empty, JSON.parse(blank))
  })
}
