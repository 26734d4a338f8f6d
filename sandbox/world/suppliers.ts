/*
 * Builds the sandbox's supplier addresses from short tuples, deriving phone, bank area code and
 * account number from a row's position.
 */
import type { SupplierAddress } from '@/common/api'

/**
 * Order matters: the first row gets phone 13800000701 and area code 301304001240, and the next row
 * one more in both.
 */
const suppliers: [
  supplierName: string,
  city: string,
  customName: string,
  accountPerson: string,
  bank: string,
][] = [
  ['恒沛工业品有限公司', '江苏省-常州市-新北区', '通江大道391号 3幢102室', '池望舒', '澄湖银行常州新北支行'],
  ['昆岭机电商行', '江苏省-无锡市-惠山区', '堰新路28号', '丁怀谷', '江南农商银行惠山支行'],
  [
    '启越备件供应链管理（苏州）有限公司',
    '江苏省-苏州市-工业园区',
    '星湖街218号 A7栋1103',
    '闻人策',
    '澄湖银行苏州分行营业部',
  ],
]

/** Who quotes for purchases and delivers them. */
export const createSuppliers = (): SupplierAddress[] =>
  suppliers.map(([supplierName, name, customName, accountPerson, bankName], index) => ({
    supplierName,
    name,
    customName,
    consignee: accountPerson,
    contactValue: `1380000070${index + 1}`,
    accountPerson: supplierName,
    bankName,
    bankAreaCode: `30130400${1240 + index}`,
    accountNo: `6222000000${index + 1}0088`,
  }))
