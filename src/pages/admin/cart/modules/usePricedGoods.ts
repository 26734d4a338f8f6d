import { computed, shallowRef } from 'vue'
import * as api from '@/common/api'
import { toPreOrder, totalOf } from '@/components/mall/preOrder'
import type { PreOrderGroup } from '@/router'
import { onPageShow, useKept } from '@/runtime'

type Article = Pick<api.Commodity, 'channelId' | 'extSkuId'>

/** What tells an article from those of all suppliers. */
export const articleKey = ({ channelId, extSkuId }: Article) => `${channelId}/${extSkuId}`

/** The goods of an order at today's prices: the page may come up again long after they were chosen. */
export function usePricedGoods(ordered: readonly PreOrderGroup[], isFromCart: boolean) {
  const offers = shallowRef(new Map<string, api.Commodity>())

  async function askPrices(header?: api.Header) {
    const [first] = ordered.flatMap(({ list }) => list)
    if (!first) return
    const { channelId, extSkuId } = first
    const found = isFromCart
      ? ((await api.queryCartList(undefined, header)) ?? [])
      : [{ ...first, commodityInfo: await api.queryProductDetail({ channelId, extSkuId }, header) }]
    offers.value = new Map(
      found.flatMap(line => (line.commodityInfo ? [[articleKey(line), line.commodityInfo]] : [])),
    )
  }

  const isBegun = useKept('isBegun', false)
  onPageShow(() => {
    // They have just been chosen.
    if (isBegun.value) askPrices(api.background).catch(() => {})
    isBegun.value = true
  })

  function priced(line: api.OrderLine): api.OrderLine {
    const { price, nakedPrice, taxRate } = offers.value.get(articleKey(line)) ?? line
    return {
      ...line,
      price,
      nakedPrice,
      // Some suppliers say 13 for 0.13.
      taxRate: Number(taxRate) > 1 ? Number(taxRate) / 100 : taxRate,
      itemPrice: isFromCart ? Number(totalOf([{ ...line, price }])) : price,
    }
  }
  const groups = computed(() => ordered.map(group => toPreOrder(group, group.list.map(priced))))

  return { groups, askPrices }
}
