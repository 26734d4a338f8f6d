import type { Position } from 'gcoord'
import { isNative } from './device'

export interface Location {
  longitude: number
  latitude: number
}

/** Many Android phones have satellites alone, and wait for them more than half a minute after a pause. */
const timeout = 45_000

/** Where the phone is, in the GCJ-02 coordinates that the maps and the backend use. */
export async function getLocation(): Promise<Location> {
  const [{ Geolocation }, { default: gcoord }] = await Promise.all([
    import('@capacitor/geolocation'),
    import('gcoord'),
  ])
  const granted = isNative ? await Geolocation.checkPermissions() : undefined
  // Who has granted an approximate position would be asked for a better one each time.
  const isApproximate = granted?.coarseLocation === 'granted' && granted.location !== 'granted'
  const { coords } = await Geolocation.getCurrentPosition({ enableHighAccuracy: !isApproximate, timeout })
  const position: Position = [coords.longitude, coords.latitude]
  const [longitude, latitude] = gcoord.transform(position, gcoord.WGS84, gcoord.GCJ02)
  return { longitude, latitude }
}
