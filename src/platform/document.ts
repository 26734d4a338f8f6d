import { isNative } from './device'
import { toAddress } from './toAddress'

/** How long a download may take. */
const timeout = 60_000

async function openInBrowser(url: string, name: string, isWanted = () => true) {
  const response = await fetch(url, { signal: AbortSignal.timeout(timeout) })
  if (!response.ok) throw new Error(`The download answered ${response.status}`)
  const file = await response.blob()
  if (!isWanted()) return
  const address = URL.createObjectURL(file)
  setTimeout(() => URL.revokeObjectURL(address), timeout)
  // Any other kind could run as a page of the app's own origin.
  if (file.type === 'application/pdf' && open(address, '_blank')) return
  const link = document.createElement('a')
  link.href = address
  link.download = name
  link.click()
}

/**
 * Downloads a document and shows it, on a phone in the viewer that can also share it. Rejects when either fails. A
 * browser asks `isWanted` between the two, the phone's viewer does both by itself.
 */
export async function openDocument(url: string, name: string, isWanted?: () => boolean) {
  if (!/^https?:/i.test(url)) throw new Error(`${url} is no web address`)
  if (!isNative) return openInBrowser(url, name, isWanted)
  const { FileViewer } = await import('@capacitor/file-viewer')
  await FileViewer.openDocumentFromUrl({ url })
}

/** The same for a file of this phone, by the path that `toLocalPath` has given it. */
export async function openLocalDocument(path: string, name: string, isWanted?: () => boolean) {
  if (!isNative) return openInBrowser(toAddress(path), name, isWanted)
  const { FileViewer } = await import('@capacitor/file-viewer')
  await FileViewer.openDocumentFromLocalPath({ path })
}
