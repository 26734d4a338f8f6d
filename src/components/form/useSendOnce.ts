import { ApiError, TransportError } from '@/common/api'
import { bus } from '@/common/bus'
import { sendings } from '@/platform/drafts'
import { showModal } from '@/runtime'
import { GivenUp } from './useTask'

interface Options<Result> {
  /** What the request makes something new for, by all its names. */
  names: () => string[]
  /** For what can be sent twice without harm: nobody has to be asked. */
  isRepeatable: () => boolean
  /** Looks whether a request without an answer has arrived, and answers in its place. */
  findSent?: () => Promise<Result | undefined>
}

/** The backend has said no in words that can be read, or the request never went out. */
export const isSettled = (error: unknown) =>
  error instanceof GivenUp ||
  (error instanceof ApiError && error.code !== undefined) ||
  (error instanceof TransportError && !error.mayBeDone)

/**
 * For what makes something new each time it is sent, like an order. From before the request until an answer that can be
 * read, a mark says that it may have arrived, and the person is asked before a second one is made, however often he has
 * left or the phone has closed the app meanwhile.
 */
export function useSendOnce<Result>({ names, isRepeatable, findSent }: Options<Result>) {
  const isMarked = () => !isRepeatable() || Boolean(findSent)
  /** The mark of an earlier page may go while this one is open: what it was about has then arrived. */
  let isUnsure = false
  const look = async () => (isUnsure ||= isMarked() && (await sendings.has(...names())))
  void look()

  /** What has arrived of a request without an answer, where somebody can tell. */
  const findArrived = async () => ((await look()) ? findSent?.().catch(() => undefined) : undefined)

  async function settle() {
    isUnsure = false
    await sendings.remove(...names())
  }

  async function sendOnce(send: () => Promise<Result>) {
    const arrived = await findArrived()
    if (arrived !== undefined) return arrived
    if (isUnsure && !isRepeatable()) {
      const { confirm } = await showModal({
        title: '可能已经提交成功',
        content: '上次提交没有收到回复。请先查看是否已有记录，以免重复提交。',
        confirmText: '仍要提交',
      })
      if (!confirm) throw new GivenUp()
    }
    try {
      if (isMarked()) {
        isUnsure = true
        await sendings.add(...names())
      }
      return await send()
    } catch (error) {
      if (!isSettled(error)) bus.emit('unanswered', undefined)
      else {
        await settle()
        if (error instanceof ApiError) bus.emit('refused', undefined)
      }
      const result = await findArrived()
      if (result === undefined) throw error
      return result
    }
  }

  return { sendOnce, findArrived, settle }
}
