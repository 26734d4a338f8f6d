/*
 * Lets users search goods, check stock and freight, keep a cart and submit orders. Goods queries
 * go straight to the mall functions of the world, while carts live in `world.carts`, one list of
 * lines per user id. Submitting builds the mall orders first and then attaches them to a purchase,
 * whose id goes back to the caller.
 */
import * as api from '@/common/api'
import type { Backend } from '../backend'
import { handOn } from '../decisions'
import { codes, paged, refuse } from '../envelope'
import type { User } from '../world'
import { shippingAddressOf } from '../world/addresses'
import { canPurchase, createMallOrders, findGoods, freightTo, searchGoods, stockAt } from '../world/mall'
import { placeMallOrders, purchaseState } from '../world/purchases'
import { categoryNamed } from '../world/spareCategories'

/** The mall in which operators buy from four suppliers. */
export function mall({ world, serve }: Backend) {
  /* Goods */

  serve(api.queryProductList, ({ sent }) => paged(searchGoods(sent), sent))
  // Brands and categories come from all the hits, not from the one page on show, and each appears
  // once.
  serve(api.queryAggregations, ({ sent }) => {
    const found = searchGoods(sent)
    return {
      brands: [...new Set(found.map(({ brand }) => brand!))],
      categories: [...new Set(found.map(({ categoryName }) => categoryName))].map(name => ({
        id: String(categoryNamed(name).id),
        name,
      })),
    }
  })
  serve(
    api.queryProductDetail,
    ({ sent }) => findGoods(sent.channelId, sent.extSkuId) ?? refuse('商品已下架', codes.missing),
  )
  serve(api.queryStockList, ({ sent }) => sent.skuNums.map(sku => stockAt(sent.code, sku)))
  serve(api.preCheck, ({ sent }) =>
    sent.skuNums.map(sku => ({ extSkuId: sku.extSkuId, canPurchase: canPurchase(sku) })),
  )
  serve(api.queryFreight, ({ sent }) => freightTo(sent.areaCode, sent.skus))

  /* Carts */

  const { carts } = world
  // This hands out the stored array itself, so changing a line found in it changes the cart. A
  // user without a cart gets a new empty array that is not stored.
  const cartOf = ({ userId }: User) => carts.lines.get(userId) ?? []
  const remove = (user: User, ids: unknown[]) =>
    void carts.lines.set(
      user.userId,
      cartOf(user).filter(({ cartId }) => !ids.map(Number).includes(Number(cartId))),
    )

  // The goods are looked up at each reading and are not kept in the line.
  serve(api.queryCartList, ({ user }) =>
    cartOf(user).map(line => ({ ...line, commodityInfo: findGoods(line.channelId, line.extSkuId) })),
  )
  serve(api.addTocart, ({ user, sent }) => {
    const lines = cartOf(user)
    const known = lines.find(
      line => Number(line.channelId) === Number(sent.channelId) && line.extSkuId === sent.extSkuId,
    )
    // Adding 3 of something the cart holds 2 of leaves one line of 5 under its old id.
    if (known) {
      known.purchaseNumber += Number(sent.purchaseNumber)
      return known.cartId
    }
    // One counter serves the carts of all users, so two users' lines never share an id.
    const cartId = carts.nextId++
    carts.lines.set(user.userId, [{ ...sent, cartId }, ...lines])
    return cartId
  })
  serve(api.batchUpdateCart, ({ user, sent }) => {
    for (const { cartId, purchaseNumber, checked } of sent) {
      const line = cartOf(user).find(one => Number(one.cartId) === Number(cartId))
      if (line) Object.assign(line, { purchaseNumber: Number(purchaseNumber), checked })
    }
  })
  serve(api.delTocart, ({ user, sent }) => remove(user, [sent.cartId]))
  serve(api.batchDelTocart, ({ user, sent }) => remove(user, sent))

  /* Orders */

  serve(api.orderSubmit, ({ user, sent }) => {
    const address = shippingAddressOf(world, user, sent.destinationId) ?? refuse('请填写收货地址')
    const purchase = world.purchases.find(({ purchaseId }) => purchaseId === Number(sent.purchaseId))
    // An id that matches no purchase has no state and is refused as well. Without an id the order
    // goes on with no purchase to attach to.
    if (sent.purchaseId && purchase?.state !== purchaseState.waiting) refuse('该采购单已处理，请刷新')
    const count = world.purchases.flatMap(({ mallOrders }) => mallOrders).length
    // Numbering continues from the mall orders already attached to purchases: with none the first
    // number is 88101, with three it is 88104.
    const orders = createMallOrders(sent, address, 88101 + count)
    return handOn(world, user, () => {
      const target = placeMallOrders(world, user, orders, purchase)
      // A destination that the purchase already has is kept; the address fills in just a missing
      // one.
      target.destination ??= address
      return { purchaseLogicId: target.id }
    })
  })
}
