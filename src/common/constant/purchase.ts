import { defineStates } from './defineStates'

type Texts = Readonly<Record<number, string | undefined>>

/** States of what is bought through the platform. Filters name those that they offer: two of them read alike. */
export const purchaseStateMap = defineStates({
  confirming: { code: 8000, title: '待确认', tone: 'teal' },
  waiting: { code: 8010, title: '待采购', tone: 'blue' },
  auditing: { code: 8020, title: '待审批', tone: 'amber' },
  paying: { code: 8030, title: '待付款', tone: 'lime' },
  reauditing: { code: 8035, title: '待审批', tone: 'amber' },
  buying: { code: 8040, title: '采购中', tone: 'lime' },
  arrived: { code: 8050, title: '到货待领', tone: 'azure' },
  done: { code: 8060, title: '已完成', tone: 'sky' },
  returned: { code: 8070, title: '驳回修改', tone: 'rust' },
  cancelled: { code: 8080, title: '已取消', tone: 'silver' },
  refused: { code: 8090, title: '审批失败', tone: 'red' },
})

/** How urgent a purchase is, in the order in which people choose. */
export const urgencyMap = defineStates({
  ordinary: { code: 3, title: '常规', tone: 'blue' },
  urgent: { code: 2, title: '紧急', tone: 'rust' },
  critical: { code: 1, title: '特急', tone: 'red' },
})

/** Where a purchase comes from: `purchaseFrom`. */
export const purchaseSources = { wholePackage: 1, independent: 2, scattered: 3, operations: 4 } as const
export const purchaseFromMap: Texts = { 1: '整包', 2: '独立', 3: '零散', 4: '运营' }

/** The kind of repair order that it buys for. */
export const repairOrderTypeMap: Texts = { 1: '整包', 2: '零散' }

/** How a line is bought. */
export const purchaseWays = { offline: 1, mall: 2 } as const
export const purchaseWayMap: Texts = { 1: '线下采购', 2: '合作供方-电商商城' }

/** The approvals that a purchase passes, each by itself: `subBillType` of a flow, `auditType` of its record. */
export const purchaseApprovals = { request: 1, seal: 2, payment: 3, writeOff: 4 } as const
export const approveTypeMap: Texts = { 1: '请购审批', 2: '用印审批', 3: '付款审批', 4: '核销审批' }

/* How far they are. */

/** `auditState`, before the order: the lines are locked once the request has passed and the seal is due. */
export const purchaseAudits = { none: 0, sealDue: 20 } as const
/** `financeAuditState`, after it. */
export const financeAudits = { none: 0, writeOffDue: 20, refused: 50 } as const

/** How suppliers outside the mall are paid: `paymentType`. */
export const purchasePayments = { monthly: 1, single: 2 } as const
export const purchasePaymentNames = { monthly: '合作供方月结', single: '非合作供方付款' } as const

/* The mall */

/** Its suppliers, in the order in which they are shown. */
export const mallChannels = [
  { value: 3, label: '京东工业' },
  { value: 4, label: '鑫方盛' },
  { value: 1, label: '震坤行' },
  { value: 2, label: '固安捷' },
]

export const onlineStatusMap = defineStates({
  unconfirmed: { code: 1, title: '未确认', tone: 'azure' },
  confirmed: { code: 2, title: '已确认', tone: 'sky' },
  cancelled: { code: 3, title: '已取消', tone: 'silver' },
  completed: { code: 4, title: '已完成', tone: 'green' },
})

/** How far the goods are: `messageState`. */
export const logisticsStatusMap: Texts = {
  1: '货品妥投',
  2: '货品拒收',
  3: '货品部分妥投',
  4: '货品派送中',
}

/* These two are picked by their place in the list. */
export const dateTypeMap = ['仅工作日', '工作日、节假日均可'] as const
export const deliverTypeMap = ['有货先发', '备齐发货'] as const
