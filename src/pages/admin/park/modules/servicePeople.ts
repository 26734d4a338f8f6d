import * as api from '@/common/api'
import { parsePosition, type MapMarker } from '@/components/map/MapView.vue'

export interface Repairman extends api.Repairer {
  key: string
}
export interface Attendant extends api.ParkAttendant {
  key: string
}
export type Person = Repairman | Attendant

export const isAttendant = (person: Person): person is Attendant => 'attendantId' in person

export const nameOf = ({ nickname, realName }: Person) => nickname || realName || '-'

/** Long names of companies would cover the people around. */
const shorten = (name = '-') => (name.length < 6 ? name : `${name.slice(0, 6)}...`)

/** Whoever has no position is not on the map. */
const place = (position: unknown, marker: Omit<MapMarker, 'position'>) => {
  const found = parsePosition(position)
  return found ? [{ ...marker, position: found }] : []
}

export const companyMarkers = (companies: readonly Partial<api.ParkCompany>[]) =>
  companies.flatMap(({ companyName, companyCode, position }) =>
    place(position, {
      key: `company${companyCode}`,
      label: shorten(companyName),
      tone: 'purple',
      info: companyName,
    }),
  )

export const personMarkers = (people: readonly Person[]) =>
  people.flatMap(person =>
    place(person.position, {
      key: person.key,
      label: nameOf(person),
      tone: isAttendant(person) ? 'violet' : 'blue',
    }),
  )
