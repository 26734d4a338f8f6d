import { computed } from 'vue'
import type { Id, Warehouse } from '@/common/api'
import { toast, useKept } from '@/runtime'
import { useFilters } from './useFilters'
import { usePageData, type PageDataState } from './usePageData'

/** Why there is nothing to see, or to choose from. */
export const noWarehouse = '未获取到你可以访问的备件库，请重试或联系管理员设置'

interface Options<Values> {
  /** The warehouse that is open at first. */
  start?: Id
  /** Filters that the page was opened with, for that warehouse alone. */
  given?: Partial<Values>
  /** All warehouses go by the same filters. */
  isShared?: boolean
}

/**
 * A tab for each warehouse that the person may use, for a `PubTabs` and a `usePagedList` that waits for `current`. Each
 * remembers its filters.
 */
export function useWarehouseTabs<Values extends object>(
  load: () => Promise<Warehouse[] | null>,
  empty: Values,
  { start, given, isShared }: Options<Values> = {},
) {
  const filters = useFilters({ ...empty, ...given })
  const open = useKept('warehouse', start)
  const remembered = useKept<Record<string, string>>('warehouseFilters', {})

  const warehouses: PageDataState<Warehouse[]> = usePageData(async () => {
    const found = (await load()) ?? []
    if (!found.length && !warehouses.data) toast(noWarehouse)
    return found
  })

  const list = computed(() => warehouses.data ?? [])
  const index = computed({
    get: () =>
      Math.max(
        list.value.findIndex(({ warehouseId }) => String(warehouseId) === String(open.value)),
        0,
      ),
    set(next) {
      const [before, after] = [index.value, next].map(place => list.value[place]!.warehouseId)
      if (!isShared && before !== after) {
        remembered.value = { ...remembered.value, [before!]: JSON.stringify(filters.applied) }
        filters.set({ ...empty, ...JSON.parse(remembered.value[after!] ?? '{}') })
      }
      open.value = after
    },
  })

  return {
    /** For a `DataState`, while there are no tabs. */
    warehouses,
    list,
    index,
    current: computed(() => list.value[index.value]),
    /** Those of the open tab. */
    filters,
  }
}
