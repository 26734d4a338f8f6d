/*
 * Joins the tabs of the warehouses to a paged list of the spares in the current one. The tabs hold
 * the chosen warehouse and the applied filters, from which the list builds its query.
 */
import * as api from '@/common/api'
import { usePagedList } from '@/components/list/usePagedList'
import { useWarehouseTabs } from '@/components/list/useWarehouseTabs'
import { useLoginStore } from '@/store/modules/loginStore'

/** The field of the query that takes the keyword. */
type Keyword = 'searchName' | 'appParams'

interface Start {
  warehouseId?: string
  productName?: string
}

/** The spares in the stores of the person's company, for `StoreSpares`. */
export function useStoreSpares(keyword: Keyword, { warehouseId, productName = '' }: Start = {}) {
  const { tenantId } = useLoginStore().userInfo
  const tabs = useWarehouseTabs(
    () => api.getHouses(),
    { [keyword]: '', categoryId: '', locationIdList: '' },
    { start: warehouseId, given: { [keyword]: productName } },
  )
  const list = usePagedList({
    httpRequestApi: api.fetchProducts,
    // A function, so that a request can take the filters and the warehouse as they are at that
    // moment.
    searchParams: () => ({
      ...tabs.filters.applied,
      tenantId,
      warehouseId: tabs.current.value?.warehouseId,
    }),
    // False while no warehouse is current, when `warehouseId` would be undefined.
    checkParam: () => Boolean(tabs.current.value),
  })
  return { ...tabs, keyword, tenantId, spares: list }
}
