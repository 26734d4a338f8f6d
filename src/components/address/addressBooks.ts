/*
 * Describes the two address books as data: the calls that query, add, edit and remove addresses,
 * the items of the form, and the text for saving. Both share BookAddress, where companyName is
 * optional because only the repair form has an item for it. The limit, the notes and startsHere
 * are set for repair addresses alone; for shipping addresses they are undefined, so whoever reads
 * them must cope with that.
 */
import * as api from '@/common/api'
import type { FormItemConfig } from '@/components/form/formItems'
import { mobileNumber } from '@/components/form/formRules'

/** An address of either book. */
export type BookAddress = Omit<api.RepairAddress, 'companyName'> & { companyName?: string }

/** What tells the two address books apart. */
export interface AddressBookKind {
  /**
   * Null has to be taken for an empty list, as useShippingAddresses does.
   */
  query(params: object, header?: api.Header): Promise<BookAddress[] | null>
  /**
   * Resolves to nothing, not even the id of the new address; that can only be learnt by querying
   * again.
   */
  add(address: BookAddress): Promise<void>
  edit(address: BookAddress): Promise<void>
  remove(id: api.Id): Promise<void>
  /** Most addresses that can be created. */
  limit?: number
  items: readonly FormItemConfig<BookAddress, 'switch'>[]
  notes?: readonly string[]
  /** A new address starts where the phone is, as the default one if it is the first. */
  startsHere?: boolean
  saveText: string
}

/**
 * Both books use this same object. The const assertion keeps 'switch' and 'isDefault' as literal
 * types; otherwise they would widen to string and no longer name a certain kind of item or a
 * field.
 */
const defaultSwitch = { type: 'switch', prop: 'isDefault', label: '设置默认地址' } as const

/** Where repairmen come to. */
export const repairAddresses: AddressBookKind = {
  query: api.getAddrList,
  add: api.postAddr,
  edit: api.putAddr,
  remove: api.delAddr,
  limit: 20,
  items: [
    {
      type: 'input',
      prop: 'companyName',
      label: '公司名称',
      placeholder: '请填写公司名称',
      maxlength: 30,
      required: true,
    },
    {
      type: 'input',
      prop: 'consignee',
      label: '联系人',
      placeholder: '请填写联系人姓名',
      maxlength: 5,
      required: true,
    },
    {
      type: 'input',
      prop: 'contactValue',
      label: '联系电话',
      placeholder: '请填写联系电话',
      maxlength: 20,
      required: true,
      rules: [{ pattern: mobileNumber, message: '联系电话不正确' }],
      props: { type: 'tel' },
    },
    { type: 'region-picker', prop: 'name', label: '省市区', placeholder: '请选择企业地区' },
    {
      type: 'address',
      prop: 'customName',
      label: '详细地址',
      placeholder: '请选择详细地址',
      required: '请输入详细地址',
    },
    defaultSwitch,
  ],
  notes: ['设为默认地址后，报修下单会优先使用该地址', '默认地址将作为用户数据进行保存'],
  startsHere: true,
  saveText: '保存并使用',
}

/** Where goods and invoices are sent. */
export const shippingAddresses: AddressBookKind = {
  query: api.queryDestinationList,
  add: api.addDestination,
  edit: api.editDestination,
  // This call takes the id inside an object, unlike delAddr, so it is wrapped to fit the common
  // signature.
  remove: destinationId => api.delDestination({ destinationId }),
  items: [
    {
      type: 'input',
      prop: 'consignee',
      label: '收货人',
      placeholder: '请输入收货人',
      maxlength: 10,
      required: true,
      rules: [{ pattern: /^[\u4e00-\u9fa5\w]+$/, message: '收货人最多输入10位汉字、英文、数字' }],
    },
    {
      type: 'input',
      prop: 'contactValue',
      label: '手机号',
      placeholder: '请输入手机号',
      maxlength: 20,
      required: true,
      rules: [{ pattern: mobileNumber, message: '手机号码不正确' }],
      props: { type: 'tel' },
    },
    {
      type: 'region-picker',
      prop: 'name',
      label: '所在地区',
      placeholder: '请选择企业地区',
      required: '请选择所在地区',
    },
    {
      type: 'input',
      prop: 'customName',
      label: '详细地址',
      placeholder: '请输入详细地址',
      maxlength: 50,
      required: true,
    },
    defaultSwitch,
  ],
  saveText: '确定',
}
