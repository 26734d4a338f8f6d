import { watch } from 'vue'
import { debounce } from '@/common/utils'
import { useKept } from '@/runtime'

/**
 * Keeps what is entered, as the reason of a refusal, while the phone reloads the page. It goes with the page: what has
 * to outlive that belongs into the `values` of `useForm`.
 */
export function useKeptValues(name: string, values: object) {
  const kept = useKept(name, {})
  Object.assign(values, kept.value)
  watch(
    () => JSON.stringify(values),
    debounce((text: string) => (kept.value = JSON.parse(text) as object), 300),
  )
}
