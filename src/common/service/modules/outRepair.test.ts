import { expect, it } from 'vitest'
import { startTestBackend } from '@/common/testBackend'
import { useLoginStore } from '@/store/modules/loginStore'
import { getOutRepairOrder } from './outRepair'

const acceptedBy = (...ids: unknown[]) => ({
  customerInfo: { principals: ids.map(principalUserId => ({ principalUserId })) },
})

it.each([
  [
    'of which most is missing',
    { customerInfo: null, deviceInfo: null, quotationInfos: null },
    { isPrincipalUser: true, isSponsor: false, view: 'admin', quotationInfos: [] },
  ],
  ['that he accepts', acceptedBy(3, 15), { isPrincipalUser: true }],
  ['that others accept', acceptedBy(3), { isPrincipalUser: false }],
  ['that he has reported', { reportUserId: 15 }, { isSponsor: true }],
  [
    'about a machine that his company has built',
    { deviceInfo: { mftrTenantId: '7' } },
    { view: 'manufacturerTamsel' },
  ],
  [
    'about a machine that his company has built for itself, and that nobody is named to accept',
    { afterSales: 1, customerInfo: { tenantId: 7, principals: [] }, deviceInfo: { mftrTenantId: '7' } },
    { isPrincipalUser: true, view: 'admin', billView: 'manufacturerTamsel' },
  ],
  [
    'with an offer taken back',
    { quotationInfos: [{ state: 1 }, { state: '3' }] },
    { quotationInfos: [{ state: 1 }] },
  ],
])('tells what a person is in an order %s', async (_, order, expected) => {
  startTestBackend({ '/queryOrderInfo/4': { id: 4, state: '704', orderType: '2', ...order } })
  useLoginStore().userInfo = { userId: '15', tenantId: 7 }
  expect(await getOutRepairOrder(4, 'admin')).toMatchObject({ state: 704, isFullRepair: false, ...expected })
})
