import type { Id, PurchaseApplicationItem, PurchaseItem, UploadedFile } from '@/common/api'
import { purchaseStateMap, urgencyMap, type StatusLabel } from '@/common/constant'
import { fromCents, readTime, toCents } from '@/common/utils'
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

/** The fields of a spare that somebody asks for: each page lists those it wants. */
export const spareFields = {
  productName: {
    prop: 'productName',
    type: 'input',
    label: '备件名称',
    placeholder: '请输入名称',
    required: '请填写备件名称',
    maxlength: 20,
  },
  productModel: {
    prop: 'productModel',
    type: 'input',
    label: '规格型号',
    placeholder: '请输入规格型号',
    required: '请填写规格型号',
    maxlength: 50,
  },
  brand: { prop: 'brand', type: 'input', label: '品牌', placeholder: '请输入品牌', maxlength: 20 },
  stockNum: { prop: 'stockNum', type: 'stepper', label: '申领数量', required: '请设置备件申请数量' },
  picFiles: {
    prop: 'picFiles',
    type: 'oss-uploader',
    label: '备件图片',
    props: { mediaType: 'image', max: 5, chooseNum: 5 },
  },

  /* What park operators say of it in advance. */
  /** The page draws it, by `SpareTypeSelect`. */
  deviceTypeId: {
    prop: 'deviceTypeId',
    type: 'category',
    label: '类别',
    placeholder: '请选择备件类别',
    isMarked: true,
  },
  price: {
    prop: 'price',
    type: 'input-number',
    label: '预估单价(元)',
    placeholder: '请输入预估单价',
    required: '请输入预估单价',
    maxlength: 9,
  },
  suggestion: {
    prop: 'suggestion',
    type: 'input',
    label: '建议渠道或链接',
    labelPosition: 'top',
    placeholder: '请输入建议渠道或链接',
    required: '请输入建议渠道或链接',
    maxlength: 200,
  },
} as const satisfies Record<string, FormItemConfig<AskedSpare, 'category'>>

/** What companies say of it. */
export const spareItems: FormItemConfig<AskedSpare>[] = [
  spareFields.productName,
  spareFields.productModel,
  spareFields.brand,
  spareFields.stockNum,
  spareFields.picFiles,
]

/** The price of one, as it stands once it is typed: with two decimals. Less than a cent is none. */
export const toUnitPrice = (price: Id = '') => (Number(price) >= 0.01 ? fromCents(toCents(price)) : '')

/** The same for whoever leaves its field. To leave the app, as for a supplier's message, is not to leave the field. */
export const leavePrice = (price: Id = '') => (document.hasFocus() ? toUnitPrice(price) : String(price))

export const urgencyItem = {
  prop: 'urgency',
  type: 'radio',
  label: '紧急程度',
  required: '请选择紧急程度',
  options: urgencyMap.options().map(({ text, value }) => ({ label: text, value })),
} as const

const { arrived, done, cancelled } = purchaseStateMap.codes
const settled: readonly unknown[] = [arrived, done, cancelled]

/** The mark of a spare that should have been there by the end of that day, unless its purchase is past that. */
export const lateLabel = (expectedArrival = '', state: number | undefined): StatusLabel | false =>
  !settled.includes(state) &&
  readTime(expectedArrival).endOf('day').isBefore() && { title: '超期', tone: 'red' }
