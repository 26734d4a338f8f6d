import * as api from '@/common/api'
import type { ScanResult } from '@/components/media/useScan'
import type { DeviceChoice } from '@/router'
import { toast } from '@/runtime'

/** What the picker tells of a device, or its whole record. */
export type LedgerDevice = DeviceChoice & Partial<api.DeviceAsset>

/**
 * The company's device that a request is about. The last choice counts, however late the record of an earlier one comes.
 * Codes of products go to `takeProduct`, where a form can do with them.
 */
export function useLedgerDevice(
  take: (device: LedgerDevice) => unknown,
  takeProduct?: (id: string) => unknown,
) {
  let latest: unknown

  function choose(device: LedgerDevice) {
    latest = device
    return take(device)
  }

  async function lookUp(assetId: api.Id) {
    const thisOne = (latest = {})
    try {
      const device = await api.getAssetInfo({ id: assetId }, { showLoading: true })
      if (latest === thisOne) await take(device)
    } catch (error) {
      // Whoever can't be told of a device chooses it by hand; the request layer has said why.
      if (!(error instanceof api.ApiError || error instanceof api.TransportError)) throw error
    }
  }

  function takeCode(code: ScanResult) {
    if (code.type === 'device') return lookUp(code.assetId)
    if (takeProduct) return takeProduct(code.id)
    toast('未识别到设备')
  }

  return { choose, lookUp, takeCode }
}
