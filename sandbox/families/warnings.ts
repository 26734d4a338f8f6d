/*
 * Answers the app's questions about monitored devices: totals, health, open warnings, trends, and
 * the collectors of a single device. The figures start from monitored, which keeps to devices that
 * have a runState and that the user may see. Open warnings live in a list on the world that gets
 * shorter when one is ignored. The trend and the top five do not read that list; they are computed
 * from device id and date, so the same question brings the same figures.
 */
import dayjs from 'dayjs'
import * as api from '@/common/api'
import type { Backend } from '../backend'
import { paged, refuse } from '../envelope'
import { fixedMeasurement } from '../vibration'
import type { User } from '../world'
import type { Device } from '../world/devices'
import { collectors, healthScore, monitors, worstLevel } from '../world/monitoring'
import { hoursAgo } from '../world/time'
import { maySee } from '../world/users'

/** The figures of monitoring and its open warnings. */
export function warnings({ world, serve }: Backend) {
  const warningsOf = ({ assetId }: Device) => world.warnings.filter(warning => warning.assetId === assetId)

  /** The monitored devices that a person sees: of one workshop, or of all. */
  const monitored = (user: User, organId?: string) =>
    world.devices.filter(
      device => device.runState && maySee(user, device) && (!organId || String(device.organId) === organId),
    )

  // A workshop is listed only if the user sees a monitored device in it. The id is turned into
  // text because monitored compares it as text.
  serve(api.getWorkShop, ({ user }) =>
    world.departments.filter(({ organId }) => monitored(user, String(organId)).length),
  )

  serve(api.getMonitorTotal, ({ user, sent }) => {
    const totals: Partial<Record<string, number>> = {}
    // Only states that occur get a key. The assertion holds because monitored drops devices
    // without a runState.
    for (const { runState } of monitored(user, sent.organId)) totals[runState!] = (totals[runState!] ?? 0) + 1
    return totals
  })
  serve(api.getMonitorCount, ({ user }) => {
    // Counts devices, not monitors: two monitors of one mode count once, while a device with
    // several modes adds to several figures.
    const withMode = (mode: string) =>
      monitored(user).filter(device => monitors(device).some(monitor => monitor.mode === mode)).length
    return {
      currentNumber: withMode('电流电压采集'),
      vibrationNumber: withMode('固采'),
      cncNumber: withMode('CNC采集'),
    }
  })
  serve(api.getHealthCount, ({ user }) => {
    // A device without a score stays in the list as undefined, so it counts in monitorNum but in
    // none of the four bands.
    const all = monitored(user).map(healthScore)
    // The lower bound belongs to the band and the upper does not, so a score of 80 is counted as
    // healthy and not as good.
    const between = (low: number, high: number) =>
      all.filter(score => score !== undefined && score >= low && score < high).length
    return {
      monitorNum: all.length,
      healthNum: between(80, Infinity),
      goodNum: between(60, 80),
      normalNum: between(40, 60),
      dangerNum: between(0, 40),
    }
  })
  serve(api.getAdminPercentType, ({ user }) => {
    const names = monitored(user).map(({ typeName }) => typeName)
    return [...new Set(names)].map(typeName => ({
      typeName,
      totals: names.filter(name => name === typeName).length,
    }))
  })

  serve(api.getDevWarnInfo, ({ user, sent }) => {
    const devices = monitored(user, sent.organId)
    // A device counts at one level only, while records has a row for each of its warnings, so the
    // three figures may add up to less than the number of records.
    const atLevel = (level: number) =>
      devices.filter(device => worstLevel(warningsOf(device)) === level).length
    return {
      records: devices
        .flatMap(device =>
          warningsOf(device).map(warning => ({
            ...warning,
            organName: device.organName,
            runState: device.runState,
          })),
        )
        .toSorted((one, other) => other.date.localeCompare(one.date)),
      slight: atLevel(1),
      mid: atLevel(2),
      serious: atLevel(3),
    }
  })
  serve(api.ignoreWarn, ({ sent }) => {
    const handled =
      world.warnings.find(({ taskItemId }) => taskItemId === Number(sent.taskItemId)) ??
      refuse('该预警已处理')
    // This puts a new array on the world, so other code has to read world.warnings afresh at each
    // call, as warningsOf does, and not hold on to the old one.
    world.warnings = world.warnings.filter(warning => warning !== handled)
  })

  /** The same number for a device on a day every time, and few of the serious ones. */
  const warnedOn = ({ id }: Device, day: dayjs.Dayjs, level: number) =>
    (id * 7 + day.date() * 13 + day.month() * 5 + level * 3) % (23 * level) < 2 ? 1 : 0

  // Gives the days from first to last, both included: from the 1st to the 3rd the difference is 2,
  // plus 1 makes three days. Without dates it is the 30 days up to today. An empty endDate also
  // means today, and an end before the start gives no days.
  function period({ startDate, endDate }: { startDate?: string; endDate?: string }) {
    const first = startDate ? dayjs(startDate) : dayjs().subtract(29, 'day')
    const days = dayjs(endDate || undefined).diff(first, 'day') + 1
    return Array.from({ length: days }, (_, index) => first.add(index, 'day'))
  }

  serve(api.getWarnTrend, ({ user, sent }) => {
    const days = period(sent)
    const devices = monitored(user, sent.organId)
    // Adds up warnedOn over the devices for each day. Device 10 on 23 May at level 1 gives 70 +
    // 299 + 20 + 3 = 392, as dayjs counts May as month 4; 392 % 23 is 1, below 2, so it counts. At
    // level 2 it is 395 % 46 = 27, so it does not.
    const ofLevel = (level: number) =>
      days.map(day => devices.reduce((sum, device) => sum + warnedOn(device, day, level), 0))
    return {
      axis: days.map(day => day.format('YYYY-MM-DD')),
      slight: ofLevel(1),
      mid: ofLevel(2),
      serious: ofLevel(3),
    }
  })
  serve(api.getDeviceTop, ({ user, sent }) => {
    const days = period(sent)
    const count = (device: Device) =>
      days.reduce(
        (sum, day) => sum + [1, 2, 3].reduce((all, level) => all + warnedOn(device, day, level), 0),
        0,
      )
    // Devices without a warning drop out before the cut, so the list may hold fewer than five.
    return monitored(user, sent.organId)
      .map(device => ({
        deviceName: device.deviceName,
        organName: device.organName,
        warnTime: count(device),
      }))
      .filter(({ warnTime }) => warnTime)
      .toSorted((one, other) => other.warnTime - one.warnTime)
      .slice(0, 5)
  })

  /* One device */

  const find = (user: User, assetId: string) =>
    world.devices.find(device => String(device.assetId) === assetId && maySee(user, device))
  const warningOf = (device: Device, collectorId: unknown) =>
    warningsOf(device).find(warning => String(warning.collectorId) === String(collectorId))

  serve(api.getWarnInfo, ({ user, sent }) => {
    const device = find(user, sent.id)
    // An unknown, hidden or unmonitored device gets an empty object, not an error.
    if (!device?.runState) return {}
    return {
      assetStatus: worstLevel(warningsOf(device)),
      date: hoursAgo(1),
      collectorList: collectors(device).map(collector => ({
        ...collector,
        collectorStatus: warningOf(device, collector.collectorId)?.level ?? 0,
      })),
    }
  })
  serve(api.getColWarnInfo, ({ user, sent }) => {
    const device = find(user, sent.assetId)
    const warning = device && warningOf(device, sent.collectorId)
    if (!warning) return paged([], sent)
    const { type, level, date, faultInfo } = warning
    // A vibration has been growing for some time.
    const earlier = type === 1 ? 26 : 1
    // Goes back from the date of the warning in steps of nine hours; 26 records reach 225 hours
    // back. The eight newest carry the level of the warning, older ones level 1.
    const records = Array.from({ length: earlier }, (_, index) => {
      const gatherDate = dayjs(date)
        .subtract(index * 9, 'hour')
        .format('YYYY-MM-DD HH:mm:ss')
      // Such an id is not among the measurements that the vibration family stores, so
      // fetchCollectInfoData passes it on to measureFixed.
      return {
        taskItemId: type === 1 ? fixedMeasurement + gatherDate : `warning-${index}`,
        gatherDate,
        collectionType: type,
        collectorStatus: index < 8 ? level : 1,
        faultRecord: type === 3 ? faultInfo : undefined,
      }
    })
    return paged(records, sent)
  })
}
