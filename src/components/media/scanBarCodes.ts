import type { CheckCode } from './ScanDialog.vue'

/**
 * Reads one bar code after the other. `check` says of each whether it counts, and keeps it: the scanner may be closed
 * or the page reloaded at any moment. Ends when the scanner closes.
 */
export async function scanBarCodes(check: CheckCode) {
  const { openScanner } = await import('./openScanner')
  await openScanner({ kind: 'bar', check })
}
