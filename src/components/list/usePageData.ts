import { reactive } from 'vue'

export interface PageDataState<Data> {
  data?: Data
  phase: 'loading' | 'loaded' | 'failed'
  isRefreshing: boolean
  /** Loads the data, again if need be; what is on screen stays until the answer is there. */
  reload: () => Promise<void>
  /** The same for a pull-down, with its sign. */
  refresh: () => void
}

/**
 * What a detail page shows, for `PageState`. The page calls `reload` when it wants the data, as a rule with
 * `onPageShow(detail.reload)`. Answers to a question that has been replaced by a newer one are dropped.
 */
export function usePageData<Data>(request: () => Promise<Data>) {
  const state = reactive({ phase: 'loading', isRefreshing: false, reload, refresh }) as PageDataState<Data>
  let latestLoad = 0

  async function reload() {
    const thisLoad = ++latestLoad
    if (state.phase === 'failed') state.phase = 'loading'
    try {
      const data = await request()
      if (thisLoad !== latestLoad) return
      state.data = data
      state.phase = 'loaded'
    } catch (error) {
      if (thisLoad !== latestLoad) return
      console.error(error)
      if (state.phase === 'loading') state.phase = 'failed'
    }
    state.isRefreshing = false
  }

  function refresh() {
    state.isRefreshing = true
    void reload()
  }

  return state
}
