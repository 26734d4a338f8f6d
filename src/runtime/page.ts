import {
  computed,
  inject,
  onBeforeUnmount,
  onMounted,
  shallowRef,
  watch,
  type InjectionKey,
  type Ref,
} from 'vue'
import { keep, navigateBack, runHooks } from './pageStack'
import { toast } from './feedback'
import { addBackLayer } from './backLayers'
import { ignoreTaps } from './ignoreTaps'
import { letGoOn } from './work'
import { getPages, topPage, visiblePages, type Page, type PageHook } from './openPages'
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
  const { page, scrollTo } = context
  const isOnTop = () => topPage.value === page
  return {
    page,
    /** Also for a page that is covered: it stands there when it comes up again. */
    scrollTo,
    isVisible: computed(() => visiblePages.value.has(page)),
    /** Whether the person is still here: a page that has been left opens nothing. */
    isOnTop,
    /** Says that the work is done and goes back, unless the person has gone elsewhere meanwhile. */
    async leavePage(message?: string) {
      toast(message)
      await letGoOn(() => new Promise(resolve => setTimeout(resolve, readingTime)), page)
      if (isOnTop()) return void navigateBack()
      // Under another page it would still offer to do the work, and goes as soon as it comes up.
      page.hooks.show.add(navigateBack)
      // The page in view has come up before the work was done, and may show the old state.
      runHooks(topPage.value, 'show')
    },
  }
}

/** A message is noticed before the page changes. */
const readingTime = 500

/** What the page was opened with; a value that was not given is undefined. */
export const usePageQuery = <Query = PageQuery>() => usePage().page.query as Partial<Query>

/**
 * A ref for the state of a page that is still there after a reload, like the tab in view: `useKept('tab', 0)`. Phones
 * reload by themselves. It takes plain values; `useKeptValues` and `useForm` keep what a person enters.
 *
 * What holds only for something, as an open sheet for an unpaid bill, says so with `about`: see `useAbout`.
 */
export function useKept<Value>(name: string, initial: Value, about?: () => unknown) {
  const page = inject(pageKey, undefined)?.page
  const value = shallowRef((page?.kept?.[name] as Value | undefined) ?? initial)
  if (page) {
    // At once: the next moment may close the page.
    watch(value, now => keep(page, name, now), { flush: 'sync' })
    // What comes in the place of this component, on a page that stays, starts afresh.
    onBeforeUnmount(() => page.kept && name in page.kept && keep(page, name, undefined))
  }
  if (about) useAbout(name, about, () => (value.value = initial))
  return value
}

/**
 * Calls `forget` when what is kept turns out to be about something else, on this phone or while the app was closed.
 * `about` answers undefined as long as nobody knows.
 */
export function useAbout(name: string, about: () => unknown, forget: () => void) {
  const known = useKept<unknown>(`${name} is about`, undefined)
  watch(
    about,
    now => {
      if (now === undefined || now === known.value) return
      if (known.value !== undefined) forget()
      known.value = now
    },
    { immediate: true, flush: 'sync' },
  )
}

/**
 * Hears what the page at `path`, opened from here, answers. An answer that comes while this page is not there, as after
 * a reload, waits for it and for what had been entered.
 */
export function useAnswer<Answer>(
  path: string,
  take: (answer: Answer) => void,
  isMine: (answer: Answer) => boolean = () => true,
) {
  const { page } = usePage()
  const takers = page.takers.get(path) ?? new Set()
  page.takers.set(path, takers)
  async function takeNext() {
    await page.restored
    const answer = page.answers.get(path) as Answer
    if (!takers.has(takeNext) || !page.answers.has(path) || !isMine(answer)) return
    page.answers.delete(path)
    take(answer)
  }
  takers.add(takeNext)
  onMounted(takeNext)
  onBeforeUnmount(() => takers.delete(takeNext))
}

/** Hands the answer of `page` to the one below and goes back there, unless the person has gone back by himself. */
export function answerPage(page: Page, answer: unknown) {
  const [asking, top] = getPages().slice(-2)
  if (top !== page) return
  asking!.answers.set(page.path, answer)
  navigateBack()
  for (const take of asking!.takers.get(page.path) ?? []) take()
}

/**
 * Drops the taps of the moment in which something comes late and moves the rest of the page on; `layout` changes with it.
 * With `immediate` the component itself may be what comes.
 */
export function shieldMoves(layout: () => unknown, immediate = false) {
  const { isOnTop } = usePage()
  watch(layout, () => isOnTop() && ignoreTaps(), { immediate })
}

function useHook(hook: PageHook, run: () => void) {
  const { page } = usePage()
  page.hooks[hook].add(run)
  onBeforeUnmount(() => page.hooks[hook].delete(run))
}

/**
 * Runs whenever the page comes up, also for the first time and when the app returns to the foreground, and when somebody
 * pulls it down.
 */
export function onPageShow(run: () => void) {
  const { page } = usePage()
  useHook('show', run)
  // The page came up before its component was there to hear of it, and maybe with a dialog's page over it already.
  onMounted(() => visiblePages.value.has(page) && run())
}

/** Runs whenever another page covers this one or the app goes to the background. */
export const onPageHide = (run: () => void) => useHook('hide', run)

/** The same but for the pull: he has not been away. */
export function onPageReturn(run: () => void) {
  let isBack = true
  onPageHide(() => (isBack = true))
  onPageShow(() => {
    if (!isBack) return
    isBack = false
    run()
  })
  // Phones reload pages while nobody looks: he has yet to come back.
  onMounted(() => (isBack ||= document.hidden))
}

/** Runs when the page is scrolled close to its end. */
export const onReachBottom = (run: () => void) => useHook('reachBottom', run)

/** Makes the back button close what `show` opens over the page, or only ends unseen, instead of leaving the page. */
export function useBackLayer(show: Ref<boolean>, isSeen = true) {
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
      if (open) remove = addBackLayer(() => (show.value = false), page, isSeen)
    },
    { immediate: true, flush: 'sync' },
  )
  onBeforeUnmount(stop)
}
