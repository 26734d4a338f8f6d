import { ApiError, TransportError } from '@/common/api'
import { bus } from '@/common/bus'
import { sendings } from '@/platform/drafts'
import { showModal, toast } from '@/runtime'
import { GivenUp } from './useTask'

/** Begins the question to whoever sends again what may have arrived. */
export const lostAnswer = {
  title: '可能已经提交成功',
  content: '上次提交没有收到回复。请先查看是否已有记录，以免重复提交。',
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
  /** The mark of an earlier page may go while this one is open: what it was about has then arrived. */
  let isUnsure = false
  const look = async () => (isUnsure ||= isMarked() && (await sendings.has(...names())))
  void look()

  /** Looks for what a request without an answer has led to; and for somebody else's work where that `mayBeThere`. */
  async function findOutcome(mayBeThere = false): Promise<Outcome<Result> | undefined> {
    const result = (await look()) || mayBeThere ? await findDone?.().catch(() => undefined) : undefined
    return result === undefined ? undefined : { result, isFound: true }
  }

  async function unmark(marks = names()) {
    isUnsure = false
    await sendings.remove(...marks)
  }

  /** Whoever sends again what may have arrived is asked, and may hear of the first one while he reads. */
  async function askToRepeat(marks: string[]) {
    let hasArrived = false
    const stop = bus.on('sent', name => void (hasArrived ||= marks.includes(name)))
    const { confirm } = await showModal({ ...lostAnswer, confirmText: '仍要提交' })
    stop()
    if (confirm && hasArrived) toast('该单据已处理，请核对')
    if (!confirm || hasArrived) throw new GivenUp()
  }

  async function sendOnce(send: () => Promise<Result>): Promise<Outcome<Result>> {
    // The answer may end the session, and then nobody is there to be named.
    const marks = names()
    const found = await findOutcome(!isRepeatable())
    if (found) return found
    if (isUnsure && !isRepeatable()) await askToRepeat(marks)
    try {
      if (isMarked()) {
        isUnsure = true
        await sendings.add(...marks)
      }
      return { result: await send(), isFound: false }
    } catch (error) {
      if (isUndone(error)) await unmark(marks)
      tellFailure(error)
      // Nobody asks for somebody who has signed out meanwhile.
      const isHere = names()[0] === marks[0]
      const outcome = isHere && (await findOutcome(error instanceof ApiError))
      if (!outcome) throw error
      return outcome
    }
  }

  return { sendOnce, findOutcome, unmark }
}
