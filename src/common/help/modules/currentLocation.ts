import * as api from '@/common/api'
import { getLocation } from '@/platform/location'

/** Reports where the signed-in repairman is; a phone that can't tell reports nothing. */
export async function getCurrentLocation() {
  try {
    const { longitude, latitude } = await getLocation()
    await api.setRepairmanLocation({ position: `${longitude},${latitude}` }, api.background)
  } catch {
    // The next report follows within seconds.
  }
}
