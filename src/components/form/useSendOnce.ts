import { ApiError, TransportError } from '@/common/api'
import { bus } from '@/common/bus'
import { sendings } from '@/platform/drafts'
import { showModal } from '@/runtime'
import { underWay } from './useDraft'
import { GivenUp } from './useTask'

/** Begins the question to whoever sends again what may have arrived. */
export const lostAnswer = {
  title: '可能已经提交成功',
  content: '上次提交可能已经生效，请先查看是否已有记录，以免重复提交。',
}

interface Options<Result> {
  /** What the request makes something new for, by all its names. */
  names: () => string[]
  /** For what can be sent twice without harm: nobody has to be asked. */
  isRepeatable: () => boolean
  /** Looks whether it has been done meanwhile, by whomever, and answers in the place of a request without an answer. */
  findDone?: () => Promise<Result | undefined>
}

/** What a request has led to; or what was found in its place, which may be somebody else's. */
export interface Outcome<Result> {
  result: Result
  isFound: boolean
}

/** The backend has said no in words that can be read, or the request never went out. */
export const isUndone = (error: unknown) =>
  error instanceof GivenUp ||
  (error instanceof ApiError && error.code !== undefined) ||
  (error instanceof TransportError && !error.mayBeDone)

/** Lets pages look again at what somebody else may have done, or the request after all. */
export function tellFailure(error: unknown) {
  if (!isUndone(error)) bus.emit('unanswered', undefined)
  else if (error instanceof ApiError) bus.emit('refused', undefined)
}

/**
 * For what makes something new each time it is sent, like an order. From before the request until an answer that can be
 * read, a mark says that it may have arrived, and the person is asked before a second one is made, however often he has
 * left or the phone has closed the app meanwhile.
 */
export function useSendOnce<Result>({ names, isRepeatable, findDone }: Options<Result>) {
  const isMarked = () => !isRepeatable() || Boolean(findDone)
  let isUnsure = false
  const look = async () => (isUnsure ||= isMarked() && (await sendings.has(...names())))

  /** The same may be on its way from elsewhere. What is refused leaves nothing to ask about. */
  async function awaitOthers() {
    const others = isMarked() ? names().flatMap(name => underWay.get(name) ?? []) : []
    const errors = await Promise.all(others)
    isUnsure ||= errors.includes(undefined)
  }

  /** Looks for what a request without an answer has led to; and for somebody else's work where that `mayBeThere`. */
  async function findOutcome(mayBeThere = false): Promise<Outcome<Result> | undefined> {
    const result = (await look()) || mayBeThere ? await findDone?.().catch(() => undefined) : undefined
    return result === undefined ? undefined : { result, isFound: true }
  }

  async function unmark(marks = names()) {
    isUnsure = false
    await sendings.remove(...marks)
  }

  /** Who has left before it went out has thought better of it: `isHere` tells. */
  async function sendOnce(send: () => Promise<Result>, isHere = () => true): Promise<Outcome<Result>> {
    // The answer may end the session, and then nobody is there to be named.
    const marks = names()
    // It is to be there when the person is asked to look for it.
    await awaitOthers()
    const found = await findOutcome(!isRepeatable())
    if (found) return found
    if (!isHere()) throw new GivenUp()
    if (isUnsure && !isRepeatable()) {
      const { confirm } = await showModal({ ...lostAnswer, confirmText: '仍要提交' })
      if (!confirm) throw new GivenUp()
    }
    try {
      if (isMarked()) {
        isUnsure = true
        await sendings.add(...marks)
      }
      return { result: await send(), isFound: false }
    } catch (error) {
      if (isUndone(error)) await unmark(marks)
      tellFailure(error)
      // Who has left looks when he comes back, and waits for no second question until then.
      const isAwaited = isHere() && names()[0] === marks[0]
      const outcome = isAwaited && (await findOutcome(error instanceof ApiError))
      if (!outcome) throw error
      return outcome
    }
  }

  return { look, awaitOthers, sendOnce, findOutcome, unmark }
}
