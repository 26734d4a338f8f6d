import { inject, onScopeDispose, watch } from 'vue'
import { debounce } from '@/common/utils'
import { pageKey, useAbout, useKept } from '@/runtime'

/**
 * Keeps what is entered, as the reason of a refusal, while the phone reloads the page. It goes with the page: what has
 * to outlive that belongs into the `values` of `useForm`. Words that were meant for one thing alone, as for one step of
 * an approval, say so with `about`; for the next one the fields are empty.
 */
export function useKeptValues(name: string, values: object, about?: () => unknown) {
  const blank = JSON.stringify(values)
  const kept = useKept(name, blank)
  Object.assign(values, JSON.parse(kept.value))
  const save = () => void (kept.value = JSON.stringify(values))
  watch(() => JSON.stringify(values), debounce(save, 300))
  // The phone may close the app before that.
  const hooks = inject(pageKey, undefined)?.page.hooks.hide
  hooks?.add(save)
  onScopeDispose(() => hooks?.delete(save))
  if (!about) return
  useAbout(name, about, () => {
    const empty = Object.fromEntries(Object.keys(values).map(field => [field, undefined]))
    Object.assign(values, empty, JSON.parse(blank))
    kept.value = blank
  })
}
