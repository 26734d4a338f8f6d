import { getPurchaseDetail, quiet, type Id } from '@/common/api'
import { purchaseStateMap } from '@/common/constant'

/** For the form of a request that was sent back: one that has been sent again takes no changes any more. */
export const findResubmitted = (purchaseId?: Id) =>
  purchaseId
    ? async () => {
        const { state } = await getPurchaseDetail({ id: purchaseId }, quiet)
        return state === purchaseStateMap.codes.returned ? undefined : true
      }
    : undefined
