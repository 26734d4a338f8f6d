import { onBeforeUnmount, onMounted, watch, type Ref } from 'vue'
import { ignoreTaps } from '@/runtime'

/** Keeps the chosen child of a scrolling strip in its middle, as far as the strip allows. */
export function useCentred(strip: Readonly<Ref<HTMLElement | null>>, index: () => number) {
  function centre(behavior: ScrollBehavior) {
    const area = strip.value
    const child = area?.children[index()] as HTMLElement | undefined
    if (!area || !child) return
    area.scrollTo({
      left: child.offsetLeft - (area.clientWidth - child.offsetWidth) / 2,
      top: child.offsetTop - (area.clientHeight - child.offsetHeight) / 2,
      behavior,
    })
    const isLonger = area.scrollWidth > area.clientWidth || area.scrollHeight > area.clientHeight
    // The others move under the thumb.
    if (behavior === 'smooth' && isLonger) ignoreTaps()
  }
  // While its page is hidden, as before it first shows, the strip has no size and forgets where it was.
  const observer = new ResizeObserver(() => centre('instant'))
  onMounted(() => observer.observe(strip.value!))
  onBeforeUnmount(() => observer.disconnect())
  watch(index, () => centre('smooth'), { flush: 'post' })
}
