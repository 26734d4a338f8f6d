import { onMounted } from 'vue'
import * as api from '@/common/api'
import type { ScanResult } from '@/components/media/useScan'
import type { DeviceChoice } from '@/router'
import { toast, useKept, usePage } from '@/runtime'
import { awaitChoice, useLatestDevice } from './useLatestDevice'

/** What the picker tells of a device, or its whole record. */
export type LedgerDevice = DeviceChoice & Partial<api.DeviceAsset>

/** What a code names, or the picker. */
type Code = ScanResult | { type: 'device'; assetId: api.Id }

/** The company's device that a request is about. Codes of products count where a form can do with them. */
export function useLedgerDevice(take: (device: LedgerDevice) => unknown, { hasProducts = false } = {}) {
  const { choose, bring } = useLatestDevice(take)

  const lookUp = (assetId: api.Id) => bring(api.getAssetInfo({ id: assetId }))
  const lookUpProduct = (id: api.Id) => bring(api.getDeviceInfoByMftrAssetId(id))

  /** What somebody has chosen, until its record is there. After a reload the form would be about the former device. */
  const asked = useKept<Code | undefined>('askedDevice', undefined)

  function takeCode(code: Code) {
    if (code.type !== 'device' && !hasProducts) return toast('未识别到设备')
    asked.value = code
    const bringing = code.type === 'device' ? lookUp(code.assetId) : lookUpProduct(code.id)
    awaitChoice(bringing.finally(() => (asked.value = undefined)))
  }

  const { page } = usePage()
  onMounted(async () => {
    await page.restored
    if (asked.value) takeCode(asked.value)
  })

  return { choose, lookUp, lookUpProduct, takeCode }
}
