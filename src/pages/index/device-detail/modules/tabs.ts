import type { Component } from 'vue'
import type { Id } from '@/common/api'
import { billTypeEnu } from '@/common/constant'
import type * as service from '@/common/service'
import WarningData from '@/components/card/WarningData.vue'
import MonitorItems from '@/components/device/MonitorItems.vue'
import OrderList from '@/components/list/OrderList.vue'
import type { OrderTable } from '@/components/list/orderTable'
import type { PageDataState } from '@/components/list/usePageData'
import DeviceInfo from './DeviceInfo.vue'
import DevicePanel from './DevicePanel.vue'
import { companySpares, inspectionRecords, outRepairRecords, repairRecords } from './records'
import SpareRecords from './SpareRecords.vue'

export type DeviceDetail = PageDataState<Awaited<ReturnType<typeof service.getDeviceInfo>>>

interface OpenedDevice {
  id: Id
  assetId: Id
  /** Its ledger record. */
  detail: DeviceDetail
  /** The states of orders to outside providers that the page was opened for. */
  states: number[]
}

interface DeviceView {
  name: string
  body: Component
  /** What the body is given. */
  props: (device: OpenedDevice) => object
}

interface DeviceTab {
  name: string
  views: readonly DeviceView[]
}

const list = <Row extends object, Filters extends object>(
  name: string,
  table: OrderTable<Row, Filters>,
): DeviceView => ({
  name,
  body: OrderList as Component,
  props: ({ assetId }) => ({ table, filters: { assetId } }),
})

export const tabs: readonly DeviceTab[] = [
  {
    name: '设备信息',
    views: [{ name: '设备信息', body: DeviceInfo, props: ({ assetId, detail }) => ({ assetId, detail }) }],
  },
  {
    name: '维保记录',
    views: [
      list('保养', inspectionRecords(billTypeEnu.preserve)),
      list('点检', inspectionRecords(billTypeEnu.check)),
      list('巡检', inspectionRecords(billTypeEnu.patrol)),
      list('维修', repairRecords),
      {
        ...list('委外维修', outRepairRecords),
        props: ({ assetId, states }) => ({ table: outRepairRecords, filters: { assetId, states } }),
      },
    ],
  },
  {
    name: '预警监控',
    views: [
      { name: '预警数据', body: DevicePanel, props: ({ assetId }) => ({ panel: WarningData, assetId }) },
      { name: '监控数据', body: DevicePanel, props: ({ id }) => ({ panel: MonitorItems, id }) },
    ],
  },
  {
    name: '备件信息',
    views: [
      { name: '备件记录', body: SpareRecords, props: ({ assetId }) => ({ assetId }) },
      list('企业内部备件', companySpares),
    ],
  },
]
