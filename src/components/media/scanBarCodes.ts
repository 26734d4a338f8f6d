import type { CheckCode } from './ScanDialog.vue'

/** Reads a bar code with the camera, from a picture or as typed; nothing when the person closes the scanner. */
export async function scanBarCode() {
  const { openScanner } = await import('./openScanner')
  return openScanner('bar')
}

/**
 * Reads one bar code after the other. `check` says of each whether it counts, and keeps it: the scanner may be closed
 * or the page reloaded at any moment. Ends when the scanner closes.
 */
export async function scanBarCodes(check: CheckCode) {
  const { openScanner } = await import('./openScanner')
  await openScanner('bar', check)
}
