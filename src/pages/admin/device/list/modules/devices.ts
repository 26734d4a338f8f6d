import type { Id, Paging } from '@/common/api'
import * as service from '@/common/service'
import { defineOrders } from '@/components/list/orderTable'
import { openPage } from '@/router'

const { ledger, individual, manufacturer } = service.deviceKinds

const filters = { searchName: '', monitorFlag: '', deviceTypeId: '' as Id }

export const devices = defineOrders({
  noun: '设备',
  tabs: [
    { name: '全量设备', state: ledger },
    { name: '轻量设备', state: individual, placeholder: '请输入设备名称或用户手机号搜索' },
    { name: '制造商设备', state: manufacturer, isPlain: true },
  ],
  filters,
  search: {
    placeholder: '请输入设备名称或企业名称搜索',
    prop: 'searchName',
    fields: ['monitorFlag', 'deviceTypeId'],
  },
  countName: '数量',
  countUnit: '台',
  load: ({ state: type, ...query }: typeof filters & Paging & { state?: number }) =>
    service.getAccessDeviceList({ ...query, type }),
  card: device => ({
    title: device.title,
    label: device.labelInfo,
    rows: device.contentList,
    image: device.image,
  }),
  open({ id, assetId, tenantId, type }) {
    if (type === manufacturer) openPage('productDetail', { id: assetId })
    else openPage('adminDeviceDetail', { tenantId, id, assetId, type, showWatch: type === ledger })
  },
})
