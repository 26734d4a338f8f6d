import { nextTick, onBeforeUnmount, onMounted, ref, watch, type Ref } from 'vue'
import type { Page } from './openPages'
import { keepPlace, runHooks } from './pageStack'

/** A screen reader clicks without a touch. */
const touches = ['pointerdown', 'wheel', 'keydown', 'input', 'click']

/** How far a page is scrolled, also when it comes up again, and after a reload. */
export function usePageScroll(
  page: Page,
  scroller: Readonly<Ref<HTMLElement | null>>,
  isVisible: () => boolean,
) {
  const isScrolled = ref(false)
  let nearEnd = false

  function onScroll() {
    if (!isVisible()) return
    const { scrollTop: top, clientHeight, scrollHeight } = scroller.value!
    if (!isReturning.value) keepPlace(page, top)
    isScrolled.value = top > 8
    const close = scrollHeight - top - clientHeight < 50
    if (close && !nearEnd) runHooks(page, 'reachBottom')
    nearEnd = close
  }

  function scrollTo(top: number) {
    if (isReturning.value) return
    keepPlace(page, top)
    scroller.value?.scrollTo({ top, behavior: 'smooth' })
  }

  const returnToPlace = () => scroller.value?.scrollTo({ top: page.top })

  watch(isVisible, async shown => {
    // The browser drops the scroll position of a hidden page. It isn't read before it is set: that would force another
    // layout.
    if (!shown || !page.top) return
    await nextTick()
    returnToPlace()
  })

  /**
   * After a reload the content comes bit by bit. Until somebody touches the page it stands where he had left it, as far as
   * it reaches already.
   */
  const isReturning = ref(Boolean(page.top))
  const growth = new MutationObserver(() => isVisible() && returnToPlace())

  function stopReturning() {
    isReturning.value = false
    growth.disconnect()
    for (const touch of touches) removeEventListener(touch, onTouch, true)
  }
  function onTouch() {
    if (!isVisible()) return
    stopReturning()
    // The content may never have reached as far as before.
    keepPlace(page, scroller.value!.scrollTop)
  }

  onMounted(() => {
    if (!isReturning.value) return
    growth.observe(scroller.value!, { childList: true, subtree: true })
    for (const touch of touches) addEventListener(touch, onTouch, true)
  })
  onBeforeUnmount(stopReturning)

  return { isScrolled, isReturning, onScroll, scrollTo }
}
