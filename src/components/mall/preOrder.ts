import type { Commodity, Id, OrderLine, SkuQuantity } from '@/common/api'
import { fromCents, toCents } from '@/common/utils'
import type { PreOrderGroup } from '@/router'

/* Every sum of the mall is reckoned here. Small parts cost fractions of a cent: only the sum is rounded. */

type Price = Id | null | undefined
const yuan = (price: Price) => Number(price ?? 0)

const sum = <Item>(items: readonly Item[], yuanOf: (item: Item) => number) =>
  fromCents(toCents(items.reduce((total, item) => total + yuanOf(item), 0)))

/** What goods cost with tax, in yuan. */
export const totalOf = (lines: readonly { price?: Price; purchaseNumber: Id }[]) =>
  sum(lines, ({ price, purchaseNumber }) => yuan(price) * Number(purchaseNumber))

const taxOf = (lines: readonly OrderLine[]) =>
  // What lacks one of its two prices says nothing of its tax.
  sum(lines, ({ price, nakedPrice, purchaseNumber }) =>
    price && nakedPrice ? (yuan(price) - yuan(nakedPrice)) * purchaseNumber : 0,
  )

/** The goods of one supplier, as they go on to be ordered. Their freight is asked for there. */
export const toPreOrder = (
  { channelId, channelName }: Pick<Commodity, 'channelId' | 'channelName'>,
  list: OrderLine[],
): PreOrderGroup => ({
  channelId,
  channelName,
  unitPrice: totalOf(list),
  tax: taxOf(list),
  freight: '0.00',
  list,
})

/** What all suppliers get, with freight. */
export const orderTotal = (settlements: readonly { unitPrice: string; freight: Id }[]) =>
  sum(settlements, ({ unitPrice, freight }) => Number(unitPrice) + Number(freight))

export const toSkus = (lines: readonly SkuQuantity[]): SkuQuantity[] =>
  lines.map(({ channelId, extSkuId, purchaseNumber }) => ({ channelId, extSkuId, purchaseNumber }))
