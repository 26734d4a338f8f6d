import { explainFailure } from '@/components/form/useTask'
import { loadPart, markPage, showWork } from '@/runtime'
import type { CheckCode, ScanOptions } from './ScanDialog.vue'

let isOpen = false

/** Its file comes when it is needed: whoever taps again meanwhile gets no second scanner. */
export async function showScanner(options?: ScanOptions) {
  if (isOpen) return undefined
  isOpen = true
  const isHere = markPage()
  try {
    const { openScanner } = await showWork(() => loadPart(() => import('./openScanner')))
    return isHere() ? await openScanner(options) : undefined
  } catch (error) {
    explainFailure(error)
  } finally {
    isOpen = false
  }
}

/**
 * Reads one bar code after the other. `check` says of each whether it counts, and keeps it: the scanner may be closed
 * or the page reloaded at any moment. Ends when the scanner closes.
 */
export const scanBarCodes = (check: CheckCode) => showScanner({ kind: 'bar', check })
