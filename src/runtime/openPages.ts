import { computed, shallowRef, type Component } from 'vue'
import type { PageEntry, PageQuery } from './types'

/* Which pages are open. Only `pageStack` changes that; everything that belongs to a page may read it here. */

/** What a history entry remembers of a page. */
export interface PageRecord {
  id: string
  url: string
  /** What the page was handed beside its address. */
  record?: unknown
  /** What the page keeps through a reload, by name. */
  kept?: Record<string, unknown>
  /** How far it is scrolled. */
  top?: number
}

export interface BarButton {
  text?: string
  icon?: Component
  /** Without it the text only says something. */
  onClick?: () => void
}

export type PageHook = 'show' | 'hide' | 'reachBottom'

export interface Page extends PageRecord {
  /** Path with a leading slash. */
  path: string
  query: PageQuery
  entry: PageEntry
  isTab: boolean
  title: string
  barButton?: BarButton
  hooks: Record<PageHook, Set<() => void>>
  /** What the pages opened from this one have answered, until somebody here takes it. */
  answers: Map<string, unknown>
  takers: Map<string, Set<() => unknown>>
  /** Settles when what was entered before a reload is back: an answer comes after it. */
  restored?: Promise<unknown>
  /** Has just been opened over another page, and slides in. */
  isNew?: boolean
}

export const stack = shallowRef<readonly Page[]>([])
/** Tab pages stay alive behind each other until the stack is replaced. */
export const tabs = shallowRef<readonly Page[]>([])

export const topPage = computed(() => stack.value.at(-1))

/**
 * What was kept on pages that the end of a session has closed. Whoever opens such a page again finds it as he had left it;
 * the session sees to it that he is the same person.
 */
export const leftPages = shallowRef<readonly Pick<PageRecord, 'url' | 'record' | 'kept'>[]>([])

/** Every page that is alive, in an order that never moves one in the document. */
export const livePages = computed(() => [...tabs.value, ...stack.value.filter(page => !page.isTab)])

/** The top page, and the pages that show through it. */
export const visiblePages = computed(() => {
  const pages = stack.value
  const first = pages.findLastIndex(page => !page.entry.overlay)
  return new Set(pages.slice(Math.max(first, 0)))
})

/** The open pages, the top one last. */
export const getPages = () => stack.value

/**
 * Tells later whether the person is still where he was: `const isHere = markPage()`, and after the answer
 * `if (isHere()) openPage(…)`. A page that has been left opens nothing.
 */
export function markPage() {
  const page = topPage.value
  return () => topPage.value === page
}
