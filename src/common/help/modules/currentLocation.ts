import * as api from '@/common/api'
import { getLocation } from '@/platform/location'
import { isLocationEnabled } from '@/platform/permission'

/**
 * Reports where the signed-in person is. A phone that can't tell reports nothing, nor does one whose person has had enough
 * meanwhile.
 */
export async function getCurrentLocation(isWanted = () => true) {
  try {
    if (!(await isLocationEnabled())) return
    const { longitude, latitude } = await getLocation()
    if (isWanted()) await api.setRepairmanLocation({ position: `${longitude},${latitude}` }, api.background)
  } catch {
    // The next report follows within seconds.
  }
}
