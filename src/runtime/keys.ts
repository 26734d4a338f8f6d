import { nextTick, watch } from 'vue'
import { topPage, type Page } from './openPages'

/*
 * Rugged phones and handheld scanners have keys, and some people have the screen read to them. What a browser does for its
 * own buttons and choices is done here for all that only looks like them, on whatever page or dialog it stands.
 */

let isTouched = false

/** Whether a finger did the last thing. It needs no focus: that would bring up the keyboard, or ring what nobody looks for. */
export const isByFinger = () => isTouched

/** The button that greyed while it had the focus: up to Chrome 150 it loses that at once. */
let greyed: HTMLElement | undefined

/**
 * For what comes up over the page: the next key is not meant for the button below it. The returned function brings the
 * focus back there, unless it has gone elsewhere.
 */
export function coverFocus() {
  const focused = document.activeElement as HTMLElement | null
  const left = focused === document.body && greyed ? greyed : focused
  if (!left?.matches('input, textarea')) left?.blur()
  return async () => {
    // The button that has asked a question is grey until that is settled.
    if (left?.matches(':disabled')) await new Promise(resolve => setTimeout(resolve))
    const here = document.activeElement
    const isLost = here === document.body || here?.closest('[role=dialog], [role=menu]')
    if (!isTouched && isLost) left?.focus({ preventScroll: true })
  }
}

/** One stop for the tab key. The arrows lead through its entries. */
interface Choice {
  group: string
  entry: string
  chosen: string
  /** How far each arrow leads. */
  arrows: Record<string, number>
  goTo: (entry: HTMLElement) => void
  isRound?: boolean
}

const upAndDown = { ArrowUp: -1, ArrowDown: 1 }
const sideways = { ArrowLeft: -1, ArrowRight: 1 }

const choices: Choice[] = [
  {
    group: '[role=radiogroup]',
    entry: '[role=radio]',
    chosen: '[aria-checked=true]',
    arrows: { ...upAndDown, ...sideways },
    goTo(radio) {
      radio.focus()
      radio.click()
    },
    isRound: true,
  },
  {
    group: '.van-picker-column',
    entry: '.van-picker-column__item',
    chosen: '.van-picker-column__item--selected',
    arrows: upAndDown,
    goTo(item) {
      // The wheel turns by itself.
      item.focus({ preventScroll: true })
      item.click()
    },
  },
  {
    group: '.van-calendar__body',
    entry: '[role=gridcell]',
    chosen: '.van-calendar__day--selected, .van-calendar__day--start, .van-calendar__day--start-end',
    arrows: { ...sideways, ArrowUp: -7, ArrowDown: 7 },
    goTo: day => day.focus(),
  },
]

const entriesOf = (group: Element, { entry }: Choice) =>
  [...group.querySelectorAll<HTMLElement>(entry)].filter(
    one => !one.matches(':disabled, [class*="--disabled"]'),
  )

/** The tab key stops where a choice stands, or else where it begins. */
function markStops() {
  for (const choice of choices)
    for (const group of document.querySelectorAll(choice.group)) {
      const entries = entriesOf(group, choice)
      const stop =
        entries.find(entry => entry === document.activeElement) ??
        entries.find(entry => entry.matches(choice.chosen)) ??
        entries[0]
      for (const entry of entries) entry.tabIndex = entry === stop ? 0 : -1
    }
}

const stops = 'a[href], button, input, textarea, video[controls], [tabindex]'

/** The tab key goes round in an open dialog. */
function stayInDialog(event: KeyboardEvent) {
  const here = document.activeElement
  const dialog = here?.closest('[role=dialog], [role=menu]')
  if (!dialog) return
  const reachable = [...dialog.querySelectorAll<HTMLElement>(stops)].filter(
    one => one.tabIndex >= 0 && !one.matches(':disabled') && one.getClientRects().length,
  )
  const [first, last] = [reachable[0], reachable.at(-1)]
  const isAtEnd = event.shiftKey ? here === first || here === dialog : here === last || !last
  if (!isAtEnd) return
  event.preventDefault()
  ;(event.shiftKey ? last : first)?.focus()
}

function followArrow(event: KeyboardEvent, here: HTMLElement) {
  const choice = choices.find(({ entry, arrows }) => event.key in arrows && here.matches(entry))
  const group = choice && here.closest(choice.group)
  if (!group) return
  event.preventDefault()
  const entries = entriesOf(group, choice)
  const step = choice.arrows[event.key]!
  const next = entries[entries.indexOf(here) + step] ?? (choice.isRound && entries.at(step < 0 ? -1 : 0))
  if (next) choice.goTo(next)
}

const drawn = ['button', 'link', 'radio', 'gridcell', 'switch'].map(role => `[role=${role}]`).join()

function press(event: KeyboardEvent, here: HTMLElement) {
  if (!here.matches(drawn) || here.matches('button, a')) return
  event.preventDefault()
  // The enter key is also how a scanner ends a code: it would turn back a switch that has just been turned.
  if (event.key === 'Enter' && here.matches('[role=switch]')) return
  const wheels = here.matches('.van-picker-column__item') && here.closest('.van-picker')
  const confirm = event.key === 'Enter' && wheels && wheels.querySelector<HTMLElement>('.van-picker__confirm')
  ;(confirm || here).click()
}

/** The cover of a page that is at work holds back fingers alone: keys, scanners and screen readers go by the focus. */
function heedCover(event: MouseEvent) {
  const here = event.target as Element
  const cover = here.closest('.page')?.querySelector(':scope > .loading')
  if (!cover?.getClientRects().length || !here.closest('main') || here.closest('.title-bar')) return
  event.preventDefault()
  event.stopPropagation()
}

function take(event: KeyboardEvent) {
  if (event.defaultPrevented || event.isComposing) return
  const here = event.target as HTMLElement
  if (event.key === 'Tab') {
    isTouched = false
    markStops()
    stayInDialog(event)
  } else if (event.key === 'Enter' || event.key === ' ') press(event, here)
  else if (!event.altKey && !event.metaKey) followArrow(event, here)
}

function leave({ target }: FocusEvent) {
  const left = target as HTMLElement
  if (left.matches(':disabled')) greyed = left
  // A browser pulls a card aside to show the focused button beside it, and leaves it there.
  left.closest('.van-swipe-cell')?.scrollTo(0, 0)
}

/** Who comes back to a page goes on where he left it. */
function keepPlaces() {
  const places = new WeakMap<Page, () => void>()
  watch(
    topPage,
    async (page, left) => {
      if (left) places.set(left, coverFocus())
      await nextTick()
      if (page) places.get(page)?.()
    },
    { flush: 'sync' },
  )
}

export function listenToKeys() {
  keepPlaces()
  addEventListener('pointerdown', () => (isTouched = true), true)
  addEventListener('click', heedCover, true)
  addEventListener('keydown', take)
  addEventListener('focusout', leave)
  addEventListener('focusin', () => (greyed = undefined))
}
