import { onScopeDispose, shallowReactive, watch } from 'vue'
import type { VibrationSample } from '@/common/api'
import { collector, measure, setFreq, stopMeasuring } from '@/components/collector/collector'
import { Interruption } from '@/components/collector/collectorLink'
import type { CollectionSettings } from '@/router'

const noRun = () => ({
  state: 'ready' as 'ready' | 'collecting' | 'complete',
  /** What it was started with. */
  settings: undefined as CollectionSettings | undefined,
  /** Finished measurements, and their samples. */
  count: 0,
  samples: [] as readonly VibrationSample[],
  /** Milliseconds since the start. */
  time: 0,
  /** Why the last run came to nothing. */
  failure: '',
})

const tick = 50
const lostText = '采集已中断，请重新连接采集设备后再采集'

/** Takes the measurements of one collection, one after the other, as long as the page is open. */
export function useCollectionRun(settings: CollectionSettings) {
  const run = shallowReactive(noRun())
  let hasLeft = false

  const reset = (failure = '') => void Object.assign(run, noRun(), { failure })

  async function collect({ freq, samplingNum }: CollectionSettings) {
    if (!(await setFreq(freq)))
      return reset(collector.isConnected ? '采样频率没有设置成功，请重试' : lostText)
    while (run.count < samplingNum) {
      if (hasLeft) return
      const samples = await measure()
      run.samples = [...run.samples, ...samples]
      run.count++
    }
    run.state = 'complete'
  }

  async function start() {
    const started = { ...settings }
    Object.assign(run, noRun(), { state: 'collecting', settings: started })
    const begun = Date.now()
    const clock = setInterval(() => (run.time = Date.now() - begun), tick)
    try {
      await collect(started)
    } catch (error) {
      const isStopped = error instanceof Interruption && error.reason === 'stopped'
      if (!isStopped) console.warn(error)
      reset(isStopped ? '' : lostText)
    } finally {
      clearInterval(clock)
    }
  }

  /** Ends the run, or throws away what it has brought. */
  function stop() {
    if (run.state === 'collecting') stopMeasuring()
    else reset()
  }

  // Who has connected a collector again has read why.
  watch(
    () => collector.isConnected,
    () => collector.isConnected && (run.failure = ''),
  )

  onScopeDispose(() => {
    hasLeft = true
    stop()
  })

  return { run, start, stop }
}

/** Minutes, seconds and milliseconds. */
export function formatTime(time: number) {
  if (!time) return '00:00:000'
  const steps = Math.floor(time / tick) * tick
  return [Math.floor(steps / 60_000) % 60, Math.floor(steps / 1000) % 60, steps % 1000].join(':')
}
