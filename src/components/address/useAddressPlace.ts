import type { Ref } from 'vue'
import type { RegionChoice } from '@/components/picker/RegionPopup.vue'
import { getLocation, type Location } from '@/platform/location'
import { isLocationEnabled } from '@/platform/permission'
import { describeLocation, geocode, type Geocode, type Place } from '@/platform/places'
import { countLayers, markPage, toast, untilPaused } from '@/runtime'
import type { BookAddress } from './addressBooks'
import { explainLocation } from './explainLocation'

const textOf = (value: unknown) => (typeof value === 'string' ? value : '')

/** The region that a geocoder found; where it leaves a level out stands the one above. */
export function readRegion({ country, province: given, city: givenCity, district, adcode }: Geocode) {
  const province = textOf(given) || textOf(country)
  const city = textOf(givenCity) || province
  const county = textOf(district) || city
  const code = (textOf(adcode) || '11').padEnd(6, '0')
  return { code, name: [province, city, county].join('-'), province, city, county }
}

const joinPosition = ({ longitude, latitude }: Location) => `${longitude},${latitude}`

async function readPosition() {
  try {
    if (await isLocationEnabled()) return await getLocation()
  } catch {
    // As good as switched off.
  }
  return undefined
}

/**
 * Keeps the region of an address in step with its place. `isWaiting` tells whether the address still waits for one;
 * the phone's position never takes the place of what the person has entered. An address that he has begun and left
 * gets the region of its place, too.
 */
export function useAddressPlace(
  form: Ref<BookAddress>,
  isWaiting: () => boolean,
  getBegun: () => BookAddress | undefined,
) {
  let isLocating = false
  let latestPlace: Place | undefined
  let finding: Promise<unknown> | undefined
  /** The place that the phone has found. */
  let here: Partial<BookAddress> | undefined

  /** Starts the address where the phone is. */
  async function locate() {
    if (isLocating || !isWaiting()) return
    isLocating = true
    const ownLayers = countLayers()
    const isHere = markPage()
    const isAwaited = () => isHere() && isWaiting()
    try {
      const position = await readPosition()
      if (!position) await untilPaused(ownLayers)
      if (!isAwaited()) return
      if (!position) return await explainLocation('取消')
      const found = await describeLocation(position)
      if (!isAwaited()) return
      if (!found) return toast('获取信息失败，请重试！')
      here = {
        ...readRegion(found.region),
        customName: found.address,
        companyPosition: joinPosition(position),
      }
      Object.assign(form.value, here)
    } catch {
      // Offline: the person can choose a place later.
    } finally {
      isLocating = false
    }
  }

  async function findRegion(place: Place) {
    latestPlace = place
    const companyPosition = joinPosition(place)
    Object.assign(form.value, { customName: place.address, companyPosition })
    try {
      const region = await geocode(place.address)
      if (place !== latestPlace) return
      if (!region) return toast('获取信息失败，请重试！')
      for (const address of [form.value, getBegun()])
        if (address?.companyPosition === companyPosition) Object.assign(address, readRegion(region))
    } catch {
      // Offline: the region can also be chosen by hand.
    }
  }

  const takePlace = (place: Place) => void (finding = findRegion(place))

  /** The picker itself sets the name. What was chosen by hand counts, whatever a lookup still finds. */
  function takeRegion({ province, city = province, area = city }: RegionChoice) {
    latestPlace = undefined
    const names = { province: province.label, city: city.label, county: area.label }
    Object.assign(form.value, { code: area.value, ...names })
  }

  /** An address without the place that the phone has found: the next time it may be another one. */
  function withoutHere(address: BookAddress): BookAddress {
    const places = Object.entries(here ?? {})
    const isHere =
      places.length && places.every(([field, value]) => address[field as keyof BookAddress] === value)
    return isHere
      ? { ...address, ...Object.fromEntries(places.map(([field]) => [field, ''])) }
      : { ...address }
  }

  /** Resolves once the address has the region of its place, or is known to get none. */
  const whenFound = () => finding

  return { locate, takePlace, takeRegion, whenFound, withoutHere }
}
