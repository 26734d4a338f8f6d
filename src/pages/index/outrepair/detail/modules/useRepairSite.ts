import { shallowRef, watch } from 'vue'
import type { OutRepairCustomer } from '@/common/api'
import { getAreaName, getProvinceName, loadRegionData } from '@/common/utils'
import { geocode } from '@/platform/places'

/** Where an address is. Its street alone may be one of another city. */
async function locate({ companyAreaCode, companyAddress = '' }: OutRepairCustomer) {
  await loadRegionData()
  const isWhole = companyAddress.startsWith(getProvinceName(companyAreaCode))
  const region = isWhole ? '' : getAreaName(companyAreaCode).replaceAll('-', '')
  const found = await geocode(region + companyAddress)
  return typeof found?.location === 'string' ? found.location.split(',') : undefined
}

/** Where the repairman of an order is expected, for the map on which he comes closer. */
export function useRepairSite(customer: () => OutRepairCustomer | undefined) {
  const site = shallowRef<string[]>()
  watch(
    () => customer()?.companyAddress,
    async address => {
      // Without it the map shows the repairman alone.
      site.value = address ? await locate(customer()!).catch(() => undefined) : undefined
    },
  )
  return site
}
