import { bus } from '@/common/bus'
import { navigateHelper, replacePage } from '@/router'
import { getPages, toast, usePage } from '@/runtime'

/** Leads on from a request that has been sent: to its order, or back to the order that it was written from. */
export function useSentRequest(type: number) {
  const { leavePage, isOnTop } = usePage()

  return async (
    ...[page, query]: Parameters<
      typeof replacePage<'repairDetail' | 'outRepairDetail' | 'quicklyOrderSuccess'>
    >
  ) => {
    // Lists below may not have held it in the state that it has now.
    bus.emit('changed', { type })
    // Whoever has gone on meanwhile stays where he is, and sees what has become of it there.
    if (!isOnTop() || getPages().at(-2)?.path === navigateHelper[page]) return leavePage('操作成功!')
    toast('操作成功!')
    replacePage(page, query)
  }
}
