import { defineAsyncComponent, type Component } from 'vue'
import { toast } from './feedback'
import { ignoreTaps } from './ignoreTaps'

/*
 * Pages, dialogs, charts and more are files of their own, which come when they are needed. On the web they can get lost on
 * the way. And a web server keeps the files of its newest version alone: an app that was opened before misses those that
 * it hasn't loaded yet, until it is loaded anew. That leads back to the same pages, with what was entered there.
 */

const readEntry = (page: Document) => page.querySelector('script[type="module"]')?.getAttribute('src')

/** Files whose preload has failed. Safari never asks for them again, also after a reload, unless something else does. */
const lost = new Set<string>()
addEventListener('error', ({ target }) => target instanceof HTMLLinkElement && lost.add(target.href), true)

const triedKey = 'newerBuild.tried'

/**
 * While a version is being put on the server, its page may come before its script and styles. Some servers answer that page
 * for whatever is missing.
 */
async function isComplete(page: Document, signal: AbortSignal) {
  const files = [...page.querySelectorAll('script[src], [rel=stylesheet]')]
  const answers = await Promise.all(
    files.map(file =>
      fetch(file.getAttribute('src') ?? file.getAttribute('href')!, { cache: 'no-store', signal }),
    ),
  )
  return answers.every(({ ok, headers }) => ok && !headers.get('Content-Type')?.includes('html'))
}

async function repair() {
  const signal = AbortSignal.timeout(15_000)
  const response = await fetch(location.pathname, { cache: 'no-store', signal })
  const page = new DOMParser().parseFromString(await response.text(), 'text/html')
  const newest = readEntry(page)
  // One try for each version: servers that don't agree would send the app from one to the other for ever.
  const isNewer = newest && newest !== readEntry(document) && sessionStorage.getItem(triedKey) !== newest
  if (isNewer && (await isComplete(page, signal))) {
    sessionStorage.setItem(triedKey, newest)
    location.reload()
    // The app starts anew in a moment: nobody is to go on.
    await new Promise(() => {})
  }
  // Others may get lost meanwhile, and stay in the list.
  await Promise.all([...lost].map(file => fetch(file, { signal }).then(() => lost.delete(file))))
}

let repairing: Promise<void> | undefined

/** Loads the app anew if the server has a newer version; otherwise another try makes sense afterwards. */
const prepareRetry = () =>
  (repairing ??= repair()
    .catch(() => {})
    .finally(() => (repairing = undefined)))

/** The reasons why files haven't come. */
const losses = new WeakSet<Error>()

// Vite says so of each file that can't be loaded, also where nobody waits for it.
addEventListener('vite:preloadError', ({ payload }) => {
  losses.add(payload)
  void prepareRetry()
})

/** Loads a part of the app; one that got lost on the way, once more, or with `waits` until it is there. */
export async function loadPart<Part>(load: () => Part | Promise<Part>, waits?: boolean): Promise<Part> {
  for (let retries = 0, last: unknown; ; retries++) {
    try {
      const part = await load()
      if (retries > 1) ignoreTaps()
      return part
    } catch (error) {
      console.error(error)
      if (retries) {
        // What fails by itself would do so for ever. A file that is there but broken gives the same reason each time.
        if (!waits || error === last || !losses.has(error as Error)) throw error
        if (retries === 1) toast('网络连接失败，恢复后自动显示')
        await new Promise(resolve => setTimeout(resolve, Math.min(retries, 10) * 1000))
      }
      last = error
      await prepareRetry()
    }
  }
}

/** For what is missing on the screen: on a lost line it comes as soon as that is back. */
export const awaitPart = <Part>(load: () => Promise<Part>) => loadPart(load, true)

/** A component that loads when it is first shown. */
export const latePart = <Part extends Component>(load: () => Promise<{ default: Part }>) =>
  defineAsyncComponent(() => awaitPart(load))
