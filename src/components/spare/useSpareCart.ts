import { computed, watch, type Ref } from 'vue'
import type { Id, Paging } from '@/common/api'
import { eachRecord } from '@/components/list/eachRecord'
import type { PagedListState, RecordPage } from '@/components/list/usePagedList'
import { toast } from '@/runtime'

interface Spare {
  productName: string
  productModel?: string
  stockNum: number
}

/** A spare that somebody takes. */
export type CartLine<Item extends Spare> = Item & {
  count: number
  checked: boolean
}

interface Options<Item extends Spare> {
  lines: Ref<CartLine<Item>[]>
  /** The spares to choose from. */
  list: PagedListState<Item>
  idOf: (spare: Item) => Id
  /** Finds it again, perhaps among hundreds with the same name. */
  search: (spare: Item) => (paging: Paging) => Promise<RecordPage<Item>>
}

/**
 * What somebody takes. Any number of counters may show a spare, but it has one line: with the number and the tick that the
 * person has given it, and the stock that the backend has told last.
 */
export function useSpareCart<Item extends Spare>({ lines, list, idOf, search }: Options<Item>) {
  const isSame = (one: Item) => (other: Item) => String(idOf(one)) === String(idOf(other))
  const find = (spare: Item) => lines.value.find(isSame(spare))

  const chosen = computed(() => lines.value.filter(({ checked }) => checked))

  // What comes back as a draft has the stock of its day.
  watch(
    () => [...list.dataList, ...lines.value],
    () => {
      for (const spare of list.dataList) {
        const line = find(spare)
        if (line) line.stockNum = spare.stockNum
      }
    },
  )

  async function renew(line: CartLine<Item>) {
    for await (const spare of eachRecord(search(line)))
      if (isSame(line)(spare)) return (line.stockNum = spare.stockNum)
    // The store no longer has it.
    line.stockNum = 0
  }

  return {
    lines,
    /** Goes out with the next request. */
    chosen,
    countOf: (spare: Item) => find(spare)?.count ?? 0,

    /** How many the person wants of what the list shows. A spare whose number has changed is wanted again. */
    setCount(spare: Item, count: number) {
      const line = find(spare)
      if (line && count) Object.assign(line, { count, checked: true })
      else if (line) lines.value = lines.value.filter(one => one !== line)
      else if (count) lines.value = [...lines.value, { ...spare, count, checked: true }]
    },

    remove(gone: readonly CartLine<Item>[]) {
      lines.value = lines.value.filter(line => !gone.includes(line))
    },

    /** Others take spares, too. One answer brings today's stock of all that the list shows; the rest is searched for. */
    async renewStock() {
      await list.renew()
      const hidden = lines.value.filter(line => !list.dataList.some(isSame(line)))
      // There may be a hundred: several are asked about at a time.
      while (hidden.length) await Promise.allSettled(hidden.splice(0, 6).map(renew))
    },

    /** Says how many are left where the person wants more. */
    isInStock() {
      const short = chosen.value.find(({ count, stockNum }) => count > (stockNum || 0))
      if (!short) return true
      const { productName, productModel = '', stockNum } = short
      toast(`${productName} ${productModel} ${stockNum ? `只剩${stockNum}件` : '已无库存'}`)
      return false
    },
  }
}

export type SpareCart<Item extends Spare> = ReturnType<typeof useSpareCart<Item>>
