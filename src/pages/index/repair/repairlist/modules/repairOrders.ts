import * as api from '@/common/api'
import { billTypeEnu, repairStateMap } from '@/common/constant'
import { defineOrders } from '@/components/list/orderTable'
import { orderCard } from '@/components/order/orderRows'
import { openPage } from '@/router'

const { codes, options } = repairStateMap

export const repairOrders = defineOrders({
  noun: '维修单',
  type: billTypeEnu.repair,
  tabs: [
    {
      name: '未完结',
      count: 'unfinished',
      states: options(['approving', 'assigning', 'pending', 'running', 'hang', 'accepting']).map(state =>
        state.value === codes.hang ? { ...state, text: '挂起中' } : state,
      ),
    },
    { name: '已完结', count: 'finished', states: options(['completed', 'timeout', 'refused']) },
    { name: '全部', count: 'total', filter: options() },
  ],
  /** 1 orders that concern the user, 2 all that he may see. */
  filters: { accessMode: 1 },
  countName: '数量',
  load: query => api.inHouse.repair.getList(query),
  loadCounts: api.getRecordNum,
  card: order => orderCard(order),
  open: ({ id, repNumber }) => openPage('repairDetail', { id, type: 1, repNumber }),
})
