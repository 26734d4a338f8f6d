import type { Id, PurchaseApplicationItem, PurchaseItem, UploadedFile } from '@/common/api'
import type { StatusLabel } from '@/common/constant'
import { readTime } from '@/common/utils'
import type { FormItemConfig } from '@/components/form/formItems'

/** A spare that somebody asks for. */
export type AskedSpare = PurchaseApplicationItem & { brand: string; picFiles: UploadedFile[] }

/** With everything that an earlier request holds of it. */
export const askSpare = (spare?: PurchaseItem): AskedSpare => ({
  ...spare,
  productName: spare?.productName ?? '',
  productModel: spare?.productModel ?? '',
  brand: spare?.brand ?? '',
  stockNum: spare?.stockNum ?? 1,
  picFiles: spare?.picFiles ?? [],
})

export const spareItems: FormItemConfig<AskedSpare>[] = [
  {
    prop: 'productName',
    type: 'input',
    label: '备件名称',
    placeholder: '请输入名称',
    required: '请填写备件名称',
    maxlength: 20,
  },
  {
    prop: 'productModel',
    type: 'input',
    label: '规格型号',
    placeholder: '请输入规格型号',
    required: '请填写规格型号',
    maxlength: 50,
  },
  { prop: 'brand', type: 'input', label: '品牌', placeholder: '请输入品牌', maxlength: 20 },
  { prop: 'stockNum', type: 'stepper', label: '申领数量', required: '请设置备件申请数量' },
  { prop: 'picFiles', type: 'image-uploader', label: '备件图片', props: { maxCount: 5 } },
]

/** What park operators say of it in advance. The page draws the category, by `SpareTypeSelect`. */
export const estimateItems: FormItemConfig<AskedSpare, 'category'>[] = [
  { prop: 'deviceTypeId', type: 'category', label: '类别', placeholder: '请选择备件类别', isMarked: true },
  {
    prop: 'price',
    type: 'input-number',
    label: '预估单价(元)',
    placeholder: '请输入预估单价',
    required: '请输入预估单价',
    maxlength: 9,
  },
  {
    prop: 'suggestion',
    type: 'input',
    label: '建议渠道或链接',
    labelPosition: 'top',
    placeholder: '请输入建议渠道或链接',
    required: '请输入建议渠道或链接',
    maxlength: 200,
  },
]

/** The price of one, as it stands once it is typed: with two decimals. Less than a cent is none. */
export const toUnitPrice = (price: Id = '') => (Number(price) >= 0.01 ? Number(price).toFixed(2) : '')

export const urgencyItem = {
  prop: 'urgency',
  type: 'radio',
  label: '紧急程度',
  required: '请选择紧急程度',
  options: [
    { label: '常规', value: 3 },
    { label: '紧急', value: 2 },
    { label: '特急', value: 1 },
  ],
} as const

/** The mark of a spare that should have been there by the end of that day. */
export const lateLabel = (expectedArrival = ''): StatusLabel | false =>
  readTime(expectedArrival).endOf('day').isBefore() && { title: '超期', tone: 'red' }
