import type { PageRecord } from './openPages'

/* The browser's history. `history.go()` is asynchronous, so all changes go through one queue. */

/** What one of its entries holds. */
export interface Entry {
  pages?: PageRecord[]
  life?: string
  /** Lies below the first page, so that the back button reaches what is open over that before it leaves the app. */
  isFloor?: boolean
}

let changes: Promise<unknown> = Promise.resolve()

function change(step: () => unknown) {
  // A browser may refuse one, as when there are too many; the next ones still count.
  changes = changes.then(step).catch(console.error)
}

/** The entry that the browser is at, with its index among the others. */
const read = () => (history.state ?? {}) as Entry & { at?: number }

/** The index of the browser's current entry. */
let here = 0

/** Puts something into a new entry, or into the present one. */
export function write(how: 'pushState' | 'replaceState', entry: Entry, address?: string) {
  change(() => {
    here = (read().at ?? 0) + (how === 'pushState' ? 1 : 0)
    history[how]({ ...entry, at: here }, '', address && `#${address}`)
  })
}

let arrived: (() => void) | undefined

/** Moves by so many entries, of which nobody hears. */
export function travel(steps: number) {
  if (!steps) return
  change(() =>
    new Promise<void>(resolve => {
      arrived = resolve
      history.go(steps)
      // Without such an entry the browser fires no `popstate`.
      setTimeout(resolve, 2000)
    }).finally(() => {
      arrived = undefined
      here = read().at ?? here
    }),
  )
}

type Listener = (entry: Entry, steps: number) => void
let listener: Listener

function onPopState() {
  if (arrived) return arrived()
  const left = here
  here = read().at ?? here
  listener(read(), here - left)
}

/** Answers where the browser is. `onTravel` hears whenever the person goes elsewhere, by how many steps. */
export function openHistory(onTravel: Listener): Entry {
  listener = onTravel
  addEventListener('popstate', onPopState)
  here = read().at ?? 0
  return read()
}

/** Loads the app anew, without its present pages. */
export function restart() {
  change(() => {
    history.replaceState({ at: here }, '', '#')
    location.reload()
  })
}
