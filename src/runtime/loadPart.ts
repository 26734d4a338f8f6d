import { defineAsyncComponent, type Component } from 'vue'
import { toast } from './feedback'
import { settle } from './settling'

/*
 * Pages, dialogs, charts and more are files of their own, which come when they are needed. On the web they can get lost on
 * the way. And a web server keeps the files of its newest version alone: an app that was opened before misses those that
 * it hasn't loaded yet, until it is loaded anew. That leads back to the same pages, with what was entered there.
 */

const readEntry = (page: Document) => page.querySelector('script[type="module"]')?.getAttribute('src')

/** Files whose preload has failed. Safari never asks for them again, also after a reload, unless something else does. */
const lost = new Set<string>()
addEventListener('error', ({ target }) => target instanceof HTMLLinkElement && lost.add(target.href), true)

async function fetchLost() {
  await Promise.all([...lost].map(file => fetch(file)))
  lost.clear()
}

const triedKey = 'newerBuild.tried'

async function load() {
  const response = await fetch(location.pathname, { cache: 'no-store', signal: AbortSignal.timeout(15_000) })
  const newest = readEntry(new DOMParser().parseFromString(await response.text(), 'text/html'))
  // One try for each version: servers that don't agree would send the app from one to the other for ever.
  if (newest && newest !== readEntry(document) && sessionStorage.getItem(triedKey) !== newest) {
    sessionStorage.setItem(triedKey, newest)
    location.reload()
    return true
  }
  await fetchLost()
  return false
}

let loading: Promise<boolean> | undefined

/** Loads the app anew if the server has a newer version, and answers whether it does. */
async function loadNewerBuild() {
  loading ??= load().catch(() => false)
  const isLoading = await loading
  if (!isLoading) loading = undefined
  return isLoading
}

// Vite says so of each file that can't be loaded, also where nobody waits for it.
addEventListener('vite:preloadError', () => void loadNewerBuild())

/** Loads a part of the app; one that got lost on the way, once more. */
export async function loadPart<Part>(load: () => Part | Promise<Part>): Promise<Part> {
  try {
    return await load()
  } catch {
    // The app starts anew in a moment.
    if (await loadNewerBuild()) return new Promise(() => {})
    return load()
  }
}

/** The same for what is missing on the screen: on a lost line it comes as soon as that is back. */
export async function awaitPart<Part>(load: () => Promise<Part>): Promise<Part> {
  for (let tries = 1; ; tries++) {
    try {
      const part = await loadPart(load)
      if (tries > 1) settle()
      return part
    } catch (error) {
      console.error(error)
      if (tries === 1) toast('网络连接失败，恢复后自动显示')
      await new Promise(resolve => setTimeout(resolve, Math.min(tries, 10) * 1000))
    }
  }
}

/** A component that loads when it is first shown. */
export const latePart = <Part extends Component>(load: () => Promise<{ default: Part }>) =>
  defineAsyncComponent(() => awaitPart(load))
