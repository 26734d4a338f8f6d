import * as api from '@/common/api'
import {
  billStateMap,
  billTypeNames,
  billTypes,
  outRepairStatusEnu,
  paymentNames,
  payments,
} from '@/common/constant'
import { fromCents, readTime, toCents } from '@/common/utils'
import { rows } from '../display'
import type { OrderView } from './outRepair'

/* Bills of orders to outside providers, and how they are paid. */

interface BillItem {
  item: string
  fee: api.Id
  number?: api.Id
  model?: string
}

interface ItemRow {
  name: string
  /** In yuan. */
  amount?: api.Id
  model?: string
  number?: api.Id
}

/** The items of a bill with their amounts; those of spare parts with the price of one piece. */
function itemsOf({ type, otherFee }: api.QuotationBill): ItemRow[] {
  let fees: { billItem?: BillItem[] } & Record<string, unknown>
  try {
    fees = (api.readJson(otherFee || '{}') ?? {}) as typeof fees
  } catch {
    return []
  }
  if (!fees.billItem) return Object.entries(fees).map(([name, fee]) => ({ name, amount: fee as api.Id }))
  return fees.billItem.map(({ item: name, fee, number = 1, model }) =>
    type === billTypes.spares
      ? { name, model, number, amount: fee }
      : { name, amount: fee && fromCents(toCents(fee, number)) },
  )
}

const { paid, paying, unpaid, settling } = billStateMap.codes

/** A payment that is not finished by then is cancelled. */
const paymentTime = 30 * 60_000

export const getOrderInfo = async (id: api.Id) => {
  const bill = await api.getOrderInfo({ id })
  if (!bill) return undefined
  const { state, reason, updateTime } = bill
  return {
    ...bill,
    items: itemsOf(bill),
    /** The maker of the device may pay later, together with everything else. */
    hasAccount: Boolean(bill.supportedPaymentType?.includes(payments.account)),
    /** Why the platform has sent a bank transfer back. */
    rejection: reason && state !== paid && state !== paying ? reason : undefined,
    deadline: updateTime ? readTime(updateTime).valueOf() + paymentTime : undefined,
    rows: rows({
      账单类型: billTypeNames[bill.type],
      账单编号: bill.quotationNumber,
      账单时间: bill.createdTime,
      支付渠道: paymentNames[bill.paymentType ?? 0],
      支付时间: bill.paymentTime,
      支付流水号: bill.paymentNumber,
    }),
  }
}

export type BillView = NonNullable<Awaited<ReturnType<typeof getOrderInfo>>>

/** Who looks at a bill, and in which order. */
export interface BillViewer {
  /** None when the bill was opened from a message. */
  view?: OrderView
  /** The device's maker repairs under warranty, and pays. */
  isAfterSales: boolean
  orderState: number
}

type Bill = Pick<BillView, 'type' | 'state' | 'totalPrice' | 'hasAccount' | 'isSpecialPerson'>

/** Larger bills need a contract. */
const contractCents = 20_000_00

const makerPays = ({ hasAccount, totalPrice }: Bill) =>
  hasAccount ? (toCents(totalPrice) > contractCents ? 'contract' : 'account') : 'pay'

const { wait_check, complete_warranty, timeout_warranty, complete, timeout } = outRepairStatusEnu
const accepted: readonly number[] = [complete_warranty, timeout_warranty, complete, timeout]

/** How the bill would be settled now from this side, whoever sits there. */
function roadOf(bill: Bill, { view, isAfterSales, orderState }: BillViewer) {
  if (bill.type !== billTypes.quotation) return 'pay'
  const isMaker = view === 'manufacturerTamsel'
  if (isAfterSales) return isMaker && accepted.includes(orderState) ? makerPays(bill) : undefined
  return !isMaker && orderState === wait_check ? 'pay' : undefined
}

/** What the person may do about a bill: pay it, or have it settled on account, for a large one with a contract. */
export function billOffer(bill: Bill, viewer: BillViewer) {
  const { view } = viewer
  const mayPay = view === 'tamsel' || (view === 'manufacturerTamsel' && bill.isSpecialPerson)
  const road = view === 'admin' ? undefined : roadOf(bill, viewer)
  if (road === 'pay') return mayPay && (bill.state === unpaid || bill.state === paying) ? road : undefined
  return bill.isSpecialPerson && bill.state === unpaid ? road : undefined
}

export const contractTip = '订单金额超过¥20000元，请与平台单独签订线下服务合同'

const makerTips = {
  pay: undefined,
  account: '此账单采用账期方式进行结算，本次无需付款',
  contract: contractTip,
}

/** Says who pays a bill, where that is not the one who looks at it or not now. */
export function billTip(bill: Bill, { view, isAfterSales }: BillViewer) {
  if (bill.type !== billTypes.quotation || (bill.state !== unpaid && bill.state !== settling))
    return undefined
  if (view === 'manufacturerTamsel')
    return isAfterSales ? makerTips[makerPays(bill)] : '设备已过质保期，此单由客户付款'
  if (!isAfterSales) return undefined
  return bill.state === unpaid
    ? '设备质保期内，此单由设备厂家付款，您无需付款'
    : '设备厂家已确认账单，待与平台结算'
}

export const postPayOnline = ({ id, totalPrice }: Pick<BillView, 'id' | 'totalPrice'>) =>
  api.postPayOnline({ quotationId: id, totalPrice, paymentTypeCode: payments.card })
export const confirmOrderPay = ({ id, totalPrice }: Pick<BillView, 'id' | 'totalPrice'>) =>
  api.confirmOrderPay({ quotationId: id, totalPrice, paymentTypeCode: payments.account })

/** The address at which an e-bank pays the bill; nothing while there is none. */
export const postPayCorpPayUrl = async (id: api.Id) => {
  const payment = await api.postPayCorpPayUrl(id)
  return payment?.id ? `${payment.url}/public/#/quotation-info?id=${payment.id}` : undefined
}
