import { expect, it } from 'vitest'
import {
  acknowledge,
  beginMeasurement,
  buildFrame,
  getDeviceCode,
  oldDeviceMap,
  receiveMeasurement,
  setFrequency,
  toFreq,
} from './frames'

const hex = (bytes: Uint8Array) => Buffer.from(bytes).toString('hex').toUpperCase()
const code = oldDeviceMap['D9:A6:B8:A4:80:F9']!

it('builds the frames that collectors take', () => {
  expect(hex(beginMeasurement(code))).toBe('AA557FC3C001010000010000027FAAED')
  expect(hex(setFrequency(code, '416'))).toBe('AA557FC3C08101110101000105967FAAED')
  expect(hex(acknowledge(oldDeviceMap['CF:AA:DB:CF:E7:B5']!, Uint8Array.of(0, 10)))).toBe(
    'AA557FC3C20120000A0100002B7FAAED',
  )
})

it.each([
  ['TMS-VIB-0123', [0, 0x7b]],
  ['9999', [0x27, 0x0f]],
  ['7', [0, 7]],
  ['VIB-0000', [0, 0]],
  ['Collector', undefined],
  ['', undefined],
])('reads the code of a collector called "%s"', (name, expected) => {
  expect(getDeviceCode(name)).toEqual(expected)
})

it.each([
  ['1660Hz', '1660'],
  ['500Hz', '416'],
  ['', '416'],
  [undefined, '416'],
])('samples a point rated at %s with %s Hz', (rate, freq) => {
  expect(toFreq(rate)).toBe(freq)
})

const handshake = (count: number) => buildFrame(code, [1, 0x10, 0, count, 0, 0, 0, 0, 0])
const packet = (sequence: number, ...data: number[]) =>
  buildFrame(code, [1, 0x21, 0, sequence, 0, 0, 0, ...data, ...Array<number>(228 - data.length).fill(0)])

it('puts a measurement together, and asks for each packet', () => {
  const receive = receiveMeasurement()
  expect(receive(handshake(2))).toEqual({ number: Uint8Array.of(0, 2) })
  expect(receive(packet(1, 0x34, 0x12, 0x78, 0x56, 0xbc, 0x9a))).toEqual({ number: Uint8Array.of(0, 1) })
  // Neither an acknowledged frequency nor a shorter frame belongs to it.
  expect(receive(buildFrame(code, [0x81, 0x10, 0x11, 1, 1, 0, 1]))).toEqual({})
  const { samples } = receive(packet(2))
  expect(samples).toHaveLength(76)
  expect(samples![0]).toEqual({ x: '0x1234', y: '0x5678', z: '0x9abc' })
})

it.each([
  ['the sign of a packet that goes on', [0, 0x5c, 0x03]],
  ['the same across bytes', [0x05, 0xc0, 0x30]],
  ['the end of a frame', [0x7f, 0xaa, 0xed]],
])('takes samples that look like %s for samples', (_, data) => {
  const receive = receiveMeasurement()
  receive(handshake(2))
  expect(receive(packet(1, ...data)).number).toEqual(Uint8Array.of(0, 1))
  expect(receive(packet(2, ...data)).samples).toHaveLength(76)
})

it('joins the chunks of a long packet', () => {
  const receive = receiveMeasurement()
  receive(handshake(1))
  const start = packet(1).fill(1, 12)
  expect(receive(start)).toEqual({})
  const end = packet(9)
  expect(receive(end)).toMatchObject({ number: Uint8Array.of(0, 1), samples: { length: 78 } })
})

it.each([244, 300, 262, 246])('closes a packet of %i bytes with its last notification', length => {
  const receive = receiveMeasurement()
  receive(handshake(1))
  const sent = buildFrame(code, [1, 0x21, 0, 1, 0, 0, 0, ...Array<number>(length - 16).fill(1)])
  const parts = [sent.slice(0, 244), sent.slice(244)].filter(part => part.length)
  const answers = parts.map(receive)
  expect(answers.at(-1)).toMatchObject({
    number: Uint8Array.of(0, 1),
    samples: { length: Math.floor((length - 16) / 6) },
  })
})

it('takes a single short notification for a packet, but no state of the collector', () => {
  const receive = receiveMeasurement()
  receive(handshake(1))
  const short = (length: number) =>
    buildFrame(code, [1, 0x21, 0, 1, 0, 0, 0, ...Array<number>(length - 16).fill(1)])
  expect(receive(short(50))).toEqual({})
  expect(receive(buildFrame(code, [0x5c, 0x03, ...Array<number>(13).fill(1)]))).toEqual({})
  expect(receive(short(100)).samples).toHaveLength(14)
})

it('forgets what an earlier measurement has left', () => {
  const receive = receiveMeasurement()
  receive(packet(7))
  receive(packet(8).fill(1, 12))
  receive(handshake(1))
  expect(receive(packet(1)).samples).toHaveLength(38)
})
