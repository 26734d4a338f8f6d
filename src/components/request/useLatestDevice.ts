import * as api from '@/common/api'
import { showWork, toast } from '@/runtime'

/** For what somebody has just chosen: until it comes the form shows the former device, which nobody is to send. */
export const awaitChoice = (bringing: Promise<void>) => void showWork(() => bringing).catch(console.error)

/** The device of a form. The last choice counts, however late the record of an earlier one comes. */
export function useLatestDevice<Device>(take: (device: Device) => unknown) {
  let latest: unknown

  function choose(device: Device) {
    latest = device
    return take(device)
  }

  /** Rejects where the answer got lost: asking again may help. */
  async function bring(loading: Promise<Device | null>, unknown = '未识别到设备') {
    const thisOne = (latest = {})
    try {
      const device = await loading
      if (latest !== thisOne) return
      if (device) await take(device)
      else toast(unknown)
    } catch (error) {
      // Whoever can't be told of a device chooses it by hand.
      if (!(error instanceof api.ApiError)) throw error
      if (error.isUntold && latest === thisOne) toast(unknown)
    }
  }

  return { choose, bring }
}
