import { createApp } from 'vue'
import ScanDialog, { type ScanOptions } from './ScanDialog.vue'

/**
 * Shows the app's own scanner over everything; answers the text of the code, nothing when it is closed. With `check` it
 * reads one code after the other until it is closed.
 */
export function openScanner(options: ScanOptions = {}) {
  return new Promise<string | undefined>(resolve => {
    const host = document.body.appendChild(document.createElement('div'))
    const dialog = createApp(ScanDialog, {
      ...options,
      onDone(text?: string) {
        dialog.unmount()
        host.remove()
        resolve(text)
      },
    })
    dialog.mount(host)
  })
}
