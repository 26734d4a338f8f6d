import * as api from '@/common/api'
import { billTypeEnu, outRepairStateMap, outRepairStatusList, outRepairTabs } from '@/common/constant'
import { rows } from '@/common/service'
import { defineOrders } from '@/components/list/orderTable'
import { openPage } from '@/router'

const { label } = outRepairStateMap

export const finishedStates = outRepairTabs(['complete', 'timeout', 'repair_fail', 'cancel'])

/** The company's orders to outside providers. */
export const outRepairOrders = defineOrders({
  noun: '委外维修单',
  type: billTypeEnu.out_repair,
  tabs: [
    {
      name: '未完结',
      count: 'unfinished',
      states: outRepairTabs([
        'wait_audit',
        'wait_assign',
        'wait_receive',
        'wait_repair',
        'repairing',
        'hang',
        'transferring',
        'wait_rectify',
        'rectifying',
        'wait_check',
        'audit_fail',
        'complete_warranty',
        'timeout_warranty',
      ]),
    },
    { name: '已完结', count: 'finished', states: finishedStates },
    { name: '全部', count: 'total', filter: outRepairStatusList },
  ],
  /** 1 orders that concern the user, 2 all of the company. */
  filters: { accessMode: 1, queryUnpaidOnly: false },
  countName: '数量',
  load: query => api.getOutRepairList(query),
  loadCounts: ({ accessMode }) => api.outRepairListCount({ accessMode }),
  card: order => ({
    title: order.repNumber,
    lead: '设备名称',
    label: label(order.state),
    rows: rows({
      设备名称: order.deviceName,
      故障描述: { content: order.faultDesc, line: 2 },
      报修时间: order.createdTime,
      设备部门: order.organName,
      维修期限: { content: order.repExpEndTime, tone: 'blue' },
    }),
  }),
  open: ({ id, orderType, state }) => openPage('outRepairDetail', { id, orderType, state }),
})
