import { invoiceTypeMap, purchaseWayMap } from '@/common/constant'
import type { FormItemConfig } from '@/components/form/formItems'
import type { LineEntry } from './lineEntry'

/** What a purchaser may enter for a line at present. */
interface Permissions {
  /** How it is bought. */
  way: boolean
  /** What a supplier outside the mall asks for. */
  terms: boolean
  arrival: boolean
  parcel: boolean
}

const choicesOf = (texts: Readonly<Record<number, string | undefined>>) =>
  Object.entries(texts).map(([value, label = '']) => ({ label, value: Number(value) }))

const isPrice = (value: unknown) => Number(value) >= 0.01

export const lineItems = (may: Permissions): FormItemConfig<LineEntry>[] => [
  {
    prop: 'purchaseWay',
    type: 'radio',
    label: '采购方式',
    labelPosition: 'top',
    required: '请选择采购方式',
    options: choicesOf(purchaseWayMap),
    hidden: !may.way,
  },
  {
    prop: 'channelName',
    type: 'input',
    label: '实际渠道',
    placeholder: '请填写实际渠道',
    isMarked: true,
    maxlength: 30,
    hidden: !may.terms,
  },
  {
    prop: 'truePrice',
    type: 'input-number',
    label: '含税单价',
    placeholder: '请填写含税单价',
    required: '请输入含税单价',
    rules: [{ validator: isPrice, message: '请输入含税单价' }],
    maxlength: 9,
    hidden: !may.terms,
  },
  {
    prop: 'taxRate',
    type: 'input-number',
    label: '税率(%)',
    placeholder: '请填写税率',
    isMarked: true,
    hidden: !may.terms,
  },
  {
    prop: 'invoiceType',
    type: 'radio',
    label: '发票类型',
    isMarked: true,
    options: choicesOf(invoiceTypeMap),
    hidden: !may.terms,
  },
  {
    prop: 'introduction',
    type: 'input',
    label: '链接',
    placeholder: '请输入',
    maxlength: 100,
    hidden: !may.terms,
  },
  {
    prop: 'expectedArrival',
    type: 'day-picker',
    label: '预计到货',
    placeholder: '请选择预计到货日期',
    hidden: !may.arrival,
  },
  {
    prop: 'transportOrder',
    type: 'input',
    label: '物流公司及单号',
    labelPosition: 'top',
    placeholder: '请输入物流公司及单号',
    maxlength: 30,
    hidden: !may.parcel,
  },
  {
    prop: 'remarks',
    type: 'input',
    label: '备注',
    placeholder: '请输入',
    maxlength: 100,
    hidden: !may.terms,
  },
]
