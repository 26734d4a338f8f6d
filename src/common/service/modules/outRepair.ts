import * as api from '@/common/api'
import { billTypeEnu, outRepairStatusEnu } from '@/common/constant'
import { useLoginStore } from '@/store/modules/loginStore'
import { existing } from '../existing'
import { getBillModel } from './approve'
import { findSimilarOrders } from './repair'

/* Orders to outside providers: the company's own repair team, or the platform's repairmen. */

/** From whose side an order is looked at. */
export type OrderView = 'tamsel' | 'admin' | 'manufacturerTamsel'

const gone = 3

/** An order, and what the signed-in user is in it. */
export const getOutRepairOrder = async (id: api.Id, view: OrderView) => {
  const order = existing(
    await (view === 'admin' ? api.queryAdminOrderInfo : api.queryOrderInfo)(id),
    '维修单',
  )
  const { userId, tenantId } = useLoginStore().userInfo
  const isUser = (other?: api.Id) => other !== undefined && String(other) === String(userId)
  // Any part of an order may be missing.
  const customerInfo: api.OutRepairCustomer = order.customerInfo ?? {}
  const deviceInfo: api.OutRepairDevice = order.deviceInfo ?? {}
  const { principals } = customerInfo
  const { mftrTenantId } = deviceInfo
  const isOwn = (other?: api.Id) => other !== undefined && String(other) === String(tenantId)
  const isMaker = isOwn(mftrTenantId)
  const isCustomer = isOwn(customerInfo.tenantId)
  const isAfterSales = order.afterSales === 1
  const makerView = 'manufacturerTamsel'
  return {
    ...order,
    customerInfo,
    deviceInfo,
    /**
     * Whoever works for the device's maker sees his side, wherever he comes from. If the maker is the customer, too, he
     * acts for the side that he comes from.
     */
    view: isMaker && !isCustomer ? makerView : view,
    /** For the bill of the repair itself: under warranty the maker pays it, also as his own customer. */
    billView: isMaker && (!isCustomer || isAfterSales) ? makerView : view,
    isFullRepair: order.orderType === 1,
    isAfterSales,
    /** Accepts the work; where nobody is named, everybody of the company does. */
    isPrincipalUser: !principals?.length || principals.some(({ principalUserId }) => isUser(principalUserId)),
    isSponsor: isUser(order.reportUserId),
    quotationInfos: (order.quotationInfos ?? []).filter(({ state }) => state !== gone),
  }
}

export type OutRepairView = Awaited<ReturnType<typeof getOutRepairOrder>>

const { wait_audit, wait_assign } = outRepairStatusEnu

/** Tells whether the user decides on an order in its present state. */
export const getOutRepairApprover = async ({
  id,
  state,
  customerInfo,
}: Pick<OutRepairView, 'id' | 'state' | 'customerInfo'>) => {
  const authType = ({ [wait_audit]: 'approve', [wait_assign]: 'distribution' } as const)[state]
  if (!authType) return { isApproveman: false, pendingTaskId: '' as api.Id }
  return getBillModel({
    billType: billTypeEnu.out_repair,
    organId: customerInfo.organId,
    id,
    authType,
  })
}

/** Earlier orders to outside providers about the same fault. */
export const getSimilarOutRepairs = ({ deviceInfo, repNumber, orderType }: OutRepairView) => {
  const { assetId = '', faultDesc = '' } = deviceInfo
  return findSimilarOrders({ assetId, faultDesc, repNumber }, orderType)
}
