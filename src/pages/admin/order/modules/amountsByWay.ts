import { rows } from '@/common/service'

/** What a purchase costs in the mall and elsewhere; nothing where it buys nothing. */
export const amountsByWay = (online?: number, offline?: number) =>
  rows({
    '合作供方-电商商城': { type: 'amount', content: online, show: Number(online) },
    线下采购: { type: 'amount', content: offline, show: Number(offline) },
  })
