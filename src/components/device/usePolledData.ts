import { onBeforeUnmount } from 'vue'
import { isLineLost } from '@/common/api'
import { useFixedData } from '@/components/list/usePageData'
import { onPageHide, onPageShow } from '@/runtime'

const longestPause = 60_000

/**
 * What a page shows of something that moves on by itself. It is asked for again and again as long as the person sees the
 * page: at once when it comes up, and then `interval` milliseconds after each answer, so that a slow line is asked less
 * often. A backend that refuses is asked ever more seldom.
 */
export function usePolledData<Data>(request: () => Promise<Data>, interval: (data?: Data) => number) {
  let timer: ReturnType<typeof setTimeout> | undefined
  let latest = 0
  let refusals = 0

  const state = useFixedData(
    async () => {
      try {
        const data = await request()
        refusals = 0
        return data
      } catch (error) {
        if (!isLineLost(error)) refusals++
        throw error
      }
    },
    { waits: true },
  )

  async function poll() {
    clearTimeout(timer)
    const thisOne = ++latest
    await state.reload()
    const usual = interval(state.data as Data | undefined)
    const pause = Math.max(usual, Math.min(usual * 2 ** refusals, longestPause))
    if (thisOne === latest && pause < Infinity) timer = setTimeout(poll, pause)
  }
  function stop() {
    latest++
    clearTimeout(timer)
  }

  onPageShow(() => void poll())
  onPageHide(stop)
  onBeforeUnmount(stop)
  return state
}
