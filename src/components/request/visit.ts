import { getAddrList, quiet, type Id, type RepairAddress } from '@/common/api'
import { timeFormat } from '@/common/help'

/** When and where a repairman is to come, as a form holds it. */
export const createVisit = () => ({
  /** One of `arrivals`, by its text. */
  arrivedTime: '',
  address: {} as Partial<RepairAddress>,
})

export type Visit = ReturnType<typeof createVisit>

const running = new WeakMap<Visit, Promise<void>>()

/**
 * Brings the default address, or the chosen one as it is now, for it may have been changed or deleted meanwhile. A page
 * fills its form with it: `useFormDraft({ visit }, () => refreshAddress(visit))`.
 */
export function refreshAddress(visit: Visit) {
  async function refresh() {
    const addresses = (await getAddrList({}, quiet)) ?? []
    const isChosen = ({ destinationId }: RepairAddress) =>
      String(destinationId) === String(visit.address.destinationId)
    visit.address = addresses.find(isChosen) ?? addresses.find(({ isDefault }) => isDefault) ?? {}
  }
  const present = running.get(visit) ?? refresh().finally(() => running.delete(visit))
  running.set(visit, present)
  return present
}

/** The value is the number of hours. */
export const arrivals = [
  { text: '1小时内', value: 1 },
  { text: '2小时内', value: 2 },
  { text: '4小时内', value: 4 },
  { text: '1天内', value: 24 },
  { text: '2天内', value: 48 },
]

/** The visit as a request carries it. */
export function sendableVisit({ arrivedTime, address }: Visit) {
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
