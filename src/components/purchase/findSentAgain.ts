import { getPurchaseDetail, quiet, type Id } from '@/common/api'
import { purchaseStateMap } from '@/common/constant'

/**
 * For the form of a request that was sent back, when no answer has come: one that has been sent again takes no changes,
 * and has got these already.
 */
export const findSentAgain = (purchaseId?: Id) =>
  purchaseId
    ? async () => {
        const { state } = await getPurchaseDetail({ id: purchaseId }, quiet)
        return state === purchaseStateMap.codes.returned ? undefined : true
      }
    : undefined
