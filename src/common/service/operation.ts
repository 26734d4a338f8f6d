import { ApiError, startSpinner, TransportError, type Header } from '@/common/api/http'
import { toast } from '@/runtime'

/*
 * A service operation bears the name of the server operation that it wraps and says whether the person waits for it
 * under the spinner: `withSpinner(run)` or `withoutSpinner(run)`. `run` awaits the server and reshapes the answer, with
 * `addDisplay` for the records of a page; a server operation that needs no reshaping is passed as it is. A failure
 * rejects, and the person has been told: nobody shows a message of their own.
 */

type Run<Args extends unknown[], R> = (...args: Args) => Promise<R>

const isQuiet = (args: unknown[]) => (args.at(-1) as Header | undefined)?.showLoading === false

function declare<Args extends unknown[], R>(hasSpinner: boolean, run: Run<Args, R>): Run<Args, R> {
  return async (...args) => {
    const stopSpinner = hasSpinner && !isQuiet(args) ? startSpinner() : undefined
    try {
      return await run(...args)
    } catch (error) {
      // The request layer has reported its own failures; what remains is an answer of an unexpected shape.
      if (!(error instanceof ApiError || error instanceof TransportError)) {
        console.error(error)
        toast(new TransportError('format').message)
      }
      throw error
    } finally {
      stopSpinner?.()
    }
  }
}

/** Reads as an empty list and as a page without records. */
const nothing = () => Object.assign([], { records: [] })

/**
 * For a list, or a page of one, that is passed on as it is: where the backend has none it is empty, and any other answer
 * counts as a failure.
 */
export function listed<Args extends unknown[], R>(run: Run<Args, R>): Run<Args, R> {
  return async (...args) => {
    const answer = ((await run(...args)) ?? nothing()) as R & { records?: unknown }
    if ('records' in answer) answer.records ??= []
    if (!Array.isArray(answer.records ?? answer)) throw new TypeError('The answer has no list')
    return answer
  }
}

/* @__NO_SIDE_EFFECTS__ */
export function withSpinner<Args extends unknown[], R>(run: Run<Args, R>) {
  return declare(true, run)
}

/* @__NO_SIDE_EFFECTS__ */
export function withoutSpinner<Args extends unknown[], R>(run: Run<Args, R>) {
  return declare(false, run)
}
