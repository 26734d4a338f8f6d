import { ref } from 'vue'
import { ApiError, TransportError } from '@/common/api'
import { failureText } from '@/common/api/http'
import { leaveField, showWork, toast } from '@/runtime'

/** Ends a task without a word: the person has thought better of it, or been told why in the task's own words. */
export class GivenUp extends Error {}

/** Says that a tap has led to nothing, unless the person knows by now. */
export function explainFailure(error: unknown) {
  if (error instanceof TransportError || error instanceof GivenUp) return
  const refusal = error instanceof ApiError ? error : undefined
  if (!refusal) console.error(error)
  else if (!refusal.isUntold) return
  else refusal.isUntold = false
  toast(refusal?.message || failureText)
}

/**
 * Does what somebody has tapped for. He sees that it is at work, and can tap nothing else on the page until `work` has
 * settled, which includes its way off the page; a question that it asks him is his. A failure lets him try again, and he is
 * told of it.
 */
export function useTask<Args extends unknown[]>(work: (...args: Args) => Promise<unknown>) {
  const isRunning = ref(false)

  async function run(...args: Args) {
    if (isRunning.value) return
    isRunning.value = true
    // What he went on typing would be neither sent nor kept.
    leaveField()
    try {
      await showWork(() => work(...args))
    } catch (error) {
      explainFailure(error)
    }
    isRunning.value = false
  }

  return { run, isRunning }
}
