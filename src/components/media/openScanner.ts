import { createApp } from 'vue'
import ScanDialog from './ScanDialog.vue'

/** Shows the app's own scanner over everything; answers the text of the code, nothing when it is closed. */
export function openScanner() {
  return new Promise<string | undefined>(resolve => {
    const host = document.body.appendChild(document.createElement('div'))
    const dialog = createApp(ScanDialog, {
      onDone(text?: string) {
        dialog.unmount()
        host.remove()
        resolve(text)
      },
    })
    dialog.mount(host)
  })
}
