import { watch } from 'vue'
import { useFilters, type Filters } from '@/components/list/useFilters'
import { storage } from '@/platform/storage'

export interface MallFilterValues {
  keywords: string
  priceLow: string
  priceHigh: string
  channelIds: number[]
}

const channelsKey = 'product.channelIds'

/** The filters of a list of goods. The suppliers that somebody wants stay, on all pages, until he wants others. */
export function useMallFilters<Own extends object>(own: Own): Filters<MallFilterValues & Own> {
  const start = {
    keywords: '',
    priceLow: '',
    priceHigh: '',
    channelIds: storage.get<number[]>(channelsKey) ?? [],
    ...own,
  }
  const filters = useFilters<MallFilterValues & Own>(start)
  const { draft, applied, confirm } = filters
  watch(
    () => applied.channelIds,
    ids => storage.set(channelsKey, ids),
  )
  return {
    ...filters,
    reset() {
      const { keywords, channelIds } = applied
      Object.assign(draft, start, { keywords, channelIds })
      confirm()
    },
  }
}

/** What the backend is asked for on all pages of the mall. */
export function toGoodsQuery({ keywords, priceLow, priceHigh, channelIds }: Readonly<MallFilterValues>) {
  const isTurned = priceLow && priceHigh && Number(priceLow) > Number(priceHigh)
  const [low, high] = isTurned ? [priceHigh, priceLow] : [priceLow, priceHigh]
  return { keywords, priceLow: low, priceHigh: high, channelIds: channelIds.join() }
}
