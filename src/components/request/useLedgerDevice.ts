import * as api from '@/common/api'
import type { ScanResult } from '@/components/media/useScan'
import type { DeviceChoice } from '@/router'
import { toast } from '@/runtime'
import { awaitChoice, useLatestDevice } from './useLatestDevice'

/** What the picker tells of a device, or its whole record. */
export type LedgerDevice = DeviceChoice & Partial<api.DeviceAsset>

/** The company's device that a request is about. Codes of products count where a form can do with them. */
export function useLedgerDevice(take: (device: LedgerDevice) => unknown, { hasProducts = false } = {}) {
  const { choose, bring } = useLatestDevice(take)

  const lookUp = (assetId: api.Id) => bring(api.getAssetInfo({ id: assetId }))
  const lookUpProduct = (id: api.Id) => bring(api.getDeviceInfoByMftrAssetId(id))

  function takeCode(code: ScanResult) {
    if (code.type === 'device') awaitChoice(lookUp(code.assetId))
    else if (hasProducts) awaitChoice(lookUpProduct(code.id))
    else toast('未识别到设备')
  }

  return { choose, lookUp, lookUpProduct, takeCode }
}
