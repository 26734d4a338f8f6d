import * as api from '@/common/api'
import { overdueLevelMap, releasedStatusList, repairStateMap } from '@/common/constant'
import type { SortItem } from '@/components/bar/PubSortTabs.vue'
import type { FilterGroup } from '@/components/list/orderTable'

/** What a list of repair orders goes by; the empty one shows all. */
export const noFilters = {
  states: [] as (string | number)[],
  searchName: '',
  orderType: '',
  overdueLevel: '',
  inContract: '',
  /** One company, until the operator searches himself. */
  tenantId: '',
  /** One repairman. */
  repUserId: '',
  /** A value of `sortTypes`. */
  sortType: 1,
}

export type RepairFilters = typeof noFilters

/** How the backend numbers the orders of a list. */
export const sortTypes = { default: { desc: 1, asc: 2 }, overdue: { desc: 4, asc: 3 } }

interface RepairKind {
  name: string
  load: (query: api.AdminRepairQuery) => Promise<api.PageResult<api.AdminRepairRow>>
  /** Where the last order of the list is kept. */
  sortName: string
  sorts: SortItem[]
  groups: FilterGroup<RepairFilters>[]
  page: 'outRepairDetail' | 'adminInnerRepairDetail'
}

const recommended: SortItem = { name: '推荐', key: 'default', arrowType: 'both', arrow: 'Down' }
const states = { title: '订单状态', prop: 'states', type: 'checkbox', max: 8 } as const
const contract = { title: '设备', prop: 'inContract', options: [{ text: '协议外', value: 0 }] } as const

/** The orders that go to repair teams outside, and those that companies see to themselves. */
export const repairKinds: RepairKind[] = [
  {
    name: '委外维修',
    load: query => api.getAdminOutRepairList(query),
    sortName: 'admin-out-repair-list',
    sorts: [recommended, { name: '逾期', key: 'overdue', arrowType: 'both', arrow: 'Down' }],
    groups: [
      {
        title: '订单类别',
        prop: 'orderType',
        options: [
          { text: '整包', value: 1 },
          { text: '零散', value: 2 },
        ],
      },
      { ...states, options: releasedStatusList },
      { title: '逾期', prop: 'overdueLevel', options: overdueLevelMap.options() },
      contract,
    ],
    page: 'outRepairDetail',
  },
  {
    name: '内部维修',
    load: query => api.getAdminInnerRepairList(query),
    sortName: 'admin-inner-repair-list',
    sorts: [recommended],
    groups: [
      {
        ...states,
        options: repairStateMap.options([
          'assigning',
          'pending',
          'running',
          'accepting',
          'completed',
          'timeout',
          'hang',
        ]),
      },
      contract,
    ],
    page: 'adminInnerRepairDetail',
  },
]
