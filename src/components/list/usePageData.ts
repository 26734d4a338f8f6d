import { getCurrentInstance, inject, onBeforeMount, onScopeDispose, reactive } from 'vue'
import { ApiError } from '@/common/api'
import { pageKey } from '@/runtime'
import { useSecondTry } from './useSecondTry'

export interface PageDataState<Data> {
  data?: Data
  phase: 'loading' | 'loaded' | 'failed'
  /** Why the backend gives nothing: asking again wouldn't help. */
  refusal?: string
  isRefreshing: boolean
  /** Of data that couldn't be loaded afresh: when they came. */
  oldSince?: number
  /**
   * Loads the data, again if need be; what is on screen stays until the answer is there. Settles as soon as there is
   * something new to see.
   */
  reload: () => Promise<void>
  /** Settles when nothing is on its way any more that has never been there. */
  known: () => Promise<void>
  /** Loads the data of something else: what is on screen would pass for it, and goes at once. */
  restart: () => Promise<void>
  /** The same for a pull-down, with its sign. */
  refresh: () => void
}

/** What stands in the place of data where there is room for one line only: `CardNote` has more. */
export const noteOf = ({ phase }: Pick<PageDataState<unknown>, 'phase'>, none: string) =>
  ({ loading: '加载中...', failed: '加载失败，点击重试', loaded: none })[phase]

/** For a tap on that: asks again for what has got lost, and answers whether it has. */
export function askAgain({ phase, reload }: PageDataState<unknown>) {
  if (phase === 'failed') void reload()
  return phase === 'failed'
}

/** Equal data stay the same object: nothing is drawn again, and what is typed beside them stays. */
const isSame = (one: unknown, other: unknown) =>
  one !== undefined && other !== undefined && JSON.stringify(one) === JSON.stringify(other)

interface Options {
  /** It can't be asked for at first: the page says with `reload` when it can. */
  waits?: boolean
}

/**
 * What a page shows of an answer, for `PageState` and its like. It asks by itself, as the page opens and whenever it comes
 * up again: after another page, after the background, after a night. Answers to a question that has been replaced by a
 * newer one are dropped, and one that brings nothing new leaves the data as they are. `show` puts on screen what is there
 * already, while the request goes on.
 */
export const usePageData = <Data>(request: PageRequest<Data>, { waits = false }: Options = {}) =>
  createState(request, waits, () => true)

/** The same for what doesn't change, or somebody works on: once it is there, it isn't asked for again by itself. */
export const useFixedData = <Data>(request: PageRequest<Data>, { waits = false }: Options = {}) =>
  createState(request, waits, ({ phase }) => phase === 'failed')

type PageRequest<Data> = (show: (early: Data) => void) => Promise<Data>

function createState<Data>(
  request: PageRequest<Data>,
  waits: boolean,
  isOld: (state: PageDataState<Data>) => boolean,
) {
  const state = reactive({
    phase: 'loading',
    isRefreshing: false,
    reload,
    known,
    restart,
    refresh,
  }) as PageDataState<Data>
  const setLost = useSecondTry(reload)
  let latestLoad = 0
  let loadedAt = 0
  let latest: Promise<void> | undefined
  /** Those who wait for an answer: the newest one is for all of them. */
  const waiting = new Set<() => void>()
  /** The latest question has gone out in this very moment: whoever asks as well needs no other. */
  let isJustAsked = false

  function settle() {
    waiting.forEach(end => end())
    waiting.clear()
  }

  async function load() {
    const thisLoad = ++latestLoad
    if (state.phase === 'failed') state.phase = 'loading'
    const show = (data: Data) => {
      if (thisLoad !== latestLoad) return
      loadedAt = Date.now()
      if (!isSame(data, state.data)) state.data = data
      Object.assign(state, { phase: 'loaded', oldSince: undefined })
      settle()
    }
    try {
      show(await request(show))
      if (thisLoad === latestLoad) setLost(false)
    } catch (error) {
      if (thisLoad !== latestLoad) return
      console.error(error)
      state.refusal = error instanceof ApiError ? error.message : ''
      setLost(!state.refusal)
      if (state.phase === 'loading') state.phase = 'failed'
      else if (loadedAt) state.oldSince = loadedAt
    }
    if (thisLoad !== latestLoad) return
    state.isRefreshing = false
    settle()
  }

  function reload() {
    if (latest && isJustAsked) return latest
    isJustAsked = true
    queueMicrotask(() => (isJustAsked = false))
    return (latest = new Promise<void>(end => {
      waiting.add(end)
      void load()
    }))
  }

  async function known() {
    while (state.phase === 'loading') await (latest ?? reload())
  }

  function restart() {
    Object.assign(state, { data: undefined, phase: 'loading', oldSince: undefined })
    isJustAsked = false
    return reload()
  }

  function refresh() {
    state.isRefreshing = true
    void reload()
  }

  if (getCurrentInstance()) {
    const look = () => void ((latestLoad ? isOld(state) : !waits) && reload())
    const shows = inject(pageKey, undefined)?.page.hooks.show
    onBeforeMount(look)
    shows?.add(look)
    onScopeDispose(() => shows?.delete(look))
  }

  return state
}
