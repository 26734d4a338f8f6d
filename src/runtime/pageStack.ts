import { shallowReactive } from 'vue'
import { closeTopLayer, isCovered, onLayerOpen } from './backLayers'
import { openHistory, travel, write, type Entry } from './browserHistory'
import { toast } from './feedback'
import {
  leftPages,
  livePages,
  stack,
  tabs,
  topPage,
  type Page,
  type PageHook,
  type PageRecord,
} from './openPages'
import type { PageEntry, PageQuery } from './types'

/*
 * The pages that lie over each other. The stack in memory leads; the browser's history follows it with one entry for
 * each page, which holds the whole stack below it. So the browser's back button, a reload and `navigateBack` all lead
 * to the same pages.
 */

export interface Target {
  path: string
  fullPath: string
}

/** Decides before a page opens: false drops the navigation, an address replaces the whole stack by that page. */
export type Guard = (to: Target, from?: Target) => string | false | undefined

interface Configuration {
  pages: readonly PageEntry[]
  tabPages: readonly string[]
  guard: Guard
}

let entries = new Map<string, PageEntry>()
let tabPaths = new Set<string>()
let guard: Guard = () => undefined

function decode(text: string) {
  try {
    return decodeURIComponent(text)
  } catch {
    return text
  }
}

function parse(url: string): Target & { query: PageQuery } {
  const [path = '', ...search] = url.split('?')
  const query: PageQuery = {}
  for (const pair of search.join('?').split('&')) {
    const [name, ...value] = pair.split('=')
    if (name) query[decode(name)] = decode(value.join('='))
  }
  return { path: `/${path.replace(/^\/+/, '')}`, fullPath: url, query }
}

function createPage({ id, url, record, kept, top }: PageRecord): Page | undefined {
  const { path, query } = parse(url)
  const entry = entries.get(path)
  if (!entry) return undefined
  return shallowReactive<Page>({
    id,
    url,
    record,
    kept,
    top,
    path,
    query,
    entry,
    isTab: tabPaths.has(path),
    title: entry.title ?? '',
    hooks: { show: new Set(), hide: new Set(), reachBottom: new Set() },
    answers: new Map(),
    takers: new Map(),
  })
}

export function runHooks(page: Page | undefined, hook: PageHook) {
  for (const run of page?.hooks[hook] ?? []) {
    try {
      run()
    } catch (error) {
      // The user gets where he wants to go, whatever fails on the way.
      console.error(error)
    }
  }
}

/**
 * Makes `pages` the stack and tells the pages that come up or go away. The history follows before that, since they may
 * open further pages.
 */
function show(pages: Page[], keepTabs: boolean, followInHistory?: () => void) {
  const before = topPage.value
  const kept = keepTabs ? tabs.value : []
  const added = pages.filter(page => page.isTab && !kept.includes(page))
  tabs.value = [...kept, ...added]
  stack.value = pages
  followInHistory?.()
  if (before === topPage.value) return
  runHooks(before, 'hide')
  runHooks(topPage.value, 'show')
}

const records = (): PageRecord[] =>
  stack.value.map(({ id, url, record, kept, top }) => ({ id, url, record, kept, top }))

/**
 * Identifies the stack from one relaunch to the next. The browser's history still has entries of pages that a relaunch has
 * closed for good: forward of the present ones and, when not all steps could be taken back, behind them.
 */
let life = ''
const lifeKey = 'pageStack.life'

function startLife() {
  life = newId()
  try {
    sessionStorage.setItem(lifeKey, life)
  } catch {
    // Where the browser forbids it, a reload leads to the top page alone.
  }
}

function findLife() {
  try {
    return sessionStorage.getItem(lifeKey) ?? ''
  } catch {
    return ''
  }
}

/** Has the history follow the stack. */
function remember(how: 'pushState' | 'replaceState') {
  const pages = records()
  write(how, { pages, life }, pages.at(-1)!.url)
}

/*
 * Safari takes a hundred changes in thirty seconds and refuses more, be it the one that opens a page. So the first
 * few are written at once, for the phone may reload the page at any moment, and then two a second.
 */
const changeInterval = 500
const changesAtOnce = 10
let busyUntil = 0
let keepTimer: ReturnType<typeof setTimeout> | undefined

function keepNow() {
  clearTimeout(keepTimer)
  keepTimer = undefined
  busyUntil = Math.max(busyUntil, Date.now()) + changeInterval
  remember('replaceState')
}

/** The entry of a page further down is written anew when it comes up and changes again. */
function keepSoon(page: Page, delay = 0) {
  if (page !== topPage.value) return
  clearTimeout(keepTimer)
  const pause = Math.max(delay, busyUntil - Date.now() - changesAtOnce * changeInterval)
  if (pause > 0) keepTimer = setTimeout(keepNow, pause)
  else keepNow()
}

/** Keeps a plain value of the page through a reload. */
export function keep(page: Page, name: string, value: unknown) {
  page.kept = { ...page.kept, [name]: value }
  keepSoon(page)
}

/** Keeps how far the page is scrolled, once it stands still. */
export function keepPlace(page: Page, top: number) {
  if (page.top === top) return
  page.top = top
  keepSoon(page, 300)
}

let hasFloor = false

function layFloor() {
  if (hasFloor || stack.value.length !== 1) return
  hasFloor = true
  write('replaceState', { pages: records(), life, isFloor: true })
  remember('pushState')
}

/** The browser has gone to another entry, so many `steps` forward. */
function onTravel({ pages, life: itsLife, isFloor }: Entry, steps: number) {
  const isLast = stack.value.length === 1
  if (isFloor && isLast && isCovered(topPage.value)) {
    // First back to the page's own entry: what closes may keep something there.
    travel(1)
    closeTopLayer(topPage.value)
    return
  }
  // There may be nowhere to leave to. The page then stands on its floor, and the next layer lays another.
  if (isFloor) hasFloor = false
  if (isFloor && isLast) return history.back()
  if (!pages) {
    // An address typed by hand: the browser has added an entry of its own, which gives way to ours.
    const address = currentAddress()
    travel(-1)
    open('push', address)
    return
  }
  const isBelow = pages.length < stack.value.length
  // The browser has left the page's entry and returns to it. A new entry in its place would make Chrome take the
  // next step back for the wish to leave the app.
  if (itsLife === life) {
    if (isBelow && isCovered(topPage.value)) {
      travel(-steps)
      closeTopLayer(topPage.value)
    } else {
      restore(pages)
      // Two steps at once lead past the page's own entry.
      if (isFloor && isCovered(topPage.value)) layFloor()
    }
  } else if (steps > 0) travel(-steps)
  else remember('replaceState')
}

const currentAddress = () => location.hash.slice(1)

/** Brings back a remembered stack, with the pages that are still alive. */
function restore(remembered: PageRecord[], followInHistory?: () => void) {
  const alive = new Map(livePages.value.map(page => [page.id, page]))
  const pages = remembered.flatMap(record => alive.get(record.id) ?? createPage(record) ?? [])
  if (pages.length) show(pages, true, followInHistory)
}

const namesId = (name: string) => /id/i.test(name)

/** Whether two addresses lead to the same. Those of one record may differ beside its ids, as in the tab to open. */
function areAlike(one: string, other: string) {
  const [{ path, query }, { path: otherPath, query: otherQuery }] = [parse(one), parse(other)]
  const names = Object.keys({ ...query, ...otherQuery })
  const hasId = names.some(name => namesId(name) && query[name])
  const isLeftOut = (name: string) => hasId && !namesId(name) && !(query[name] && otherQuery[name])
  return path === otherPath && names.every(name => query[name] === otherQuery[name] || isLeftOut(name))
}

/** What was kept on the same page before the end of a session closed it. */
function takeLeft(url: string, record: unknown) {
  const isMeant = (page: Omit<PageRecord, 'id'>) =>
    areAlike(page.url, url) && JSON.stringify(page.record) === JSON.stringify(record)
  const left = leftPages.value.find(isMeant)
  // It may have been left before, and what was begun then is older.
  if (left) leftPages.value = leftPages.value.filter(page => !isMeant(page))
  return left?.kept
}

type Opening = 'push' | 'replace' | 'relaunch' | 'tab'

let nextId = 1
const newId = () => `${Date.now().toString(36)}.${nextId++}`

function open(how: Opening, url: string, record?: unknown): boolean {
  // A "#" can only be part of a value here; unescaped it would end the address.
  const address = url.replaceAll('#', '%23')
  const to = parse(address)
  if (!entries.has(to.path)) {
    toast('页面不存在')
    return false
  }
  const top = topPage.value
  const decision = guard(to, top && { path: top.path, fullPath: top.url })
  if (decision === false) return false
  if (typeof decision === 'string') return open('relaunch', decision)

  const isTab = tabPaths.has(to.path)
  if (isTab && how !== 'relaunch') how = 'tab'
  const alive = how === 'tab' ? tabs.value.find(page => page.path === to.path) : undefined
  const page = alive ?? createPage({ id: newId(), url: address, record, kept: takeLeft(address, record) })!
  page.record = record
  const above = Math.max(stack.value.length - 1, 0)
  if (how === 'push') {
    page.isNew = true
    show([...stack.value, page], true, () => remember('pushState'))
  } else if (how === 'replace') {
    show([...stack.value.slice(0, -1), page], true, () => remember('replaceState'))
  } else {
    if (how === 'relaunch') startLife()
    show([page], how === 'tab', () => {
      travel(-above)
      remember('replaceState')
    })
  }
  return true
}

/** Opens a page on top of the others. `record` is what it is handed beside its address; it lives as long as the page. */
export const navigateTo = (url: string, record?: unknown) => open('push', url, record)

/** Opens a page in place of the top one. */
export const redirectTo = (url: string, record?: unknown) => open('replace', url, record)

/** Puts the top page back to how it was opened. */
export function reopenPage() {
  const { url, record } = topPage.value!
  const page = createPage({ id: newId(), url, record })!
  show([...stack.value.slice(0, -1), page], true, () => remember('replaceState'))
}

/** Closes all pages and opens this one; the back button leads to none of before. */
export const reLaunch = (url: string) => open('relaunch', url)

/** Shows a tab page as it was left and closes the pages above the tabs. `record` is what it is handed for this visit. */
export function switchTab(url: string, record?: unknown) {
  return tabPaths.has(parse(url).path) && open('tab', url, record)
}

/** For the back buttons of phone and title bar: closes what lies over the page, else the page itself. */
export const goBack = () => closeTopLayer(topPage.value) || navigateBack()

/** Closes what lies over a page, which may be a page itself. */
function takeEscape(event: KeyboardEvent) {
  if (event.key !== 'Escape' || event.isComposing) return
  const isClosed = topPage.value?.entry.overlay ? goBack() : closeTopLayer(topPage.value)
  // Android would take the key for its back button, too.
  if (isClosed) event.preventDefault()
}

/** Closes the top pages; answers false when there is no page below. */
export function navigateBack(count = 1) {
  const pages = stack.value
  const steps = Math.min(count, pages.length - 1)
  if (steps < 1) return false
  restore(records().slice(0, -steps), () => travel(-steps))
  return true
}

/** Opens the page that the address names, or the stack that a reload interrupted. */
export function startPages({ pages, tabPages, guard: decide }: Configuration) {
  entries = new Map(pages.map(entry => [`/${entry.path}`, entry]))
  tabPaths = new Set(tabPages.map(path => `/${path}`))
  guard = decide
  // In the background the phone stops the app's clock.
  document.addEventListener('visibilitychange', () => document.hidden && keepTimer && keepNow())
  addEventListener('keydown', takeEscape)
  onLayerOpen(layFloor)

  const remembered = openHistory(onTravel)
  life = findLife()
  if (remembered.pages?.length && remembered.life === life) restore(remembered.pages)
  const top = topPage.value
  if (top) {
    const decision = guard({ path: top.path, fullPath: top.url })
    if (decision) open('relaunch', decision)
    return
  }
  const entry = `/${pages[0]!.path}`
  const address = currentAddress()
  if (!address || address === '/' || !open('relaunch', address)) open('relaunch', entry)
}
