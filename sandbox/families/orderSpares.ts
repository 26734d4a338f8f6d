/*
 * Handles the spare parts of a company's outside repair orders, whether they come from its own
 * stock or are bought by the platform. Each handler that changes something first resolves the ids
 * it was sent to records of the user's own company. The change is then made by shared functions
 * for requests, purchases and deliveries, or directly on the order or purchase.
 */
import * as api from '@/common/api'
import type { Backend } from '../backend'
import { handOn, requestSpares } from '../decisions'
import { missing, refuse } from '../envelope'
import { lineView } from '../purchaseView'
import type { User } from '../world'
import { confirmDelivery, isForCustomer } from '../world/purchaseGoods'
import { applyForPurchase, purchaseState } from '../world/purchases'

/** What a company asks for and receives for its orders to outside providers. */
export function orderSpares({ world, serve }: Backend) {
  // An order of another company is reported as missing, just like an id that does not exist.
  const findOrder = (user: User, id: unknown) =>
    world.outRepairs.find(one => one.id === Number(id) && one.tenantId === user.tenantId) ?? missing('单据')

  // A purchase is matched to the company through the order it was made for, not through a field of
  // its own.
  const findPurchase = (user: User, id: unknown) =>
    world.purchases.find(
      ({ purchaseId, order }) => purchaseId === Number(id) && order?.tenantId === user.tenantId,
    ) ?? missing('采购单')

  /* From the company's own stock */
  serve(api.applyOutRepairSpareparts, ({ user, sent }) => {
    const order = findOrder(user, sent.id)
    // The request comes first, so if it throws, no lines are added to the order.
    requestSpares(world, user, order, sent.products)
    const lines = sent.products.map(({ productName, productModel, stockOutNum: stockNum }) => ({
      productName,
      productModel,
      stockNum,
    }))
    // Earlier lines stay: an order with two lines that gets one more ends up with three, even if
    // the product is the same.
    order.spares.productsByCompany = [...(order.spares.productsByCompany ?? []), ...lines]
  })

  /* Bought by the platform */
  serve(api.productBySystemOrder, ({ user, sent }) => {
    // Both lookups happen before `handOn`, so an unknown order or purchase ends the call before
    // any application is made. Without a purchase id nothing is marked as edited.
    const application = {
      applyType: 1 as const,
      order: findOrder(user, sent.id),
      organId: '',
      products: sent.products,
      edited: sent.purchaseId ? findPurchase(user, sent.purchaseId) : undefined,
    }
    return handOn(world, user, () => applyForPurchase(world, user, application)).purchaseId
  })

  /** Takes spares from the platform's warehouse into the repair. */
  serve(api.consumePurchaseIds, ({ user, sent }) => {
    // The whole batch is found and checked before the loop below marks any of it, so one purchase
    // that is used or not done leaves the others untouched.
    const chosen = sent.purchaseIds.map(id => findPurchase(user, id))
    if (chosen.some(({ isUsed, state }) => isUsed || state !== purchaseState.done))
      refuse('备件已领取，请刷新')
    for (const purchase of chosen) purchase.isUsed = true
  })

  /** What the carrier has brought to the customer. */
  serve(api.getQuicklyReceivePurchaseOrder, ({ user, sent }) =>
    world.purchases
      .filter(({ order }) => order?.id === Number(sent.repairOrderId) && order.tenantId === user.tenantId)
      .filter(purchase => isForCustomer(purchase) && purchase.state === purchaseState.arrived)
      .map(purchase => ({
        purchaseId: purchase.purchaseId,
        purchaseNum: purchase.purchaseNum,
        products: purchase.lines.map(line => lineView(purchase, line)),
        transportOrders: [...new Set(purchase.lines.flatMap(line => line.transportOrder ?? []))],
      })),
  )
  serve(api.confirmReceiptPurchaseOrder, ({ user, sent }) => {
    // Every id is resolved before delivery is confirmed, so one unknown id stops the batch as a
    // whole.
    const chosen = sent.map(id => findPurchase(user, id))
    confirmDelivery(chosen)
  })
}
