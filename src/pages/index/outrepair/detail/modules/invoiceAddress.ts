import type { InvoiceForm } from '@/common/api'
import type { BookAddress } from '@/components/address/addressBooks'

type MailingFields = Pick<InvoiceForm, 'mailingAddress' | 'areaCode' | 'contactPerson' | 'contactWay'>

/* An application keeps its address as one text: the region, a space, and the street, which may have spaces of its own. */

export const toMailing = (address: Partial<BookAddress>): MailingFields => ({
  mailingAddress: [address.name, address.customName].filter(Boolean).join(' '),
  areaCode: String(address.code ?? ''),
  contactPerson: address.consignee ?? '',
  contactWay: address.contactValue ?? '',
})

export function fromMailing(application: Partial<MailingFields>): Partial<BookAddress> {
  const [name, ...street] = (application.mailingAddress ?? '').split(' ')
  return {
    name,
    customName: street.join(' '),
    code: application.areaCode,
    consignee: application.contactPerson,
    contactValue: application.contactWay,
  }
}
