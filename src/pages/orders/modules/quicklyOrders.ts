import * as api from '@/common/api'
import { billTypeEnu, outRepairStateMap, outRepairStatusEnu, outRepairTabs } from '@/common/constant'
import { timeObjFormat } from '@/common/help'
import { rows } from '@/common/service'
import { defineOrders } from '@/components/list/orderTable'
import { openPage } from '@/router'

const { label } = outRepairStateMap

/** Unfinished and finished orders have lists of their own. */
const lists: Record<string, typeof api.quicklyAllOrder | undefined> = {
  未完结: api.quicklyPendingOrder,
  已完结: api.quicklyCompleteOrder,
}

/** What an individual customer has ordered from the platform. */
export const quicklyOrders = defineOrders({
  noun: '订单',
  hint: '可在首页快速报修',
  type: billTypeEnu.out_repair,
  renewsOnShow: true,
  tabs: [
    {
      name: '未完结',
      states: outRepairTabs([
        'wait_receive',
        'wait_repair',
        'repairing',
        'wait_rectify',
        'rectifying',
        'wait_check',
        'transferring',
      ]),
    },
    {
      name: '已完结',
      states: outRepairTabs([
        'complete',
        'timeout',
        'complete_warranty',
        'timeout_warranty',
        'repair_fail',
        'cancel',
      ]),
    },
    { name: '全部' },
  ],
  filters: { queryUnpaidOnly: false },
  load({ queryUnpaidOnly, ...query }, tab) {
    const title = tab?.name ?? '全部'
    const ask = lists[title]
    if (ask) return ask({ ...query, title })
    // Bills may be owed in any state.
    return api.quicklyAllOrder({ ...query, title, ...(queryUnpaidOnly && { queryUnpaidOnly }) })
  },
  card: order => ({
    title: order.repNumber,
    lead: '设备名称',
    label: label(order.state),
    rows: rows({
      设备名称: order.deviceName,
      故障描述: { content: order.faultDesc, line: 2 },
      报修时间: timeObjFormat(order.createdTime),
      维修期限: { content: timeObjFormat(order.repExpEndTime), tone: 'blue' },
    }),
  }),
  open: ({ id, state }) => id && openPage('outRepairDetail', { id, orderType: 2, state }),
})

export const isWaiting = (state: number) => state === outRepairStatusEnu.wait_receive
