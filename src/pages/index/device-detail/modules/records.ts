import * as api from '@/common/api'
import { billTypeEnu, outRepairStateMap } from '@/common/constant'
import { dayRange } from '@/common/help'
import { inspectionFamilies, type InspectionType } from '@/components/inspection/families'
import * as service from '@/common/service'
import { defineOrders } from '@/components/list/orderTable'
import { orderCard } from '@/components/order/orderRows'
import { openPage } from '@/router'

/* What was done on a device. */

const filters: { assetId: api.Id } = { assetId: '' }

export const inspectionRecords = (type: InspectionType) => {
  const { getDeviceRecordList, pages, word } = inspectionFamilies[type]
  return defineOrders({
    noun: `${word}记录`,
    filters,
    load: getDeviceRecordList,
    card: plan => ({ lead: '计划名称', rows: plan.contentList }),
    open: ({ id, planId }) => openPage(pages.records, { id, planId }),
  })
}

export const repairRecords = defineOrders({
  noun: '维修记录',
  type: billTypeEnu.repair,
  filters,
  load: query => api.inHouse.repair.getDeviceList(query),
  card: order => orderCard(order, { ofDevice: true }),
  open: ({ id }) => openPage('repairDetail', { type: billTypeEnu.repair, id }),
})

export const outRepairRecords = defineOrders({
  noun: '委外维修单',
  type: billTypeEnu.out_repair,
  filters: {
    ...filters,
    searchName: '',
    /** First and last day. */
    time: [] as string[],
    states: [] as number[],
  },
  search: {
    placeholder: '请输入维修员名称、设备名称或设备编号',
    prop: 'searchName',
    groups: [
      { title: '报修时间', prop: 'time' },
      {
        title: '维修单状态',
        prop: 'states',
        type: 'checkbox',
        max: 8,
        options: outRepairStateMap.options([
          'wait_receive',
          'wait_repair',
          'repairing',
          'wait_rectify',
          'rectifying',
          'wait_check',
          'complete',
          'timeout',
          'cancel',
          'repair_fail',
          'complete_warranty',
          'timeout_warranty',
          'audit_fail',
          'transferring',
          'hang',
        ]),
      },
    ],
  },
  load({ time, states, ...query }) {
    const [startTime, endTime] = dayRange(time)
    return service.getDeviceOutRepairRecordList({ ...query, states: states.join(','), startTime, endTime })
  },
  card: order => ({ title: order.repNumber, lead: '故障描述', rows: order.contentList }),
  open: ({ assetId = '', id }) => openPage('outRepairDetail', { type: billTypeEnu.out_repair, assetId, id }),
})

/** The spares that the company keeps for it. */
export const companySpares = defineOrders({
  noun: '内部备件',
  filters,
  size: 5,
  load: service.getDeviceProducts,
  card: spare => ({ title: spare.productName, rows: spare.contentList }),
})
