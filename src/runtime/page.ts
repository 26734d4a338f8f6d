import { computed, inject, onBeforeUnmount, onMounted, watch, type InjectionKey, type Ref } from 'vue'
import { addBackLayer } from './backLayers'
import { topPage, visiblePages, type Page, type PageHook } from './pageStack'
import type { PageQuery } from './types'

export interface PageContext {
  page: Page
  /** The element that scrolls the page's content. */
  scroller: () => HTMLElement | undefined
  scrollTo: (top: number) => void
}

export const pageKey: InjectionKey<PageContext> = Symbol('page')

/** The page that a component stands in. Its `title` and `barButton` may be set at any time. */
export function usePage() {
  const context = inject(pageKey)
  if (!context) throw new Error('usePage() needs a page around it')
  return {
    page: context.page,
    /** Also for a page that is covered: it stands there when it comes up again. */
    scrollTo: context.scrollTo,
    isVisible: computed(() => visiblePages.value.has(context.page)),
  }
}

/** What the page was opened with; a value that was not given is undefined. */
export const usePageQuery = <Query = PageQuery>() => usePage().page.query as Partial<Query>

function useHook(hook: PageHook, run: () => void) {
  const { page } = usePage()
  page.hooks[hook].add(run)
  onBeforeUnmount(() => page.hooks[hook].delete(run))
}

/** Runs whenever the page comes up, also for the first time and when the app returns to the foreground. */
export function onPageShow(run: () => void) {
  const { page } = usePage()
  useHook('show', run)
  // The page came up before its component was there to hear of it.
  onMounted(() => topPage.value === page && run())
}

/** Runs whenever another page covers this one or the app goes to the background. */
export const onPageHide = (run: () => void) => useHook('hide', run)

/** Runs when the user goes back from the page, while the page below can still be called. It can't hold the page. */
export const onPageLeave = (run: () => void) => useHook('leave', run)

/** Runs when the page is scrolled close to its end. */
export const onReachBottom = (run: () => void) => useHook('reachBottom', run)

/** Makes the back button close what `show` opens over the page instead of leaving the page. */
export function useBackLayer(show: Ref<boolean>) {
  const page = inject(pageKey, undefined)?.page
  let remove: (() => void) | undefined
  const stop = () => {
    remove?.()
    remove = undefined
  }
  watch(
    show,
    open => {
      stop()
      if (open) remove = addBackLayer(() => (show.value = false), page)
    },
    { immediate: true, flush: 'sync' },
  )
  onBeforeUnmount(stop)
}
