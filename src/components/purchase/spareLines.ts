import type { PurchaseApplicationItem, PurchaseItem, UploadedFile } from '@/common/api'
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
  { prop: 'picFiles', type: 'image-uploader', label: '图片', props: { maxCount: 5 } },
]

/** The mark of a spare that should have been there by the end of that day. */
export const lateLabel = (expectedArrival = ''): StatusLabel | false =>
  readTime(expectedArrival).endOf('day').isBefore() && { title: '超期', tone: 'red' }
