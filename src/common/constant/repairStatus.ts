/** States of in-house repair and maintenance orders. */
export const repairStatusEnu = {
  draft: 10,
  approving: 11,
  refused: 12,
  running: 31,
  completed: 32,
  accepting: 35,
  assigning: 37,
  pending: 38,
  hang: 39,
  timeout: 40,
  cancel: 46,
} as const

export const outRepairStatusEnu = {
  wait_audit: 701,
  wait_assign: 702,
  wait_receive: 703,
  wait_check: 704,
  wait_repair: 705,
  transferring: 706,
  repairing: 707,
  wait_rectify: 708,
  rectifying: 709,
  complete_warranty: 710,
  timeout_warranty: 711,
  complete: 712,
  timeout: 713,
  repair_fail: 714,
  audit_fail: 715,
  cancel: 716,
  hang: 718,
} as const

export interface StatusOption {
  label: string
  value: number
}

/* What the status filters offer, in this order. */

export const maintainStatusList: StatusOption[] = [
  { label: '草稿', value: repairStatusEnu.draft },
  { label: '待审批', value: repairStatusEnu.approving },
  { label: '待分配', value: repairStatusEnu.assigning },
  { label: '待维护', value: repairStatusEnu.pending },
  { label: '维护中', value: repairStatusEnu.running },
  { label: '待验收', value: repairStatusEnu.accepting },
  { label: '已完成', value: repairStatusEnu.completed },
  { label: '审批失败', value: repairStatusEnu.refused },
  { label: '超时完成', value: repairStatusEnu.timeout },
]

export const repairStatusList: StatusOption[] = [
  ...maintainStatusList.map(({ label, value }) => ({ label: label.replace('维护', '维修'), value })),
  { label: '挂起', value: repairStatusEnu.hang },
  { label: '已取消', value: repairStatusEnu.cancel },
]

/** States of after-sales orders: they need no approval and no acceptor of the company. */
export const saleRepairStatusList: StatusOption[] = [
  { label: '待接单', value: outRepairStatusEnu.wait_receive },
  { label: '待维修', value: outRepairStatusEnu.wait_repair },
  { label: '转派中', value: outRepairStatusEnu.transferring },
  { label: '维修中', value: outRepairStatusEnu.repairing },
  { label: '挂起中', value: outRepairStatusEnu.hang },
  { label: '待验收', value: outRepairStatusEnu.wait_check },
  { label: '待整改', value: outRepairStatusEnu.wait_rectify },
  { label: '整改中', value: outRepairStatusEnu.rectifying },
  { label: '已完成(质保中)', value: outRepairStatusEnu.complete_warranty },
  { label: '超时完成(质保中)', value: outRepairStatusEnu.timeout_warranty },
  { label: '已完成', value: outRepairStatusEnu.complete },
  { label: '超时完成', value: outRepairStatusEnu.timeout },
  { label: '维修失败', value: outRepairStatusEnu.repair_fail },
  { label: '审批失败', value: outRepairStatusEnu.audit_fail },
  { label: '已取消', value: outRepairStatusEnu.cancel },
]

export const outRepairStatusList: StatusOption[] = [
  { label: '待审批', value: outRepairStatusEnu.wait_audit },
  { label: '待指定验收人', value: outRepairStatusEnu.wait_assign },
  ...saleRepairStatusList,
]

/** The label of every state that a repair, maintenance or out-repair order can have. */
export const repairAllStatusMap: Record<number, string> = Object.fromEntries(
  [...repairStatusList, ...outRepairStatusList].map(({ label, value }) => [value, label]),
)
