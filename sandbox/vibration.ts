import type { CollectPoint, VibrationResult, VibrationSample, VibrationUpload } from '@/common/api'

/** Vibration as the collector writes it down: steps of a signed 16-bit number along x, y and z. */
export type Reading = readonly [x: number, y: number, z: number]

const stepsOfOneG = 2048
const gravity = 9.8

/** A motor at 3,000 turns a minute with a worn bearing: hertz, and the strength in g. */
const tones = [
  [50, 0.3],
  [100, 0.12],
  [150, 0.05],
  [178, 0.08],
  [356, 0.06],
  [1240, 0.04],
] as const
const directions = [1, 0.66, 0.37]

/** A number between −1 and 1 that looks random and is the same every time. */
const noise = (seed: number) => ((Math.sin(seed * 12.9898) * 43758.5453) % 1) as number

/** What a collector reads on the motor. Its filter keeps out the tones that it is too slow for. */
export function readMotor(freq: number, count: number): Reading[] {
  const heard = tones.filter(([tone]) => tone < freq / 2)
  return Array.from({ length: count }, (_, at) => {
    const [x = 0, y = 0, z = 0] = directions.map((share, axis) => {
      const swings = heard.map(
        ([tone, strength]) => strength * Math.sin((2 * Math.PI * tone * at) / freq + axis),
      )
      const sum = swings.reduce((total, swing) => total + swing, 0.02 * noise(at * 3 + axis))
      return Math.round(share * sum * stepsOfOneG)
    })
    return [x, y, z]
  })
}

export type Measurement = Pick<
  VibrationUpload,
  'data' | 'freq' | 'samplingNum' | 'mainDoa' | 'collectorTypeId'
> & { gatherDate: string }

const toText = (steps: number) => `0x${(steps & 0xffff).toString(16).padStart(4, '0')}`
const toAcceleration = (text: string) => (((Number(text) << 16) >> 16) * gravity) / stepsOfOneG

/** A finished measurement at a point. */
export function measure(point: CollectPoint, gatherDate: string): Measurement {
  const { rate, times: samplingNum, mainDoa, collectorTypeId } = point
  const freq = rate.replace('Hz', '')
  const once = readMotor(Number(freq), 1024).map(([x, y, z]): VibrationSample => ({
    x: toText(x),
    y: toText(y),
    z: toText(z),
  }))
  const data = Array.from({ length: samplingNum }, () => once).flat()
  return { data, freq, samplingNum, mainDoa, collectorTypeId, gatherDate }
}

/** Begins the id of what a collector that is fixed to a device has measured; the time follows. */
export const fixedMeasurement = 'fixed-'
const fixedPoint: CollectPoint = {
  collectorName: '',
  collectorId: 1,
  mainDoa: 'x',
  collectorTypeId: '010000',
  rate: '3330Hz',
  times: 4,
}

/** It measures the same every time, so nothing of it has to be kept. */
export const measureFixed = (id: string) =>
  id.startsWith(fixedMeasurement) ? measure(fixedPoint, id.slice(fixedMeasurement.length)) : undefined

type Complex = readonly [real: number, imaginary: number]

/** The Fourier transform of a wave whose length is a power of two. */
function transform(wave: readonly number[]): Complex[] {
  if (wave.length === 1) return [[wave[0]!, 0]]
  const even = transform(wave.filter((_, at) => at % 2 === 0))
  const odd = transform(wave.filter((_, at) => at % 2))
  const turned = odd.map(([real, imaginary], at): Complex => {
    const angle = (-2 * Math.PI * at) / wave.length
    const [cos, sin] = [Math.cos(angle), Math.sin(angle)]
    return [real * cos - imaginary * sin, real * sin + imaginary * cos]
  })
  return [
    ...even.map(([real, imaginary], at): Complex => [real + turned[at]![0], imaginary + turned[at]![1]]),
    ...even.map(([real, imaginary], at): Complex => [real - turned[at]![0], imaginary - turned[at]![1]]),
  ]
}

const average = (values: readonly number[]) => values.reduce((sum, value) => sum + value, 0) / values.length
const rounded = (value: number) => Number(value.toFixed(3))

/** How strong each frequency is, on the average of the measurements. */
function spectrum(wave: readonly number[], measurements: number, size: number) {
  const length = Math.floor(wave.length / measurements)
  const spectra = Array.from({ length: measurements }, (_, index) =>
    transform(wave.slice(index * length, index * length + size)).map(
      part => (2 * Math.hypot(...part)) / size,
    ),
  )
  return Array.from({ length: size / 2 }, (_, at) => rounded(average(spectra.map(one => one[at]!))))
}

export function analyse({ data, freq, samplingNum, ...rest }: Measurement): VibrationResult {
  const fs = Number(freq)
  const size = 2 ** Math.floor(Math.log2(data.length / samplingNum))
  const result: VibrationResult = {
    ...rest,
    samplingNum,
    fs,
    timeDomainX: data.map((_, at) => rounded(at / fs)),
    freqDomianX: Array.from({ length: size / 2 }, (_, at) => rounded((at * fs) / size)),
  }
  for (const [axis, name] of [
    ['x', 'X'],
    ['y', 'Y'],
    ['z', 'Z'],
  ] as const) {
    const wave = data.map(sample => toAcceleration(sample[axis]))
    const sizes = wave.map(Math.abs)
    const rms = Math.sqrt(average(wave.map(value => value ** 2))) || 1
    result[axis] = wave.map(rounded)
    result[`fft${name}`] = spectrum(wave, samplingNum, size)
    result[`mean${name}`] = rounded(average(sizes))
    result[`rms${name}`] = rounded(rms)
    result[`pf${name}`] = rounded(sizes.reduce((top, value) => Math.max(top, value), 0) / rms)
    result[`kurtosis${name}`] = rounded(average(wave.map(value => value ** 4)) / rms ** 4)
  }
  return result
}
