import { reactive } from 'vue'
import { ApiError } from '@/common/api'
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
  /** Loads the data of something else: what is on screen would pass for it, and goes at once. */
  restart: () => Promise<void>
  /** The same for a pull-down, with its sign. */
  refresh: () => void
}

/** What stands in the place of data where there is room for one line only: `CardNote` has more. */
export const noteOf = ({ phase }: Pick<PageDataState<unknown>, 'phase'>, none: string) =>
  ({ loading: '加载中...', failed: '加载失败，点击重试', loaded: none })[phase]

/**
 * What a detail page shows, for `PageState`. The page calls `reload` when it wants the data, as a rule with
 * `onPageShow(detail.reload)`. Answers to a question that has been replaced by a newer one are dropped. `show` puts on
 * screen what is there already, while the request goes on.
 */
export function usePageData<Data>(request: (show: (early: Data) => void) => Promise<Data>) {
  const state = reactive({
    phase: 'loading',
    isRefreshing: false,
    reload,
    restart,
    refresh,
  }) as PageDataState<Data>
  const note = useSecondTry(reload)
  let latestLoad = 0
  let loadedAt = 0

  async function load(settle: () => void) {
    const thisLoad = ++latestLoad
    if (state.phase === 'failed') state.phase = 'loading'
    const show = (data: Data) => {
      if (thisLoad === latestLoad) {
        loadedAt = Date.now()
        Object.assign(state, { data, phase: 'loaded', oldSince: undefined })
      }
      settle()
    }
    try {
      show(await request(show))
      if (thisLoad === latestLoad) note(false)
    } catch (error) {
      if (thisLoad !== latestLoad) return
      console.error(error)
      state.refusal = error instanceof ApiError ? error.message : ''
      note(!state.refusal)
      if (state.phase === 'loading') state.phase = 'failed'
      else if (loadedAt) state.oldSince = loadedAt
    }
    if (thisLoad === latestLoad) state.isRefreshing = false
  }

  function reload() {
    return new Promise<void>(settle => void load(settle).then(settle))
  }

  function restart() {
    Object.assign(state, { data: undefined, phase: 'loading', oldSince: undefined })
    return reload()
  }

  function refresh() {
    state.isRefreshing = true
    void reload()
  }

  return state
}
