import { shallowRef, watch } from 'vue'
import type { OutRepairCustomer } from '@/common/api'
import { getAreaName, getProvinceName, loadRegionData } from '@/common/utils'
import { geocode } from '@/platform/places'
import { storage } from '@/platform/storage'
import { onPageShow, usePage } from '@/runtime'

/** Where an address is. Its street alone may be one of another city. */
async function locate({ companyAreaCode, companyAddress = '' }: OutRepairCustomer) {
  await loadRegionData()
  const isWhole = companyAddress.startsWith(getProvinceName(companyAreaCode))
  const region = isWhole ? '' : getAreaName(companyAreaCode).replaceAll('-', '')
  const found = await geocode(region + companyAddress)
  return typeof found?.location === 'string' ? found.location.split(',').map(Number) : undefined
}

/**
 * Tells the map on which a repairman comes closer where he is expected: at the customer of the order from which it is
 * opened.
 */
export function useRepairSite(customer: () => OutRepairCustomer | undefined) {
  const { isOnTop } = usePage()
  const site = shallowRef<number[]>()

  const tell = () => storage.set('companyPosition', site.value)
  onPageShow(tell)
  watch(site, () => isOnTop() && tell())

  watch(
    () => customer()?.companyAddress,
    async address => {
      // Without it the map shows the repairman alone.
      site.value = address ? await locate(customer()!).catch(() => undefined) : undefined
    },
  )
}
