import { get, namedGet, namedPost, namedPut, nothing, put, quiet, type ById, type Id } from '../operation'
import type { UploadedFile } from '../types'

/** A bill of an out-repair order. Amounts are in yuan. */
export interface QuotationBill {
  id: Id
  /** 1 to be paid, 2 paid, 3 expired, 4 being paid, 5 to be settled, 99 closed. */
  state: number
  /** 1 repair quotation, 2 supplement, 3 spare parts, 4 visit, 5 repair. */
  type: number
  quotationNumber: string
  createdTime: string
  updateTime?: string
  totalPrice: Id
  /** The items of the bill as JSON text. */
  otherFee?: string
  content?: string
  voiceFiles?: UploadedFile[]
  repExpEndTime?: string
  /** 1 to 8; empty until a channel was chosen. */
  paymentType?: number
  paymentTime?: string
  paymentNumber?: string
  /** Channels that the bill allows; 8 is settlement on account. */
  supportedPaymentType?: number[]
  /** Proof of a bank transfer, and why the platform rejected it. */
  picFiles?: UploadedFile[]
  offRejectTime?: string
  reason?: string
  /** The user may pay for the manufacturer and settle on account. */
  isSpecialPerson?: boolean
}

/** What the WeChat app wants to know about a payment. */
export type WechatPayment = Record<
  'appid' | 'noncestr' | 'package' | 'partnerid' | 'prepayid' | 'timestamp' | 'sign',
  string
>

interface Payment {
  quotationId: Id
  totalPrice: Id
  paymentTypeCode: number
}

export const getOrderInfo = get<QuotationBill | null, ById>(
  '/out-repair/api/lightweight/repairOrder/billInfo/{id}',
  { send: nothing },
)
export const getPurchasePayInfo = get<unknown, { quotationNumber: Id }>(
  '/commodity/app/accountBill/query/lw/quotation/billInfo/{quotationNumber}',
  { send: nothing },
)
/** Whether the user or the company owes a bill, and whether one is long overdue. */
export const getBillInfoUnpaid = namedGet<{ hasUnpaid: boolean; timeLimitExceeded: boolean }>(
  '/out-repair/api/lightweight/repairOrder/billInfo/unpaid',
)

/* Payment by WeChat: `id` is the bill's, then its `quotationNumber`. */

export const payOrder = put<WechatPayment, ById>('/out-repair/api/lightweight/repairOrder/assign/{id}', {
  send: nothing,
})
export const updateOrder = get<void, ById>('/payment/api/wx-pay/updateOrder/{id}', { send: nothing })
export const cancelOrder = put<void, ById>('/out-repair/api/lightweight/repairOrder/cancel/payment/{id}', {
  send: nothing,
})
export const updatePurchaseOrder = put('/commodity/api/purchase/update/state/purchasing')

/* Payment after the repair. A bare argument is the bill's id. */

/** Takes a quotation, by its id; the bill comes after the repair. */
export const assignLightOrder = namedPut<void, Id>(
  '/out-repair/api/lightweight/repairOrder/assign/postPay/{arg}',
)
/** Settles on account. */
export const confirmOrderPay = namedPut<void, Payment>(
  '/out-repair/api/lightweight/repairOrder/postPay/confirm',
)
/** Answers the number under which the card payment runs. */
export const postPayOnline = namedPut<{ tn: string }, Payment>(
  '/out-repair/api/lightweight/repairOrder/postPay/online',
)
export const postPayCancel = namedPut<void, Id>(
  '/out-repair/api/lightweight/repairOrder/postPay/online/cancel/{arg}',
  { header: { 'Content-Type': 'application/x-www-form-urlencoded' } },
)
/** Where the bill can be paid by e-bank. */
export const postPayCorpPayUrl = namedPut<{ id: Id; url: string }, Id>(
  '/out-repair/api/lightweight/repairOrder/postPay/corpPayUrl/{arg}',
  { header: { 'Content-Type': 'application/json', ...quiet } },
)
/** Hands in the proof of a bank transfer. */
export const offlinePay = put<void, { quotationId: Id; picFiles: UploadedFile[] }>(
  '/out-repair/api/lightweight/repairOrder/assign/offlinePay',
)

/** An invoice as it is applied for. */
export interface InvoiceForm {
  /** 1 special, 2 ordinary. */
  invoiceType: number
  invoiceTitle: string
  taxNumber: string
  /** Only for a special invoice. */
  bank: string
  bankAccount: string
  /** 1 paper, 2 electronic. */
  invoiceWay: number
  /** The out-repair order. */
  billId: Id
  billCode: string
  billTypeIndex: Id
  invoicePrice: Id
  tenantId: Id
  tenantName: string
  tenantType: Id
  contactPerson: string
  contactWay: string
  mailingAddress: string
  areaCode: string
}

export interface Invoice extends InvoiceForm {
  /** 921 applied for, 923 issued, 924 failed. */
  state: number
  createdTime: string
}

/** Answers the id of the application. */
export const addInvoice = namedPost<Id, InvoiceForm>('/system-backstage/api/invoice')
export const getInvoiceDetail = namedGet<Invoice, Id>('/system-backstage/api/invoice/query/detail/{arg}')
