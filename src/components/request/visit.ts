import { computed, reactive } from 'vue'
import { getAddrList, quiet, type Id, type RepairAddress } from '@/common/api'
import { timeFormat } from '@/common/help'
import { usePageData } from '@/components/list/usePageData'

/** What a person says of when and where a repairman is to come, as a form holds it. */
export const createVisit = () => ({
  /** One of `arrivals`, by its text. */
  arrivedTime: '',
  /** The address that was chosen; the default one counts until then. */
  destinationId: '' as Id,
})

export type Visit = ReturnType<typeof createVisit>

type Address = Partial<RepairAddress>

/** The chosen address, else the default one: the chosen one may have been deleted meanwhile. */
export function findAddress(visit: Visit, addresses: readonly Address[]): Address {
  const isChosen = ({ destinationId }: Address) => String(destinationId) === String(visit.destinationId)
  return addresses.find(isChosen) ?? addresses.find(({ isDefault }) => isDefault) ?? {}
}

/** Where a visit leads. The page waits for none of it, and nothing of it is an entry to be kept. */
export function useVisitAddress(visit: Visit) {
  const addresses = usePageData<readonly Address[]>(async () => (await getAddrList({}, quiet)) ?? [])

  return reactive({
    addresses,
    address: computed(() => findAddress(visit, addresses.data ?? [])),
    /** Takes an empty one when the chosen address has been deleted. */
    choose(chosen: Address) {
      visit.destinationId = chosen.destinationId ?? ''
      // It may have been added or corrected just now: the list loads afresh, and until then it is all that is known.
      void addresses.restart()
      if (chosen.destinationId) addresses.data = [chosen]
    },
  })
}

export type VisitAddress = ReturnType<typeof useVisitAddress>

/** The value is the number of hours. */
export const arrivals = [
  { text: '1小时内', value: 1 },
  { text: '2小时内', value: 2 },
  { text: '4小时内', value: 4 },
  { text: '1天内', value: 24 },
  { text: '2天内', value: 48 },
]

/** The visit as a request carries it. */
export function sendableVisit({ arrivedTime }: Visit, address: Address) {
  const hours = arrivals.find(({ text }) => text === arrivedTime)?.value ?? 0
  const arrival = hours && timeFormat(Date.now() + hours * 3_600_000, 'yyyy-mm-dd hh:MM:ss')
  return {
    expectedArrivalHours: hours,
    expectedArrival: arrival || '',
    companyName: address.companyName ?? '',
    companyAreaCode: address.code ?? '',
    companyAreaName: address.name ?? '',
    companyAddressId: (address.destinationId ?? '') as Id,
    companyPosition: address.companyPosition,
    companyAddress: address.customName ?? '',
    contactUserName: address.consignee ?? '',
    contactUserPhone: address.contactValue ?? '',
  }
}
