import type { DeviceWarning } from '@/common/api'
import { runStateMap } from '@/common/constant/device'
import type { Device } from './devices'
import { extra } from './size'
import { hoursAgo } from './time'

/* What monitoring knows of the devices that have a run state. */

const vibration = 1
const current = 2
const cnc = 3

/** What a device is monitored with: with each mode some places on it, named as its warnings name them. */
export function monitors({ id, controlSystem, runState }: Device) {
  if (!runState) return []
  const bearings = controlSystem ? ['主轴前端', '丝杠支撑端'] : ['电机驱动端', '电机非驱动端']
  return [
    { mode: '电流电压采集', type: current, places: ['主回路'] },
    { mode: '固采', type: vibration, places: id % 3 ? bearings : [] },
    { mode: 'CNC采集', type: cnc, places: controlSystem ? ['数控系统'] : [] },
  ].filter(({ places }) => places.length)
}

export const collectors = (device: Device) =>
  monitors(device)
    .flatMap(({ type, places }) => places.map(collectorName => ({ type, collectorName })))
    .map((collector, index) => ({
      ...collector,
      collectorId: index + 1,
      collectorTypeId: collector.type === vibration ? '010000' : undefined,
    }))

/** A warning that nobody has handled yet. */
interface Warning extends Omit<DeviceWarning, 'organName' | 'runState'> {
  level: number
}

const seeds: [deviceName: string, place: string, level: number, hours: number, faultInfo: string][] = [
  ['龙门加工中心', '主轴前端', 3, 1, '振动速度有效值 11.8 mm/s，超过停机值 11.2 mm/s'],
  ['数控车床 4号', '主轴前端', 2, 2, '振动速度有效值 7.6 mm/s，超过报警值 7.1 mm/s'],
  ['数控车床 4号', '数控系统', 2, 3, 'SV0401 伺服准备就绪信号断开'],
  ['焊接机器人 2号', '主回路', 1, 5, 'B相电流比其他两相低 32%'],
  ['立式加工中心 4号', '丝杠支撑端', 1, 9, '振动速度有效值 4.7 mm/s，超过预警值 4.5 mm/s'],
  ['螺杆空压机 1号', '电机驱动端', 1, 14, '振动速度有效值 4.9 mm/s，超过预警值 4.5 mm/s'],
  ['立式加工中心 3号', '数控系统', 1, 20, '4033 主轴振动超限'],
  ['外圆磨床 1号', '主轴前端', 2, 26, '振动速度有效值 7.3 mm/s，超过报警值 7.1 mm/s'],
  ...extra(500, (index): (typeof seeds)[number] => [
    `数控车床 ${(index % 5) + 1}号`,
    index % 5 ? '数控系统' : '主轴前端',
    (index % 3) + 1,
    30 + index,
    index % 5 ? `SV0${500 + index} 伺服驱动器报警` : '振动速度有效值 7.3 mm/s，超过报警值 7.1 mm/s',
  ]),
]

export const createWarnings = (devices: Device[]) =>
  seeds.map(([name, place, level, hours, faultInfo], index): Warning => {
    const device = devices.find(({ deviceName }) => deviceName === name)!
    const collector = collectors(device).find(({ collectorName }) => collectorName === place)!
    return {
      ...collector,
      id: device.id,
      assetId: device.assetId,
      deviceName: name,
      collectorStatus: collector.type === vibration ? level : undefined,
      level,
      faultInfo,
      taskItemId: 70001 + index,
      date: hoursAgo(hours),
    }
  })

/** How serious the worst of these warnings is; 0 without any. */
export const worstLevel = (warnings: Warning[]) => Math.max(0, ...warnings.map(({ level }) => level))

const { working, down, standby, abnormal } = runStateMap.codes
const scores: Partial<Record<number, number>> = { [working]: 92, [down]: 57, [standby]: 74, [abnormal]: 36 }

/** How healthy a device is, out of 100; an offline one isn't rated. */
export function healthScore({ runState, id }: Device) {
  const score = scores[runState ?? 0]
  return score && score - (id % 4)
}
