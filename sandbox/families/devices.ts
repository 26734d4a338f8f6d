import * as api from '@/common/api'
import { deviceStatusEnu } from '@/common/constant/device'
import type { Backend } from '../backend'
import { table } from '../controlPage'
import { codes, paged, refuse } from '../envelope'
import type { User } from '../world'
import type { Device } from '../world/devices'
import { now } from '../world/time'

/** Not connected devices have no run state. */
const watched = (device: Device): api.WatchedDevice => ({
  ...device,
  onlineFlag: device.runState === 51 ? 51 : 52,
  assetStatus: device.runState === 45 ? 2 : 0,
})

/** The device ledger. */
export function devices({ world, control, serve }: Backend) {
  function find(user: User, key: 'id' | 'assetId', id: unknown) {
    const device =
      world.devices.find(one => String(one[key]) === String(id)) ?? refuse('设备不存在', codes.missing)
    return device.tenantId === user.tenantId ? device : refuse('无权查看其他企业的设备')
  }

  serve(api.getDeviceWatchList, ({ user, sent }) => {
    const { searchName = '', repairEnable, ...filters } = sent as Record<string, string | undefined>
    const wanted = (['state', 'runState', 'onlineFlag', 'assetStatus'] as const).filter(
      field => filters[field],
    )
    const monitored = filters.monitorFlag || filters.monitorModes
    const found = world.devices
      .filter(device => device.tenantId === user.tenantId)
      .map(watched)
      .filter(
        device =>
          wanted.every(field => String(device[field]) === filters[field]) &&
          (!monitored || device.runState) &&
          (!repairEnable || device.state === deviceStatusEnu.enable) &&
          `${device.deviceName} ${device.assetNumber}`.includes(searchName),
      )
    return paged(found, sent)
  })

  serve(api.getDeviceInfo, ({ user, sent }) => find(user, 'id', sent.id))
  serve(api.getAssetInfo, ({ user, sent }) => find(user, 'assetId', sent.id))
  serve(api.getDeviceIdByAssetId, ({ user, sent }) => find(user, 'assetId', sent.arg).id)

  const shifts: (string | number)[][] = []
  serve(api.switchWorkRecord, ({ user, sent }) => {
    const { deviceName } = find(user, 'assetId', sent.assetId)
    shifts.unshift([now(), deviceName, sent.switchFlag ? '开班' : '下班', user.nickname])
  })
  control({
    key: 'shifts',
    title: '设备开班记录',
    render: () => table(['时间', '设备', '记录', '点检员'], shifts.slice(0, 10)),
  })

  serve(api.getDevicesCount, ({ user }) => {
    const own = world.devices.filter(
      device => device.tenantId === user.tenantId && device.state === deviceStatusEnu.enable,
    )
    return { deviceNum: own.length, monitorNum: own.filter(device => device.runState).length }
  })
}
