import * as api from '@/common/api'
import {
  approveTypeMap,
  billTypeEnu,
  defineStates,
  purchaseStateMap,
  repairOrderTypeMap,
} from '@/common/constant'
import { dayRange, overdueLabel } from '@/common/help'
import { rows } from '@/common/service'
import { defineOrders } from '@/components/list/orderTable'
import { openPage } from '@/router'

const { codes, label, options } = purchaseStateMap

/** Whether suppliers have made an offer. */
export const quotationStateMap = defineStates({
  none: { code: 2001, title: '未报价', tone: 'azure' },
  offered: { code: 2002, title: '已报价', tone: 'amber' },
  accepted: { code: 2003, title: '已采纳', tone: 'green' },
})

/** Nothing can be late any more in the other states. */
const open: readonly number[] = [
  codes.confirming,
  codes.waiting,
  codes.auditing,
  codes.reauditing,
  codes.paying,
  codes.buying,
  codes.returned,
  codes.refused,
]

export const isLate = ({ overdueTime, state }: api.PurchaseRequest) =>
  Number(overdueTime) > 0 && open.includes(state)

/** The orders of the list, by what comes first; each has two directions. */
export const purchaseSorts = {
  recommended: {
    xfields: 'pm.state,pm.urgency,pm.application_time',
    xorders: { desc: 'asc,asc,desc', asc: 'asc,asc,asc' },
  },
  overdue: { xfields: 'pm.overdue_state,pm.overdue_time', xorders: { desc: 'desc,desc', asc: 'desc,asc' } },
} as const

export const isOverdue = 2

/** Every purchase of the platform. */
export const purchaseOrders = defineOrders({
  noun: '采购单',
  type: billTypeEnu.purchase,
  filters: {
    searchName: '',
    state: '',
    overdueState: '',
    auditStep: '',
    time: [] as string[],
    deviceTypeIds: '',
    xfields: purchaseSorts.recommended.xfields as string,
    xorders: purchaseSorts.recommended.xorders.desc as string,
  },
  search: {
    prop: 'searchName',
    placeholder: '请输入申请人\\名称\\型号搜索',
    groups: [
      {
        title: '采购单状态',
        prop: 'state',
        options: options([
          'confirming',
          'waiting',
          'auditing',
          'paying',
          'buying',
          'done',
          'returned',
          'cancelled',
          'refused',
        ]),
      },
      {
        title: '逾期',
        prop: 'overdueState',
        options: [
          { text: '逾期', value: isOverdue },
          { text: '无', value: 1 },
        ],
      },
      {
        title: '审批节点',
        note: '查询尚未完成的审批节点',
        prop: 'auditStep',
        options: Object.entries(approveTypeMap).map(([value, text = '']) => ({
          text: text.replace('审批', ''),
          value,
        })),
      },
      { title: '申请时间', prop: 'time' },
    ],
    fields: ['deviceTypeIds'],
  },
  load({ time, ...query }) {
    const [applicationStartDate, applicationEndDate] = dayRange(time)
    return api.fetchPurchaseList({ ...query, applicationStartDate, applicationEndDate })
  },
  card: (purchase: api.PurchaseRequest) => ({
    title: purchase.purchaseNum,
    lead: '采购内容',
    label: label(purchase.state),
    rows: rows({
      采购内容: { content: purchase.content, line: 2 },
      申请人: `${purchase.supplyUserName || '-'}（${purchase.applyUnit || '-'}）`,
      申请时间: {
        content: purchase.applicationTime || '-',
        badge: isLate(purchase) && overdueLabel(purchase.overdueTime! * 1000),
      },
      关联维修单类别: repairOrderTypeMap[purchase.repairOrderType ?? 0],
      客户企业: purchase.companyName,
      合计金额: {
        type: 'amount',
        content: purchase.totalTruePrice,
        show: Number(purchase.totalTruePrice) > 0,
      },
      待处理人: {
        type: 'phone',
        content: purchase.pendingUsers?.map(({ nickname, name, phone }) => ({
          name: nickname || name,
          phone,
        })),
      },
    }),
  }),
  open: ({ id }) => openPage('purchaseOrderDetail', { id, source: 'back' }),
  size: 5,
})
