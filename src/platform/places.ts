import { settings } from '@/settings'
import type { Location } from './location'

/*
 * The web service of the map provider. It answers a field that it has no value for with something else than a text.
 * Positions are GCJ-02.
 */

/** A place on the map, with its whole address. */
export interface Place extends Location {
  name: string
  address: string
}

/** A region as a geocoder names it. */
export interface Geocode {
  country?: unknown
  province?: unknown
  city?: unknown
  district?: unknown
  /** Area code of the district. */
  adcode?: unknown
  /** Longitude and latitude of a geocoded address, joined by a comma. */
  location?: unknown
}

interface Point {
  name: string
  location: string
  address?: unknown
  pname?: unknown
  cityname?: unknown
  adname?: unknown
}

interface Answer {
  status: string
  geocodes?: Geocode[]
  regeocode?: {
    addressComponent: Geocode & { streetNumber?: { street?: unknown; number?: unknown } }
    pois?: Point[]
  }
  pois?: Point[]
}

const positionText = ({ longitude, latitude }: Location) => `${longitude},${latitude}`

async function ask(operation: string, query: Record<string, string>) {
  const { host, key } = settings.geocoding
  const parameters = new URLSearchParams({ output: 'JSON', key, ...query })
  const response = await fetch(`${host}/v3/${operation}?${parameters}`, {
    signal: AbortSignal.timeout(15_000),
  })
  const answer = (response.ok ? await response.json() : {}) as Answer
  return answer.status === '1' ? answer : undefined
}

const isText = (value: unknown): value is string => typeof value === 'string' && value !== ''

/** Puts the parts of an address one behind the other; a municipality is its own city, and named once. */
const joinParts = (parts: unknown[]) => [...new Set(parts.filter(isText))].join('')

function readPoint({ name, location, address, pname, cityname, adname }: Point): Place {
  const [longitude = 0, latitude = 0] = location.split(',').map(Number)
  const region =
    isText(pname) && isText(address) && address.startsWith(pname) ? [] : [pname, cityname, adname]
  return { name, address: joinParts([...region, isText(address) ? address : name]), longitude, latitude }
}

async function askForPoints(operation: string, query: Record<string, string>) {
  const answer = await ask(operation, query)
  if (!answer) throw new Error(`${operation} was refused`)
  return answer.pois ?? []
}

/** The region of an address; nothing when the provider knows none. */
export async function geocode(address: string) {
  return (await ask('geocode/geo', { address }))?.geocodes?.[0]
}

/** The address at a position, with its region; nothing when the provider knows none. */
export async function describeLocation(location: Location) {
  const answer = await ask('geocode/regeo', { location: positionText(location), extensions: 'all' })
  const { addressComponent: region, pois = [] } = answer?.regeocode ?? {}
  const { street, number } = region?.streetNumber ?? {}
  const address = joinParts([region?.province, region?.city, region?.district, street, number, pois[0]?.name])
  // At sea and abroad all parts are there, and empty.
  return region && address ? { address, region } : undefined
}

/** The places around a position, or those that a keyword names: near ones if there are any. */
export async function searchPlaces(keywords: string, around?: Location) {
  const query = { keywords, offset: '25' }
  let points: Point[] = []
  if (around) {
    const circle = { location: positionText(around), radius: '50000', sortrule: 'distance' }
    points = await askForPoints('place/around', { ...query, ...circle })
  }
  if (keywords && !points.length) points = await askForPoints('place/text', query)
  return points.map(readPoint)
}
