import { watch, type Ref } from 'vue'
import { scrollParent } from './scrollParent'

/**
 * Asks for more when `end`, which stands below a list, comes near the screen. The observer tells only of changes: each
 * stretch of the list has an end of its own.
 */
export const useListEnd = (end: Readonly<Ref<HTMLElement | null>>, more: () => void) =>
  watch(end, (element, _, onCleanup) => {
    if (!element) return
    const observer = new IntersectionObserver(entries => entries.at(-1)!.isIntersecting && more(), {
      root: scrollParent(element),
      rootMargin: '600px',
    })
    observer.observe(element)
    onCleanup(() => observer.disconnect())
  })
