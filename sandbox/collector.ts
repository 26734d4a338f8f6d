import { buildFrame, freqList, getDeviceCode, xor } from '@/components/collector/frames'
import { readMotor } from './vibration'

const measuringTime = 600
const packetCount = 27
const samplesOfPacket = 38

const twoBytes = (number: number) => [number >> 8, number & 0xff]
const littleEndian = (number: number) => [number & 0xff, (number >> 8) & 0xff]

/** A vibration collector: takes the frames that are written to it, and answers through `send` while it is connected. */
export function createCollector(name: string) {
  const code = getDeviceCode(name)!
  let freq = 416
  let send: ((frame: Uint8Array) => void) | undefined
  /** What the next acknowledgements bring. */
  let waiting: Uint8Array[] = []

  function measure() {
    const readings = readMotor(freq, packetCount * samplesOfPacket)
    waiting = Array.from({ length: packetCount }, (_, index) => {
      const own = readings.slice(index * samplesOfPacket, (index + 1) * samplesOfPacket)
      const data = own.flat().flatMap(littleEndian)
      return buildFrame(code, [0x01, 0x21, ...twoBytes(index + 1), 0, 0, 0, ...data])
    })
    send?.(buildFrame(code, [0x01, 0x10, ...twoBytes(packetCount), 0, 0, 0, 0, 0]))
  }

  function receive(frame: Uint8Array) {
    const content = frame.slice(3, -4)
    // What isn't meant for it, or has been damaged on the way, it doesn't hear.
    if (xor(content) !== frame.at(-4) || code.some((byte, at) => content[at] !== byte)) return
    const command = (content[2]! << 8) | content[3]!
    if (command === 0x8101) {
      freq = parseInt(freqList.find(({ value }) => value === content.at(-1))!.label)
      send?.(buildFrame(code, [0x81, 0x10, 0x11, 0x01, 0x01, 0x00, 0x01]))
    } else if (command === 0x0101) {
      waiting = []
      setTimeout(measure, measuringTime)
    } else if (command === 0x0120) {
      const next = waiting.shift()
      if (next) send?.(next)
    }
  }

  return {
    name,
    get freq() {
      return freq
    },
    /** Without a listener it is disconnected. */
    connect(listener?: typeof send) {
      send = listener
      waiting = []
    },
    receive,
  }
}
