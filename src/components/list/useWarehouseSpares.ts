import * as api from '@/common/api'
import { libraryRule } from '@/common/constant'
import { useLoginStore } from '@/store/modules/loginStore'
import { usePagedList } from './usePagedList'
import { useWarehouseTabs } from './useWarehouseTabs'

/** The field of the query that takes the keyword. */
type Keyword = 'searchName' | 'appParams'

interface Start {
  warehouseId?: string
  productName?: string
}

/** Companies see their stores, operators the warehouses of the park. */
const owners = {
  company: { findWarehouses: () => api.getHouses(), findSpares: api.fetchProducts },
  park: {
    findWarehouses: () => api.querySpareTabsList({ ruleType: libraryRule }),
    findSpares: api.querySpareList,
  },
}

/** The spares that lie in the person's warehouses, for `WarehouseSpares`. */
export function useWarehouseSpares(
  owner: keyof typeof owners,
  keyword: Keyword,
  { warehouseId, productName = '' }: Start = {},
) {
  const { findWarehouses, findSpares } = owners[owner]
  const tenantId = owner === 'company' ? useLoginStore().userInfo.tenantId : undefined
  const tabs = useWarehouseTabs(
    findWarehouses,
    { [keyword]: '', categoryId: '', locationIdList: '' },
    { start: warehouseId, given: { [keyword]: productName } },
  )
  const list = usePagedList({
    httpRequestApi: findSpares,
    searchParams: () => ({
      ...tabs.filters.applied,
      tenantId,
      warehouseId: tabs.current.value?.warehouseId,
    }),
    checkParam: () => Boolean(tabs.current.value),
    // People come back from taking some. The park has thousands, and its page knows which one was opened.
    renewsOnShow: owner === 'company',
  })
  return { ...tabs, keyword, tenantId, spares: list }
}
