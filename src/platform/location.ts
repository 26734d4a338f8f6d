import type { Position } from 'gcoord'

export interface Location {
  longitude: number
  latitude: number
}

/** Where the phone is, in the GCJ-02 coordinates that the maps and the backend use. */
export async function getLocation(): Promise<Location> {
  const [{ Geolocation }, { default: gcoord }] = await Promise.all([
    import('@capacitor/geolocation'),
    import('gcoord'),
  ])
  const { coords } = await Geolocation.getCurrentPosition({ enableHighAccuracy: true, timeout: 15_000 })
  const position: Position = [coords.longitude, coords.latitude]
  const [longitude, latitude] = gcoord.transform(position, gcoord.WGS84, gcoord.GCJ02)
  return { longitude, latitude }
}
