import * as api from '@/common/api'
import { outRepairStateMap, outRepairTabs, saleRepairStatusList } from '@/common/constant'
import { rows } from '@/common/service'
import { defineOrders } from '@/components/list/orderTable'
import { openPage } from '@/router'
import { finishedStates, outRepairOrders } from '../../list/modules/outRepairOrders'

const { label } = outRepairStateMap

/** Orders about machines that the company has built, as it sees them. */
export const saleOrders = defineOrders({
  noun: '售后单',
  type: outRepairOrders.type,
  tabs: [
    {
      name: '未完结',
      count: 'unfinished',
      states: outRepairTabs([
        'wait_receive',
        'wait_repair',
        'repairing',
        'wait_rectify',
        'rectifying',
        'wait_check',
        'complete_warranty',
        'timeout_warranty',
      ]),
    },
    { name: '已完结', count: 'finished', states: finishedStates },
    { name: '全部', count: 'total', filter: saleRepairStatusList },
  ],
  countName: '数量',
  load: query => api.getMftroutRepairOrder({ ...query, queryRepExpEndTime: true }),
  loadCounts: () => api.mftrListCount(),
  card: order => ({
    title: order.repNumber,
    lead: '设备名称',
    label: label(order.state),
    rows: rows({
      设备名称: order.deviceName,
      故障现象: { content: order.faultDesc, line: 2 },
      报修时间: order.createdTime,
      报修企业: order.companyName,
      维修期限: { content: order.repExpEndTime, tone: 'blue', show: order.repExpEndTime },
      维修费用: { type: 'amount', content: order.totalPrice, show: order.totalPrice },
    }),
  }),
  open: ({ id, orderType, state }) =>
    openPage('outRepairDetail', { id, orderType, state, sourceSystem: 'manufacturerTamsel' }),
})
