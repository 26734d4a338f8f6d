import { computed, onScopeDispose, shallowReactive, watch } from 'vue'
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
  /** What has interrupted the run. */
  failure: '',
})

type Run = ReturnType<typeof noRun>

const tick = 50
const lostText = '采集已中断，请重新连接采集设备后再采集'

/** Finished measurements cost time, so a run goes on from them as long as they fit the settings. */
const canContinue = ({ settings, count }: Run, { freq, samplingNum }: CollectionSettings) =>
  count > 0 && settings?.freq === freq && count <= samplingNum

/** Takes the measurements of one collection, one after the other, as long as the page is open. */
export function useCollectionRun(settings: CollectionSettings) {
  const run = shallowReactive(noRun())
  let hasLeft = false

  const reset = () => void Object.assign(run, noRun())
  const interrupt = (failure: string) => void Object.assign(run, { state: 'ready', failure })

  async function collect({ freq, samplingNum }: CollectionSettings) {
    if (!(await setFreq(freq)))
      return interrupt(collector.isConnected ? '采样频率没有设置成功，请重试' : lostText)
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
    if (!canContinue(run, started)) reset()
    Object.assign(run, { state: 'collecting', settings: started, failure: '' })
    const begun = Date.now() - run.time
    const clock = setInterval(() => (run.time = Date.now() - begun), tick)
    try {
      await collect(started)
    } catch (error) {
      if (error instanceof Interruption && error.reason === 'stopped') return reset()
      console.warn(error)
      interrupt(lostText)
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

  /** Finished measurements wait for the rest. */
  const isInterrupted = computed(() => run.state === 'ready' && canContinue(run, settings))

  return { run, isInterrupted, start, stop }
}

/** Minutes, seconds and milliseconds. */
export function formatTime(time: number) {
  if (!time) return '00:00:000'
  const steps = Math.floor(time / tick) * tick
  return [Math.floor(steps / 60_000) % 60, Math.floor(steps / 1000) % 60, steps % 1000].join(':')
}
