import { invoiceStateMap } from '@/common/constant/bill'
import { company } from './company'
import type { OutRepair } from './outRepairs'

/** By the id of its order. */
export const invoiceId = (orderId: number) => orderId + 20000

/** What the company has received for a paid order. */
export const createInvoice = ({ id, repNumber, bill, reporter }: OutRepair) => ({
  id: invoiceId(id),
  state: invoiceStateMap.codes.issued as number,
  createdTime: bill!.paymentTime!,
  invoiceType: 1,
  invoiceTitle: company.companyName,
  taxNumber: '91320412MA1XK3T58X',
  bank: '沙箱银行常州武进支行',
  bankAccount: '3205 0162 8836 0000 2001',
  invoiceWay: 1,
  billId: id,
  billCode: repNumber,
  billTypeIndex: 100,
  invoicePrice: bill!.totalPrice,
  tenantId: company.tenantId,
  tenantName: company.companyName,
  tenantType: 5,
  contactPerson: reporter.nickname,
  contactWay: reporter.phone,
  mailingAddress: `${company.areaName} ${company.address}`,
  areaCode: company.areaCode,
})
