import type { PurchaseRequest } from '@/common/api'
import { purchaseStateMap } from '@/common/constant'
import type { BottomButtonOption } from '@/components/bar/BottomButton.vue'
import { openPage } from '@/router'

/** Offers to confirm the goods of a purchase to whoever receives them, on the tab that they stand on. */
export const receiptOption = (purchase: PurchaseRequest, isHere: boolean): BottomButtonOption => ({
  title: '确认收货',
  isShow:
    isHere &&
    purchase.state === purchaseStateMap.codes.buying &&
    purchase.isReceivePerson &&
    purchase.enableReceive,
  click: () => openPage('/pages/admin/order/modules/sure-goods', { purchaseId: purchase.purchaseId }),
})
