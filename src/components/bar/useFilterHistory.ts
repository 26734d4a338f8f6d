import { computed, shallowRef } from 'vue'
import type { Id } from '@/common/api'
import { flattenTreeToList } from '@/common/utils'
import { storage } from '@/platform/storage'

interface Kind {
  /** The fields of a choice that hold its id and its name. */
  id: string
  text: string
  /** Choosing a node means all below it, too; this field of an entry holds their ids, its own first. */
  below?: string
  /** Starts with popular choices. */
  isSeeded?: boolean
}

/** What the filters keep, by storage key. */
const kinds = {
  'history-team-list': { id: 'tenantId', text: 'teamName' },
  'history-goodat-list': { id: 'goodAtId', text: 'goodAtName' },
  'history-region-list': { id: 'areaCode', text: 'label' },
  'device-type-list': { id: 'deviceTypeId', text: 'label' },
  /** Spare categories where the stock is asked for a single one, where for all below it, and of purchase requests. */
  'spare.historySpareTypeList': { id: 'id', text: 'name', isSeeded: true },
  'spare.historySpareTypeList.all': { id: 'id', text: 'name', below: 'deviceTypeIds' },
  'sparePartPurchase.historySpareTypeList': {
    id: 'id',
    text: 'name',
    below: 'deviceTypeIds',
    isSeeded: true,
  },
  /** Each warehouse has its own. */
  'spare.historyLocationList': { id: 'id', text: 'name', below: 'locationIds' },
} satisfies Record<string, Kind>

export type HistoryName = keyof typeof kinds

/** An entry, or the node of a tree that it is made from. */
type Entry = Record<string, unknown>

const maxEntries = 6

/**
 * The last choices of a filter, newest first. Filters of the same kind share them; with a `scope`, those of the same
 * scope.
 */
export function useFilterHistory(name: HistoryName, scope?: Id) {
  const { id, text, below, isSeeded }: Kind = kinds[name]
  const key = scope === undefined ? name : `${name}.${scope}`
  const stored = () => storage.get<Entry[]>(key)
  const entries = shallowRef(stored() ?? [])

  const entryOf = (node: object) => {
    const { [id]: value, [text]: label } = node as Entry
    const ids = below && flattenTreeToList([node]).map(one => (one as Entry)[id])
    return { [id]: value, [text]: label, ...(below && { [below]: ids }) } as Entry
  }

  /** What the backend is asked for: the id, or those of the node and all below it, joined by commas. */
  const valueOf = (entry: Entry) => (below ? [entry[below] ?? entry[id]].flat().join(',') : entry[id]) as Id

  return {
    fields: { id, text },

    /** For a `FilterItem`. */
    options: computed(() =>
      entries.value.map(entry => ({ text: entry[text] as string, value: valueOf(entry) })),
    ),

    /** The node that the value of a filter stands for; its own id will do. */
    find: <Node extends object>(tree: readonly Node[], value: unknown) =>
      flattenTreeToList(tree).find(node =>
        [valueOf(entryOf(node)), (node as Entry)[id]].some(known => String(known) === String(value)),
      ),

    /** Gives the value for the filter. A choice that is there already keeps its place. */
    add(node: object) {
      const entry = entryOf(node)
      const isSame = (other: Entry) => String(other[id]) === String(entry[id])
      const known = stored() ?? []
      entries.value = known.some(isSame)
        ? known.map(other => (isSame(other) ? entry : other))
        : [entry, ...known].slice(0, maxEntries)
      storage.set(key, entries.value)
      return valueOf(entry)
    },

    /** The first time, popular choices are offered from the next opening on. */
    seed(tree: readonly object[]) {
      if (!isSeeded || stored()) return
      const popular = flattenTreeToList(tree).filter(node => (node as Entry).popular)
      storage.set(key, popular.slice(0, maxEntries).map(entryOf))
    },
  }
}
