import { onBeforeUnmount, toValue, type MaybeRefOrGetter } from 'vue'
import { onPageHide, onPageShow } from '@/runtime'

/**
 * Asks again and again as long as the person sees the page: at once when it comes up, and then `interval` milliseconds
 * after each answer, so that a slow line is asked less often.
 */
export function usePolling(ask: () => Promise<unknown>, interval: MaybeRefOrGetter<number>) {
  let timer: ReturnType<typeof setTimeout> | undefined
  let latest = 0

  async function poll() {
    clearTimeout(timer)
    const thisOne = ++latest
    await ask()
    if (thisOne === latest) timer = setTimeout(poll, toValue(interval))
  }
  function stop() {
    latest++
    clearTimeout(timer)
  }

  onPageShow(() => void poll())
  onPageHide(stop)
  onBeforeUnmount(stop)
}
