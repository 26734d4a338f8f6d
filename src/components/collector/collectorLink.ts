import type { VibrationSample } from '@/common/api'
import { linkDevice, type BluetoothDevice } from '@/platform/bluetooth'
import {
  acknowledge,
  beginMeasurement,
  gattParts,
  isFrequencySet,
  receiveMeasurement,
  setFrequency,
  type DeviceCode,
} from './frames'

/** The collector needs a moment before each command. */
const restTime = 500
/** It sets its frequency at once; how long a measurement takes, only the collector knows. */
const answerTime = 5000

/** Why a command got no answer. */
export class Interruption extends Error {
  constructor(readonly reason: 'stopped' | 'lost' | 'silent') {
    super(`The collector's answer was not waited for: ${reason}`)
  }
}

interface Reading<Answer> {
  /** What the collector is told about a frame. */
  reply?: Uint8Array
  answer?: Answer
}

/** Connects to a collector, which takes one command at a time; nothing when the device is no collector. */
export async function openCollector(device: BluetoothDevice, code: DeviceCode, onLost: () => void) {
  /** The command whose answer is awaited. Frames that belong to none are dropped. */
  let pending: { take?: (frame: Uint8Array) => void; fail: (error: unknown) => void } | undefined

  function interrupt(error: unknown = new Interruption('stopped')) {
    pending?.fail(error)
    pending = undefined
  }

  const link = await linkDevice(device.deviceId, {
    ...gattParts,
    receive: frame => pending?.take?.(frame),
    lost() {
      interrupt(new Interruption('lost'))
      onLost()
    },
  })
  if (!link) return undefined

  function send<Answer>(command: Uint8Array, read: (frame: Uint8Array) => Reading<Answer>) {
    interrupt()
    return new Promise<Answer>((resolve, fail) => {
      const own: typeof pending = { fail }
      pending = own
      const write = (bytes: Uint8Array) =>
        link!.write(bytes).catch(error => pending === own && interrupt(error))

      function take(frame: Uint8Array) {
        const { reply, answer } = read(frame)
        if (reply) void write(reply)
        if (answer === undefined) return
        pending = undefined
        resolve(answer)
      }

      setTimeout(() => {
        if (pending !== own) return
        own.take = take
        void write(command)
      }, restTime)
    })
  }

  return {
    /** Gives up the answer that is awaited. A measurement ends, since its packets are no longer acknowledged. */
    interrupt,
    async close() {
      interrupt()
      await link.close()
    },
    async setFrequency(freq: string) {
      const answer = send(setFrequency(code, freq), frame => ({ answer: isFrequencySet(frame) || undefined }))
      const timer = setTimeout(() => interrupt(new Interruption('silent')), restTime + answerTime)
      await answer.finally(() => clearTimeout(timer))
    },
    measure() {
      const receive = receiveMeasurement()
      return send<VibrationSample[]>(beginMeasurement(code), frame => {
        const { number, samples } = receive(frame)
        return { reply: number && acknowledge(code, number), answer: samples }
      })
    },
  }
}

export type CollectorLink = NonNullable<Awaited<ReturnType<typeof openCollector>>>
