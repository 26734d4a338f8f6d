import type { Commodity, Id, OrderLine, SkuQuantity } from '@/common/api'
import { fromCents, toCents } from '@/common/utils'
import type { PreOrderGroup } from '@/router'

/* Every sum of the mall is reckoned here, in cents. */

type Priced = Pick<OrderLine, 'price' | 'nakedPrice' | 'purchaseNumber'>

const sum = <Item>(items: readonly Item[], centsOf: (item: Item) => number) =>
  items.reduce((total, item) => total + centsOf(item), 0)

/** What goods cost with tax, in yuan. */
export const totalOf = (lines: readonly Omit<Priced, 'nakedPrice'>[]) =>
  fromCents(sum(lines, ({ price, purchaseNumber }) => toCents(price, purchaseNumber)))

const taxOf = (lines: readonly Priced[]) =>
  fromCents(
    sum(
      lines,
      ({ price, nakedPrice, purchaseNumber }) =>
        toCents(price, purchaseNumber) - toCents(nakedPrice, purchaseNumber),
    ),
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
  fromCents(sum(settlements, ({ unitPrice, freight }) => toCents(unitPrice) + toCents(freight)))

export const toSkus = (lines: readonly SkuQuantity[]): SkuQuantity[] =>
  lines.map(({ channelId, extSkuId, purchaseNumber }) => ({ channelId, extSkuId, purchaseNumber }))
