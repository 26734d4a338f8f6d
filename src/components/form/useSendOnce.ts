import { TransportError } from '@/common/api'
import { showModal, useKept } from '@/runtime'
import { GivenUp } from './useTask'

/**
 * For what makes something new each time it is sent, like an order. When the answer to the last try was lost, it may be
 * there already, and the person is asked before a second one is made.
 */
export function useSendOnce() {
  const isUnsure = useKept('isUnsure', false)

  return async function sendOnce<Result>(send: () => Promise<Result>) {
    if (isUnsure.value) {
      const { confirm } = await showModal({
        title: '可能已经提交成功',
        content: '上次提交没有收到回复。请先到列表中查看，以免重复提交。',
        confirmText: '仍要提交',
      })
      if (!confirm) throw new GivenUp()
    }
    try {
      const result = await send()
      isUnsure.value = false
      return result
    } catch (error) {
      isUnsure.value ||= error instanceof TransportError && error.mayBeDone
      throw error
    }
  }
}
