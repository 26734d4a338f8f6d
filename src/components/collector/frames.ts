import type { VibrationSample } from '@/common/api'

/*
 * What crosses the radio link to a vibration collector, in both directions:
 *
 *   AA 55 7F | device code (2) | command (2) | parameters or data | checksum | 7F AA ED
 *
 * A measurement comes as numbered packets, each of which the collector sends when the one before is acknowledged.
 */

/** The service that a collector advertises. */
export const collectorService = '6E400001-B5A3-F393-E0A9-E50E24DCCA9E'
/** Parts of the ids under which it is spoken to once it is connected. */
export const gattParts = { service: 'CA9E', write: '6E400002', notify: '6E400003' }

const header = [0xaa, 0x55, 0x7f]
const tail = [0x7f, 0xaa, 0xed]

/** Of a received frame: where its command, its count or sequence and its data begin. */
const commandAt = 5
const numberAt = 7
const dataAt = 12
const checksumLength = 1

const handshakeLength = 18
/** Such a frame says something else, whatever it ends with. */
const statusLength = 50
const chunkLength = 244
const sampleLength = 6

/** The sampling frequencies of the collector, in the order in which people choose. */
export const freqList = [
  { value: 0x01, label: '6660Hz' },
  { value: 0x02, label: '3330Hz' },
  { value: 0x03, label: '1660Hz' },
  { value: 0x04, label: '833Hz' },
  { value: 0x05, label: '416Hz' },
] as const
export const defaultFreq = '416'

/** The frequency that the collector can do, in hertz without unit, for whatever a point is rated at. */
export function toFreq(rate?: string) {
  const freq = String(parseInt(rate ?? ''))
  return freqList.some(({ label }) => label === `${freq}Hz`) ? freq : defaultFreq
}

export type DeviceCode = readonly [high: number, low: number]

/** Collectors whose names don't carry their codes, by their Bluetooth addresses. */
export const oldDeviceMap: Readonly<Record<string, DeviceCode>> = {
  'CF:AA:DB:CF:E7:B5': [0xc3, 0xc2],
  'D9:A6:B8:A4:80:F9': [0xc3, 0xc0],
}

/** The code that every frame carries: the number at the end of the collector's name. */
export function getDeviceCode(name = ''): DeviceCode | undefined {
  const number = parseInt(name.slice(-4))
  return number >= 0 ? [number >> 8, number & 0xff] : undefined
}

export function xor(bytes: Iterable<number>) {
  let sum = 0
  for (const byte of bytes) sum ^= byte
  return sum
}

export const buildFrame = (code: DeviceCode, content: readonly number[]) =>
  Uint8Array.of(...header, ...code, ...content, xor([...code, ...content]), ...tail)

export function setFrequency(code: DeviceCode, freq: string) {
  const { value } = freqList.find(({ label }) => label === `${freq}Hz`)!
  return buildFrame(code, [0x81, 0x01, 0x11, 0x01, 0x01, 0x00, 0x01, value])
}

export const beginMeasurement = (code: DeviceCode) =>
  buildFrame(code, [0x01, 0x01, 0x00, 0x00, 0x01, 0x00, 0x00])

/** Answers a frame by the count or sequence that it brought. */
export const acknowledge = (code: DeviceCode, number: Uint8Array) =>
  buildFrame(code, [0x01, 0x20, ...number, 0x01, 0x00, 0x00])

const holds = (bytes: Uint8Array, at: number, wanted: readonly number[]) =>
  wanted.every((byte, index) => bytes[at + index] === byte)

export const isFrequencySet = (frame: Uint8Array) =>
  frame.length === 16 && holds(frame, commandAt, [0x81, 0x10])

/** Marks a packet that goes on, and short frames that belong to none. */
function isMarked(frame: Uint8Array) {
  const start = frame.subarray(0, dataAt)
  return start.some((_, at) => holds(start, at, [0x5c, 0x03]))
}

/** Packets come in chunks of full length, of which the last may be shorter. */
function isChunk(frame: Uint8Array, isFirst: boolean) {
  if (frame.length === chunkLength) return true
  if (!holds(frame, 0, header)) return !isFirst
  return isFirst && frame.length > handshakeLength && frame.length !== statusLength && !isMarked(frame)
}

/** Sample data may hold any bytes, so only the place tells whether these mark the end of a packet, or its going on. */
const closesPacket = (packet: Uint8Array, chunks: number) =>
  holds(packet, packet.length - tail.length, tail) && !(chunks === 1 && isMarked(packet))

function decodeSamples(data: Uint8Array): VibrationSample[] {
  const view = new DataView(data.buffer)
  const read = (at: number) => `0x${view.getUint16(at, true).toString(16).padStart(4, '0')}`
  return Array.from({ length: Math.floor(data.length / sampleLength) }, (_, index) => {
    const at = index * sampleLength
    return { x: read(at), y: read(at + 2), z: read(at + 4) }
  })
}

const join = (parts: readonly Uint8Array[]) => Uint8Array.from(parts.flatMap(part => [...part]))

interface Received {
  /** The count or sequence that the collector waits to have acknowledged. */
  number?: Uint8Array
  /** All samples of the measurement, with its last packet. */
  samples?: VibrationSample[]
}

/** Puts one measurement together from the frames that follow its command. */
export function receiveMeasurement() {
  let expected = 10
  let packets: Uint8Array[] = []
  let chunks: Uint8Array[] = []

  return (frame: Uint8Array): Received => {
    let number: Uint8Array | undefined
    if (frame.length === handshakeLength && holds(frame, 0, header)) {
      number = frame.slice(numberAt, numberAt + 2)
      expected = (number[0]! << 8) | number[1]!
      // Whatever came before belongs to an earlier measurement.
      packets = []
      chunks = []
    } else if (isChunk(frame, !chunks.length)) {
      chunks.push(frame)
      const packet = join(chunks)
      if (!closesPacket(packet, chunks.length)) return {}
      chunks = []
      number = packet.slice(numberAt, numberAt + 2)
      packets.push(packet.subarray(dataAt, -checksumLength - tail.length))
    } else return {}
    return { number, samples: packets.length === expected ? decodeSamples(join(packets)) : undefined }
  }
}
