import { purchaseWayMap, purchaseWays } from '@/common/constant'
import { rows } from '@/common/service'

/** What a purchase costs in the mall and elsewhere; nothing where it buys nothing. */
export const amountsByWay = (online?: number, offline?: number) =>
  rows({
    [purchaseWayMap[purchaseWays.mall]!]: { type: 'amount', content: online, show: Number(online) },
    [purchaseWayMap[purchaseWays.offline]!]: { type: 'amount', content: offline, show: Number(offline) },
  })
