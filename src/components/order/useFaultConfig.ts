import * as api from '@/common/api'
import { usePageData } from '@/components/list/usePageData'
import { storage } from '@/platform/storage'

const key = 'faultConfig'

/** How the company tells its orders apart: what it said last time holds until the next answer, and no field comes and goes. */
export function useFaultConfig() {
  return usePageData<api.FaultConfig>(async show => {
    const known = storage.get<api.FaultConfig>(key)
    if (known) show(known)
    const answer = await api.getFaultConfig({}, api.background)
    storage.set(key, answer)
    return answer
  })
}
