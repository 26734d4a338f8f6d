import { countLayers } from './backLayers'
import { topPage } from './openPages'
import { isAtWork } from './work'

/** Longer than between two letters of somebody who looks for a sign, or reads them off a machine. */
const pause = 2000

let lastWritten = -Infinity
/** The field in which a keyboard composes: its letters may wait for a choice as long as they like. */
let composing: EventTarget | null = null

const textFields = 'input, textarea, [contenteditable]'

function heed({ type, target }: Event) {
  if (type === 'compositionstart') composing = target
  if (type === 'compositionend') composing = null
  if (type !== 'focusin' || (target as Element).matches(textFields)) lastWritten = performance.now()
}
for (const type of ['focusin', 'input', 'compositionstart', 'compositionend'])
  document.addEventListener(type, heed, true)

/**
 * What the app opens by itself, as a reminder, waits here until nobody writes any more, chooses in something that lies over
 * the page, or waits for what he has tapped for: it would take away the keyboard, and letters with it, or come before that.
 * The person may be on another page by then.
 *
 * What stands in a sheet itself says how many `layers` lie open there.
 */
export async function untilPaused(layers = 0) {
  let lastBusy = -Infinity
  for (;;) {
    const isAwaited = topPage.value && isAtWork(topPage.value)
    const lying = countLayers() + (isAwaited ? 1 : 0)
    const isBusy = (composing && composing === document.activeElement) || lying > layers
    if (isBusy) lastBusy = performance.now()
    const rest = Math.max(lastWritten, lastBusy) + pause - performance.now()
    if (rest <= 0) return
    await new Promise(resolve => setTimeout(resolve, rest))
  }
}
