/*
 * A web server keeps the files of its newest version alone. An app that was opened before misses the parts that it
 * hasn't loaded yet, until it is loaded anew. That leads back to the same pages, with what was entered there.
 */

const readEntry = (page: Document) => page.querySelector('script[type="module"]')?.getAttribute('src')

const triedKey = 'newerBuild.tried'

async function load() {
  const response = await fetch(location.pathname, { cache: 'no-store', signal: AbortSignal.timeout(15_000) })
  const newest = readEntry(new DOMParser().parseFromString(await response.text(), 'text/html'))
  // One try for each version: servers that don't agree would send the app from one to the other for ever.
  if (!newest || newest === readEntry(document) || sessionStorage.getItem(triedKey) === newest) return false
  sessionStorage.setItem(triedKey, newest)
  location.reload()
  return true
}

let loading: Promise<boolean> | undefined

/** Loads the app anew if the server has a newer version, and answers whether it does. */
export async function loadNewerBuild() {
  loading ??= load().catch(() => false)
  const isLoading = await loading
  if (!isLoading) loading = undefined
  return isLoading
}

// Vite says so of each part that can't be loaded, as a dialog; a page waits for the answer.
addEventListener('vite:preloadError', () => void loadNewerBuild())
