import { navigateHelper, replacePage } from '@/router'
import { getPages, usePage } from '@/runtime'

/** Leads on from a request that has been sent: to its order, or back to the order that it was written from. */
export function useSentRequest() {
  const { leavePage, isOnTop } = usePage()

  return async (
    ...[page, query]: Parameters<
      typeof replacePage<'repairDetail' | 'outRepairDetail' | 'quicklyOrderSuccess'>
    >
  ) => {
    // Whoever has gone on meanwhile stays where he is, and sees what has become of it there.
    if (!isOnTop() || getPages().at(-2)?.path === navigateHelper[page]) return leavePage()
    replacePage(page, query)
  }
}
