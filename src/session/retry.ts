import { isLineLost } from '@/common/api/http'

const [firstPause, longestPause] = [5000, 60_000]

/** Does something until it succeeds: ever more seldom while the backend refuses, soon again after a bad line. */
export function createRetry(work: () => Promise<unknown>) {
  let pause = 0
  let timer: ReturnType<typeof setTimeout> | undefined
  let starts = 0

  async function run() {
    timer = undefined
    const thisStart = starts
    const before = pause
    pause = Math.min(Math.max(2 * pause, firstPause), longestPause)
    try {
      await work()
    } catch (error) {
      if (thisStart !== starts) return
      again()
      if (isLineLost(error)) pause = before
    }
  }
  function again() {
    timer ??= setTimeout(run, pause)
  }

  return {
    /** Does it after the present pause, which is none at first. */
    again,
    /** It has led to what it was for. */
    reset: () => void (pause = 0),
    /** Begins anew, for somebody else. */
    restart() {
      clearTimeout(timer)
      timer = undefined
      starts++
      pause = 0
      again()
    },
  }
}
