import { ref } from 'vue'
import { ApiError, TransportError } from '@/common/api'

/** Ends a task without a word: the person has thought better of it. */
export class GivenUp extends Error {}

/**
 * Lets something be done once at a time: taps are ignored until `work` has settled, which includes its way off the page.
 * A failure only lets the person try again; the request layer has reported it.
 */
export function useTask<Args extends unknown[]>(work: (...args: Args) => Promise<unknown>) {
  const isRunning = ref(false)

  async function run(...args: Args) {
    if (isRunning.value) return
    isRunning.value = true
    try {
      await work(...args)
    } catch (error) {
      const isKnown = [ApiError, TransportError, GivenUp].some(kind => error instanceof kind)
      if (!isKnown) console.error(error)
    }
    isRunning.value = false
  }

  return { run, isRunning }
}
