import * as api from '@/common/api'
import { deviceStatusEnu } from '@/common/constant/device'
import dayjs from 'dayjs'
import { approversOf } from '../approvals'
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

/** Minutes of the day so far, as a display text. */
const duration = (minutes: number) => `${Math.floor(minutes / 60)}小时${Math.round(minutes % 60)}分`

/** What the meters of a monitored device tell at this moment. */
function monitor({ runState, controlSystem, id }: Device): api.MonitorInfo {
  if (!runState) return {}
  const today = dayjs().diff(dayjs().startOf('day'), 'minute', true)
  const isOffline = runState === 51
  const worked = runState === 43 ? 0.4 : runState === 44 ? 0.55 : 0.8
  return {
    currentFlag: isOffline ? 2 : 1,
    vibrationFlag: id % 3 ? 1 : undefined,
    cncFlag: controlSystem ? (isOffline ? 2 : 1) : undefined,
    runState: isOffline ? undefined : runState,
    workDuration: duration(today * worked),
    idleDuration: duration(today * (0.9 - worked)),
    stopDuration: duration(today * 0.1),
    faultRate: `${(0.4 + (id % 7) * 0.3).toFixed(1)}%`,
    mtbf: `${320 + (id % 11) * 24}小时`,
    mttr: `${(1.5 + (id % 5) * 0.6).toFixed(1)}小时`,
  }
}

const scores: Partial<Record<number, number>> = { 42: 92, 43: 57, 44: 74, 45: 36 }

/** The device ledger, and what is known of its devices. */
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
  serve(
    api.getDeviceInfoByMftrAssetId,
    ({ user, sent }) =>
      world.devices.find(
        device => device.tenantId === user.tenantId && String(device.mftrAssetId) === sent.arg,
      ) ?? null,
  )
  serve(api.getDeviceIdByAssetId, ({ user, sent }) => find(user, 'assetId', sent.arg).id)

  serve(api.getMonitorInfo, ({ user, sent }) => monitor(find(user, 'id', sent.id)))
  serve(api.getHealthState, ({ user, sent }) => {
    const { runState = 0, id } = find(user, 'id', sent.arg)
    const score = scores[runState]
    return { deviceScore: score && score - (id % 4) }
  })

  serve(api.getVerificationDetail, ({ user, sent }) => {
    const plan =
      world.verifications.find(one => one.id === Number(sent.id) && one.tenantId === user.tenantId) ??
      refuse('检定计划不存在', codes.missing)
    return { ...plan, executeFlag: approversOf(world, plan).includes(user) }
  })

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
