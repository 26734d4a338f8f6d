/*
 * Serves the list of a company's devices, single devices, their monitoring figures and health, a
 * verification plan, shift records and device counts. Most lookups of a single device go through
 * `find`, which also decides whether the user may see it. The data comes from the world except for
 * the shift records, which one call writes into a local list and the control page shows.
 * Throughout, a device without a `runState` counts as not monitored.
 */
import dayjs from 'dayjs'
import * as api from '@/common/api'
import { deviceStatusEnu, runStateMap } from '@/common/constant/device'
import { approversOf } from '../approvals'
import type { Backend } from '../backend'
import { table } from '../controlPage'
import { missing, paged, refuse } from '../envelope'
import type { User } from '../world'
import { offline, type Device } from '../world/devices'
import { healthScore, monitors, worstLevel } from '../world/monitoring'
import { now } from '../world/time'
import { maySee } from '../world/users'

const { down, standby } = runStateMap.codes
/** How much of the day a device has worked that isn't doing so now. */
const workShares: Partial<Record<number, number>> = { [down]: 0.4, [standby]: 0.55 }

/** Minutes of the day so far, as a display text. */
const duration = (minutes: number) => `${Math.floor(minutes / 60)}小时${Math.round(minutes % 60)}分`

/** What the meters of a monitored device tell at this moment. */
function monitor(device: Device): api.MonitorInfo {
  const { runState, id } = device
  if (!runState) return {}
  // Minutes since midnight, fractions included.
  const today = dayjs().diff(dayjs().startOf('day'), 'minute', true)
  const isOffline = runState === offline
  // Gives undefined if the device has no meter of this mode, 2 if it has one but is offline, and 1
  // otherwise.
  const meter = (mode: string) =>
    monitors(device).some(one => one.mode === mode) ? (isOffline ? 2 : 1) : undefined
  // Run states without an entry count as 0.8. The three durations share out the day: 600 minutes
  // after midnight a standby device has worked 330, idled 210 and stopped for 60.
  const worked = workShares[runState] ?? 0.8
  // The last three figures depend on the id alone, so a device shows the same ones at each call.
  // Id 10 gives 0.4 + 3 × 0.3 = 1.3%, 320 + 10 × 24 = 560 hours and 1.5 hours.
  return {
    currentFlag: meter('电流电压采集'),
    vibrationFlag: meter('固采'),
    cncFlag: meter('CNC采集'),
    runState: isOffline ? undefined : runState,
    workDuration: duration(today * worked),
    idleDuration: duration(today * (0.9 - worked)),
    stopDuration: duration(today * 0.1),
    faultRate: `${(0.4 + (id % 7) * 0.3).toFixed(1)}%`,
    mtbf: `${320 + (id % 11) * 24}小时`,
    mttr: `${(1.5 + (id % 5) * 0.6).toFixed(1)}小时`,
  }
}

/** The device ledger, and what is known of its devices. */
export function devices({ world, control, serve }: Backend) {
  // Ids are compared as text, so a number and its string both match. A device that doesn't exist
  // is reported as missing, one that the user may not see as refused.
  function find(user: User, key: 'id' | 'assetId', id: unknown) {
    const device = world.devices.find(one => String(one[key]) === String(id)) ?? missing('设备')
    return maySee(user, device) ? device : refuse('无权查看其他企业的设备')
  }

  serve(api.getDeviceWatchList, ({ user, sent }) => {
    // These three need tests of their own. What stays in `filters` is compared field by field
    // below.
    const {
      searchName = '',
      repairEnable,
      monitorModes,
      ...filters
    } = sent as Record<string, string | undefined>
    // Other values that were sent, such as those for paging, don't filter. An empty string lets
    // all pass, while the text '0' is truthy and so does filter.
    const fields = ['state', 'runState', 'onlineFlag', 'assetStatus', 'organId', 'monitorFlag'] as const
    // The computed fields must be added before the second filter, which can ask for each of them.
    const found = world.devices
      .filter(device => device.tenantId === user.tenantId)
      .map(device => ({
        ...device,
        monitorFlag: device.runState ? 1 : 0,
        onlineFlag: device.runState === offline ? 51 : 52,
        // A sound device says −1.
        assetStatus: worstLevel(world.warnings.filter(({ assetId }) => assetId === device.assetId)) || -1,
      }))
      .filter(
        device =>
          fields.every(field => !filters[field] || String(device[field]) === filters[field]) &&
          (!monitorModes || monitors(device).some(({ mode }) => mode === monitorModes)) &&
          (!repairEnable || device.state === deviceStatusEnu.enable) &&
          `${device.deviceName} ${device.assetNumber}`.toLowerCase().includes(searchName.toLowerCase()),
      )
    return paged(found, sent)
  })

  serve(api.getDeviceInfo, ({ user, sent }) => find(user, 'id', sent.id))
  serve(api.getAssetInfo, ({ user, sent }) => find(user, 'assetId', sent.id))
  // Here an unknown number gives null instead of an error, and a device of another company looks
  // the same as none.
  serve(
    api.getDeviceInfoByMftrAssetId,
    ({ user, sent }) =>
      world.devices.find(
        device => device.tenantId === user.tenantId && String(device.mftrAssetId) === sent.arg,
      ) ?? null,
  )
  serve(api.getDeviceIdByAssetId, ({ user, sent }) => find(user, 'assetId', sent.arg).id)

  serve(api.getMonitorInfo, ({ user, sent }) => monitor(find(user, 'id', sent.id)))
  serve(api.getHealthState, ({ user, sent }) => ({
    deviceScore: healthScore(find(user, 'id', sent.arg)),
  }))

  serve(api.getVerificationDetail, ({ user, sent }) => {
    // A plan of another company is reported as missing, just like an unknown id.
    const plan =
      world.verifications.find(one => one.id === Number(sent.id) && one.tenantId === user.tenantId) ??
      missing('检定计划')
    // `includes` compares by identity, so this holds only for the very user object that
    // `approversOf` gives.
    return { ...plan, executeFlag: approversOf(world, plan).includes(user) }
  })

  const shifts: (string | number)[][] = []
  serve(api.switchWorkRecord, ({ user, sent }) => {
    const { deviceName } = find(user, 'assetId', sent.assetId)
    // New records go to the front, so the control page's slice shows the latest ten.
    shifts.unshift([now(), deviceName, sent.switchFlag ? '开班' : '下班', user.nickname])
  })
  control({
    key: 'shifts',
    title: '设备开班记录',
    render: () => table(['时间', '设备', '记录', '点检员'], shifts.slice(0, 10)),
  })

  serve(api.getDevicesCount, ({ user }) => {
    const own = world.devices.filter(device => device.tenantId === user.tenantId)
    return { deviceNum: own.length, monitorNum: own.filter(device => device.runState).length }
  })
}
