import { defineStates } from './defineStates'
import { typesOf } from './documents'

export const auditStateMap = defineStates({
  none: { code: -1, title: '未发起', tone: 'blue' },
  started: { code: 100, title: '发起审批', tone: 'blue' },
  pendding: { code: 200, title: '审批中', tone: 'amber' },
  rejected: { code: 300, title: '审批失败', tone: 'red' },
  approved: { code: 400, title: '审批成功', tone: 'green' },
  waiting: { code: 500, title: '待审批', tone: 'blue' },
})

/** States of an approval, and the decisions that are sent for one. */
export const approveStatusEnu = auditStateMap.codes

/** What a document waits for when it waits for a park operator. */
export const operatorStepEnu = {
  audit: 1,
  transfer: 5,
  confirm: 7,
  price: 8,
  receive: 9,
  scan: 10,
  help: 11,
} as const

/** Bill types of what park operators decide on, by the tabs of their approval centre. */
export const operatorApprovals = {
  all: /* @__PURE__ */ typesOf('purchase', 'own_purchase', 'warehouse_out', 'warehouse_in', 'help', 'hang'),
  purchase: /* @__PURE__ */ typesOf('purchase', 'own_purchase'),
  stock: /* @__PURE__ */ typesOf('warehouse_out', 'warehouse_in'),
  repair: /* @__PURE__ */ typesOf('help', 'hang'),
}
