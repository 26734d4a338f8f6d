import { defineAsyncComponent, onBeforeUnmount, watch, type Component } from 'vue'
import { feedback, toast } from './feedback'
import { ignoreTaps } from './ignoreTaps'
import { untilPaused } from './untilPaused'
import { showWork } from './work'

/*
 * Pages, dialogs, charts and more are files of their own, which come when they are needed. On the web they can get lost on
 * the way. And a web server keeps the files of its newest version alone: an app that was opened before misses those that
 * it hasn't loaded yet, until it is loaded anew. That leads back to the same pages, with what was entered there.
 */

const readEntry = (page: Document) => page.querySelector('script[type="module"]')?.getAttribute('src')

/**
 * Files that haven't come. Safari never asks again for one whose preload has failed, also after a reload, unless something
 * else does.
 */
const lost = new Set<string>()
addEventListener('error', ({ target }) => target instanceof HTMLLinkElement && lost.add(target.href), true)

/**
 * Those that the server has, all the same. If one of them is lost again, the browser hasn't asked for it: up to Chrome 150
 * a script that has failed once stays so until the app is loaded anew.
 */
const found = new Set<string>()

const ask = (file: string, cache?: RequestCache) =>
  fetch(file, { cache, signal: AbortSignal.timeout(15_000) })

/** Some servers answer their page for whatever is missing. */
const isThere = ({ ok, headers }: Response) => ok && !headers.get('Content-Type')?.includes('html')

/** While a version is being put on the server, its page may come before its script and styles. */
async function isComplete(page: Document) {
  const files = [...page.querySelectorAll('script[src], [rel=stylesheet]')]
  const answers = await Promise.all(
    files.map(file => ask(file.getAttribute('src') ?? file.getAttribute('href')!, 'no-store')),
  )
  return answers.every(isThere)
}

/** Nobody is to lose the keyboard by a reload, nor the answer to what he has sent. */
async function untilQuiet() {
  const isSending = () => feedback.loadings.length > 0
  for (;;) {
    await untilPaused(Infinity)
    if (!isSending()) return
    await new Promise(resolve => watch(isSending, resolve, { once: true }))
  }
}

async function repair() {
  const response = await ask(location.pathname, 'no-store')
  const page = new DOMParser().parseFromString(await response.text(), 'text/html')
  const newest = readEntry(page)
  const isNewer = newest !== readEntry(document)
  const reason = isNewer ? newest : [...lost].find(file => found.has(file))
  // Servers that don't agree on the version, or withhold a script, would otherwise have the app start for ever.
  const key = `loadedAnew.${reason}`
  const times = reason ? Number(sessionStorage.getItem(key)) : Infinity
  if (times < (isNewer ? 1 : 3)) {
    await untilQuiet()
    if (await isComplete(page)) {
      sessionStorage.setItem(key, String(times + 1))
      location.reload()
      // The app starts anew in a moment: nobody is to go on.
      await new Promise(() => {})
    }
  }
  // Others may get lost meanwhile, and stay in the list.
  await Promise.all(
    [...lost].map(async file => {
      if (!isThere(await ask(file))) return
      lost.delete(file)
      found.add(file)
    }),
  )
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
  const script = /http\S+\.js$/.exec(payload.message)?.[0]
  if (script) lost.add(script)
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

/** Stands in the place of what somebody has tapped for, until that has come. */
const Awaited: Component = {
  setup() {
    void showWork(() => new Promise<void>(end => onBeforeUnmount(end)))
    return () => undefined
  },
}

/** A component that loads when it is first shown; with `isTappedFor` the person waits for it, as for a question. */
export const latePart = <Part extends Component>(
  load: () => Promise<{ default: Part }>,
  isTappedFor = false,
) =>
  defineAsyncComponent({
    loader: () => awaitPart(load),
    loadingComponent: isTappedFor ? Awaited : undefined,
    // Else nobody could go on beside a file that is there but broken.
    errorComponent: () => null,
  })
