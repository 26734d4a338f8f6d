import { defineStates } from './defineStates'

/** States of a bill. */
export const billStateMap = defineStates({
  unpaid: { code: 1, title: '待支付', tone: 'rust' },
  paid: { code: 2, title: '已支付', tone: 'green' },
  expired: { code: 3, title: '超时过期', tone: 'grey' },
  /** A card or e-bank payment is under way, or a bank transfer is being checked. */
  paying: { code: 4, title: '待确认', tone: 'azure' },
  /** The device's maker settles it later. */
  settling: { code: 5, title: '待结算', tone: 'amber' },
  closed: { code: 99, title: '已关闭', tone: 'silver' },
})

export const billTypeNames: Readonly<Record<number, string | undefined>> = {
  1: '维修报价单',
  2: '增补单',
  3: '备件采购单',
  4: '上门报价单',
  5: '维修报价单',
}

/** What is asked of the person about a bill depends on its type: only these two are told apart. */
export const billTypes = { quotation: 1, spares: 3 } as const

/** Payment channels. */
export const payments = { transfer: 3, card: 7, bank: 6, account: 8 } as const

export const paymentNames: Readonly<Record<number, string | undefined>> = {
  1: '微信支付',
  2: '微信小程序支付',
  3: '线下打款',
  4: '云闪付',
  5: '云闪付',
  6: '企业网银',
  8: '账期结算',
}

/** States of an application for an invoice. */
export const invoiceStateMap = defineStates({
  applied: { code: 921, title: '申请中', tone: 'azure' },
  issued: { code: 923, title: '已开发票', tone: 'green' },
  failed: { code: 924, title: '开票失败', tone: 'red' },
})

export const invoiceTypes = { special: 1, ordinary: 2 } as const

export const invoiceTypeMap: Readonly<Record<number, string | undefined>> = { 1: '专票', 2: '普票' }
export const invoiceWayMap: Readonly<Record<number, string | undefined>> = { 1: '纸质发票', 2: '电子发票' }
