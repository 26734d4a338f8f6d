import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import { startTestBackend } from '@/common/testBackend'
import { collector, connectCollector } from '@/components/collector/collector'
import { linkDevice } from '@/platform/bluetooth'
import { feedback } from '@/runtime'
import { useLoginStore } from '@/store/modules/loginStore'
import { createCollector } from '../../../sandbox/collector'
import { useCollectionRun } from './modules/useCollectionRun'

vi.mock('@/platform/bluetooth', () => ({ linkDevice: vi.fn() }))

/** Collectors within reach, by their names. */
const around = { '0123': createCollector('0123'), '0207': createCollector('0207') }
/** What has happened on the links, and how to cut one. */
let log: string[] = []
const cut: Record<string, () => void> = {}

beforeEach(() => {
  vi.useFakeTimers()
  vi.spyOn(console, 'warn').mockReturnValue()
  startTestBackend({})
  useLoginStore().hasLogin = true
  log = []
  vi.mocked(linkDevice).mockImplementation(async (name, { receive, lost }) => {
    const device = around[name as keyof typeof around]
    log.push(`open ${name}`)
    device.connect(frame => queueMicrotask(() => receive(frame)))
    cut[name] = () => {
      device.connect(undefined)
      lost()
    }
    return {
      async write(bytes) {
        log.push(`write ${bytes[6]!.toString(16)}`)
        device.receive(bytes)
      },
      async close() {
        log.push(`close ${name}`)
        device.connect(undefined)
      },
    }
  })
})

afterEach(async () => {
  useLoginStore().hasLogin = false
  await vi.advanceTimersByTimeAsync(10_000)
  vi.useRealTimers()
})

const connect = async (name: string) => {
  connectCollector({ deviceId: name, name })
  await vi.advanceTimersByTimeAsync(600)
}

function openRun(samplingNum = 3, freq = '416') {
  const scope = effectScope()
  return { ...scope.run(() => useCollectionRun({ samplingNum, freq }))!, leave: () => scope.stop() }
}

/** Between two measurements the collector rests; then it measures. */
const timeOfMeasurement = 1100
const samplesOfMeasurement = 1026

it('takes the measurements of a run at its frequency', async () => {
  await connect('0123')
  expect(collector).toMatchObject({ isConnected: true, isSettingFreq: false })
  expect(feedback.toast?.text).toBe('设置采样频率成功')

  const { run, start } = openRun(3, '833')
  void start()
  await vi.advanceTimersByTimeAsync(500 + timeOfMeasurement)
  expect(around['0123'].freq).toBe(833)
  expect(run).toMatchObject({ state: 'collecting', count: 1 })
  await vi.advanceTimersByTimeAsync(2 * timeOfMeasurement)
  expect(run).toMatchObject({ state: 'complete', count: 3 })
  expect(run.samples).toHaveLength(3 * samplesOfMeasurement)
})

it('keeps the finished measurements when the link is lost, and goes on from them', async () => {
  await connect('0123')
  const { run, start } = openRun(2)
  void start()
  await vi.advanceTimersByTimeAsync(timeOfMeasurement + 550)
  expect(run.count).toBe(1)
  cut['0123']!()
  await vi.advanceTimersByTimeAsync(0)
  expect(run).toMatchObject({ state: 'ready', count: 1, samples: { length: samplesOfMeasurement } })
  expect(run.failure).toContain('采集已中断')
  expect(feedback.toast?.text).toBe('蓝牙已经断开！')
  expect(collector.device).toBeUndefined()

  await connect('0123')
  expect(run.failure).toBe('')
  void start()
  await vi.advanceTimersByTimeAsync(timeOfMeasurement)
  expect(run).toMatchObject({ state: 'complete', count: 2, samples: { length: 2 * samplesOfMeasurement } })
})

it('takes nothing of a stopped run into the next one', async () => {
  await connect('0123')
  const { run, start, stop } = openRun(1)
  void start()
  await vi.advanceTimersByTimeAsync(1000)
  stop()
  await vi.advanceTimersByTimeAsync(0)
  expect(run).toMatchObject({ state: 'ready', failure: '' })
  // The first measurement arrives while the collector rests before the second.
  void start()
  await vi.advanceTimersByTimeAsync(timeOfMeasurement)
  expect(run).toMatchObject({ state: 'complete', samples: { length: samplesOfMeasurement } })
})

it('ends the run with its page', async () => {
  await connect('0123')
  const { start, leave } = openRun()
  void start()
  await vi.advanceTimersByTimeAsync(timeOfMeasurement + 550)
  leave()
  const before = log.length
  await vi.advanceTimersByTimeAsync(5000)
  expect(log.length).toBe(before)
  expect(collector.isConnected).toBe(true)
})

it('says so when the collector does not take the frequency', async () => {
  await connect('0123')
  around['0123'].connect(undefined)
  const { run, start } = openRun(1, '1660')
  void start()
  await vi.advanceTimersByTimeAsync(6000)
  expect(feedback.toast?.text).toBe('设置采样频率失败，请重试')
  expect(collector.isSettingFreq).toBe(false)
  expect(run).toMatchObject({ state: 'ready', failure: '采样频率没有设置成功，请重试' })

  // It has taken the frequency, and only the answer was lost.
  void openRun().start()
  await vi.advanceTimersByTimeAsync(600)
  expect(around['0123'].freq).toBe(416)
})

it('closes a link before it opens another, also when the person changes his mind', async () => {
  await connect('0123')
  log = []
  connectCollector({ deviceId: '0207', name: '0207' })
  connectCollector({ deviceId: '0123', name: '0123' })
  await connect('0207')
  expect(log.filter(line => !line.startsWith('write'))).toEqual(['close 0123', 'open 0207'])
  expect(collector).toMatchObject({ isConnected: true, device: { name: '0207' } })
})

it('connects a collector anew that is tapped again, once for a double tap', async () => {
  await connect('0123')
  log = []
  connectCollector({ deviceId: '0123', name: '0123' })
  await connect('0123')
  expect(log.filter(line => !line.startsWith('write'))).toEqual(['close 0123', 'open 0123'])
  expect(collector.isConnected).toBe(true)
})

it('refuses what it could not speak to', async () => {
  await connect('耳机')
  expect(feedback.toast?.text).toBe('设备名称中没有编号，无法连接')
  vi.mocked(linkDevice).mockResolvedValueOnce(undefined)
  await connect('0123')
  expect(feedback.toast?.text).toBe('获取蓝牙服务ID失败')
  vi.mocked(linkDevice).mockRejectedValueOnce(new Error('Connection timeout'))
  await connect('0123')
  expect(feedback.toast?.text).toBe('连接失败，请靠近采集器后重试')
  expect(collector.device).toBeUndefined()
})

it('lets the next user of the phone begin without a collector', async () => {
  await connect('0123')
  useLoginStore().hasLogin = false
  await vi.advanceTimersByTimeAsync(0)
  expect(log.at(-1)).toBe('close 0123')
  expect(collector.device).toBeUndefined()
})
