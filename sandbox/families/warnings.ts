import * as api from '@/common/api'
import type { Backend } from '../backend'
import { paged } from '../envelope'
import { hoursAgo } from '../world/time'

/** 45: the device runs abnormally, and its collectors warn. */
const abnormal = 45

const collectors = [
  { collectorId: 1, collectorName: '主轴前端', collectorTypeId: '010001' },
  { collectorId: 2, collectorName: '丝杠支撑端', collectorTypeId: '010000' },
  { collectorId: 3, collectorName: '数控系统' },
]

const records: api.CollectorWarnRecord[][] = [
  Array.from({ length: 26 }, (_, index) => ({
    taskItemId: `warning-${index}`,
    gatherDate: hoursAgo(2 + index * 9),
    collectionType: index % 2,
    collectorStatus: 1 + (index % 2),
  })),
  [],
  [
    {
      taskItemId: 'warning-cnc',
      gatherDate: hoursAgo(3),
      collectionType: 3,
      collectorStatus: 2,
      faultRecord: 'SV0401 伺服准备就绪信号断开',
    },
  ],
]

/** What the monitored points of a device warn of. */
export function warnings({ world, serve }: Backend) {
  serve(api.getWarnInfo, ({ sent }) => {
    const device = world.devices.find(({ assetId }) => String(assetId) === sent.id)
    if (!device?.runState) return {}
    const levels = device.runState === abnormal ? [2, 0, 2] : [0, 0, 0]
    return {
      assetStatus: Math.max(...levels),
      date: hoursAgo(2),
      collectorList: collectors.map((collector, index) => ({ ...collector, collectorStatus: levels[index] })),
    }
  })
  serve(api.getColWarnInfo, ({ sent }) => {
    const device = world.devices.find(({ assetId }) => String(assetId) === sent.assetId)
    const warns = device?.runState === abnormal
    return paged(warns ? (records[Number(sent.collectorId) - 1] ?? []) : [], sent)
  })
}
