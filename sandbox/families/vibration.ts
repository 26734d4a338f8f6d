import * as api from '@/common/api'
import { taskItemStatusEnu } from '@/common/constant/plan'
import type { Backend } from '../backend'
import { actionButton, table } from '../controlPage'
import { refuse } from '../envelope'
import { now } from '../world/time'

/** The collector writes signed 16-bit numbers, 2048 for each g. */
const acceleration = (text: string) => (((Number(text) << 16) >> 16) * 9.8) / 2048

const average = (values: number[]) => values.reduce((sum, value) => sum + value, 0) / values.length
const rounded = (value: number) => Number(value.toFixed(3))

/** The strength of each frequency up to half the sampling frequency. */
const spectrum = (wave: number[]) =>
  Array.from({ length: wave.length / 2 }, (_, bin) => {
    const angle = (2 * Math.PI * bin) / wave.length
    const part = (turn: (angle: number) => number) =>
      average(wave.map((value, at) => value * turn(angle * at)))
    return rounded(2 * Math.hypot(part(Math.cos), part(Math.sin)))
  })

type Measurement = Pick<api.VibrationUpload, 'data' | 'freq' | 'samplingNum' | 'mainDoa' | 'collectorTypeId'>

function analyse({ data, freq, ...rest }: Measurement, gatherDate = now()): api.VibrationResult {
  const samples = data.slice(0, 256)
  const fs = Number(freq)
  const result: api.VibrationResult = {
    ...rest,
    gatherDate,
    fs,
    timeDomainX: samples.map((_, at) => rounded(at / fs)),
    freqDomianX: samples.slice(samples.length / 2).map((_, bin) => rounded((bin * fs) / samples.length)),
  }
  for (const [axis, name] of [
    ['x', 'X'],
    ['y', 'Y'],
    ['z', 'Z'],
  ] as const) {
    const wave = samples.map(sample => acceleration(sample[axis]))
    const rms = Math.sqrt(average(wave.map(value => value ** 2))) || 1
    result[axis] = wave.map(rounded)
    result[`fft${name}`] = spectrum(wave)
    result[`mean${name}`] = rounded(average(wave.map(Math.abs)))
    result[`rms${name}`] = rounded(rms)
    result[`pf${name}`] = rounded(Math.max(...wave.map(Math.abs)) / rms)
    result[`kurtosis${name}`] = rounded(average(wave.map(value => value ** 4)) / rms ** 4)
  }
  return result
}

/** What a collector would measure on a motor that runs at 3000 turns a minute. */
function measure({ rate, times, mainDoa, collectorTypeId }: api.CollectPoint): Measurement {
  const freq = rate.replace('Hz', '')
  const swing = (at: number, strength: number) => {
    const turn = (2 * Math.PI * 50 * at) / Number(freq)
    const value = strength * (Math.sin(turn) + 0.4 * Math.sin(2.02 * turn) + 0.15 * Math.sin(3.3 * turn + 1))
    return `0x${(Math.round(value) & 0xffff).toString(16).padStart(4, '0')}`
  }
  const data = Array.from({ length: 256 }, (_, at) => ({
    x: swing(at, 620),
    y: swing(at + 3, 410),
    z: swing(at + 7, 230),
  }))
  return { data, freq, samplingNum: times, mainDoa, collectorTypeId }
}

/** Vibration measured on patrol items, and its analysis. */
export function vibration({ world, control, serve }: Backend) {
  const results = new Map<string, api.VibrationResult>()
  const measured = world.tasks.filter(task => task.item.deviceCollectors)
  for (const { taskItemId, item, actFinishTime } of measured) {
    if (actFinishTime)
      results.set(String(taskItemId), analyse(measure(item.deviceCollectors![0]), actFinishTime))
  }

  serve(api.fetchCollectInfoData, ({ sent }) => results.get(String(sent.taskId)) ?? {})
  serve(api.fetchCollectEnable, ({ sent }) => results.has(String(sent.taskId)))
  serve(api.updatePatrolCollectedData, ({ sent }) => {
    if (!sent.data?.length) refuse('没有采集到振动数据')
    results.set(String(sent.taskid), analyse(sent))
  })
  serve(api.getCollectorType, () => ({
    '010000': '轴承',
    '010001': '主轴轴承',
    '020000': '齿轮',
  }))

  control({
    key: 'vibration',
    title: '振动采集',
    render: () =>
      table(
        ['巡检项目', '测点', '数据', ''],
        measured
          .filter(task => task.itemState === taskItemStatusEnu.running)
          .map(({ taskItemId, plan, item }) => {
            const isCollected = results.has(String(taskItemId))
            return [
              `${plan.planName}：${item.part}`,
              item.deviceCollectors![0].collectorName,
              isCollected ? '已采集' : '未采集',
              isCollected
                ? actionButton('vibration/clear', '清除', { item: taskItemId })
                : actionButton('vibration/collect', '采集', { item: taskItemId }),
            ]
          }),
      ),
    actions: {
      collect({ item: taskItemId }) {
        const task = measured.find(one => String(one.taskItemId) === taskItemId) ?? refuse('没有这个项目')
        results.set(taskItemId, analyse(measure(task.item.deviceCollectors![0])))
        return '振动数据已采集'
      },
      clear({ item: taskItemId }) {
        results.delete(taskItemId)
        return '振动数据已清除'
      },
    },
  })
}
