import * as api from '@/common/api'
import { approveStatusEnu } from '@/common/constant/approval'
import type { Backend } from '../backend'
import { createMoves, table } from '../controlPage'
import { handOn } from '../decisions'
import { missing, paged, refuse } from '../envelope'
import { lineView, overdueSeconds, purchaseView, responsibleFor, stateTitle } from '../purchaseView'
import type { User } from '../world'
import { shippingAddressOf } from '../world/addresses'
import { toWholeCents } from '../world/money'
import { createPurchaseMoves } from '../world/purchaseMoves'
import { decidePurchase, sendBill, submitApproval, withdrawApproval } from '../world/purchaseApprovals'
import { issuePurchase, receivableLines, receivePurchase, trackPurchase } from '../world/purchaseGoods'
import {
  acceptQuotation,
  applyForPurchase,
  cancelPurchase,
  confirmPurchase,
  openOrders,
  purchaseState as state,
  returnToConfirmation,
  type Purchase,
} from '../world/purchases'
import { categoriesIn } from '../world/spareCategories'
import { maySee } from '../world/users'
import { contentOf, freePieces, monthlyUsage } from '../world/warehouse'

/** What the platform buys: the requests of companies, and the purchase orders that operators make of them. */
export function purchases({ world, control, serve }: Backend) {
  function find(user: User, id: unknown, key: 'id' | 'purchaseId' = 'id') {
    const purchase = world.purchases.find(one => one[key] === Number(id))
    return purchase && maySee(user, purchase.applicant) ? purchase : missing('采购单')
  }
  const findForOperator = (user: User, id: unknown, key?: 'purchaseId') =>
    user.system === 'admin' ? find(user, id, key) : refuse('无权访问管理后台')

  /* Reading */

  serve(api.fetchPurchaseDetail, ({ user, sent }) => purchaseView(world, find(user, sent.id), user))
  serve(api.getPurchaseDetail, ({ user, sent }) =>
    purchaseView(world, find(user, sent.id, 'purchaseId'), user),
  )
  serve(api.getPurchaseInfo, ({ user, sent }) =>
    purchaseView(world, find(user, sent.arg, 'purchaseId'), user),
  )

  const includes = (list: string | undefined, value: unknown) =>
    !list || list.split(',').includes(String(value))
  const matches = (purchase: Purchase, word = '') =>
    [
      purchase.purchaseNum,
      purchase.applicant.nickname,
      ...purchase.lines.flatMap(({ productName, productModel }) => [productName, productModel]),
    ].some(text => text.includes(word))

  type Query = { [field in keyof api.PurchaseQuery]?: string }

  function search(user: User, sent: Query) {
    const { applicationStartDate: from, applicationEndDate: to, deviceTypeIds } = sent
    const categories = categoriesIn(deviceTypeIds)
    return world.purchases.filter(
      purchase =>
        maySee(user, purchase.applicant) &&
        matches(purchase, sent.searchName) &&
        includes(sent.state, purchase.state) &&
        includes(sent.applyTypes, purchase.applyType) &&
        includes(sent.wwId, purchase.order?.id) &&
        includes(sent.supplyUserId, purchase.applicant.userId) &&
        includes(sent.stockOutFlag, Number(Boolean(purchase.isUsed))) &&
        includes(sent.overdueState, overdueSeconds(purchase) ? 2 : 1) &&
        (!sent.auditStep || hasOpenApproval(purchase, Number(sent.auditStep), user)) &&
        (!categories.length || purchase.lines.some(line => categories.includes(String(line.deviceTypeId)))) &&
        (!from || purchase.applicationTime >= from) &&
        (!to || purchase.applicationTime <= to),
    )
  }

  const hasOpenApproval = (purchase: Purchase, kind: number, user: User) =>
    purchaseView(world, purchase, user).auditInstances!.some(
      ({ subBillType, approveStatus }) =>
        subBillType === kind &&
        approveStatus !== approveStatusEnu.approved &&
        purchase.state !== state.cancelled,
    )

  /** Fields by which lists are sorted, as the backend calls its columns. */
  const columns: Record<string, (purchase: Purchase) => number | string> = {
    'pm.state': purchase => purchase.state,
    'pm.urgency': purchase => purchase.told.urgency ?? 9,
    'pm.application_time': purchase => purchase.applicationTime,
    'pm.overdue_state': purchase => (overdueSeconds(purchase) ? 2 : 1),
    'pm.overdue_time': overdueSeconds,
  }

  function sort(found: Purchase[], { xfields = 'pm.application_time', xorders = 'desc' }: Query) {
    const orders = xorders.split(',')
    const rules = xfields.split(',').map((field, index) => ({
      read: columns[field] ?? columns['pm.application_time'],
      sign: (orders[index] ?? orders[0]) === 'desc' ? -1 : 1,
    }))
    return found.toSorted((one, other) => {
      for (const { read, sign } of rules) {
        const [left, right] = [read(one), read(other)]
        if (left !== right) return left < right ? -sign : sign
      }
      return 0
    })
  }

  serve([api.getPurchasePage, api.fetchPurchaseList], ({ user, sent }) => {
    const page = paged(sort(search(user, sent), sent), sent)
    return { ...page, records: page.records.map(purchase => purchaseView(world, purchase, user)) }
  })

  const countIn = (found: Purchase[], ...states: number[]) =>
    found.filter(purchase => states.includes(purchase.state)).length

  serve(api.purchaseCount, ({ user, sent }) => {
    const lines = search(user, sent).flatMap(purchase => purchase.lines.map(() => purchase))
    return {
      waitPurchaseCounts: countIn(lines, state.waiting),
      waitAuditAndPaymentCounts: countIn(lines, state.auditing, state.paying),
      purchasingCounts: countIn(lines, state.buying),
      finishCounts: countIn(lines, state.done),
    }
  })
  serve(api.getPurchaseStatistic, ({ user }) => {
    const found = search(user, {})
    return {
      overdueNum: found.filter(overdueSeconds).length,
      waitConfirmNum: countIn(found, state.confirming),
      waitPurchaseNum: countIn(found, state.waiting),
      auditingNum: countIn(found, state.auditing),
      purchasingNum: countIn(found, state.buying),
    }
  })

  /** Lines outside their purchases. */
  serve(api.deviceQueryPage, ({ user, sent }) => {
    const {
      purchaseIds,
      linked,
      searchName = '',
      states,
      applicantStartTime: from,
      applicationEndTime: to,
    } = sent
    const lines = sort(search(user, { applyTypes: sent.applyTypes }), {})
      .filter(
        ({ purchaseId, state: at, applicationTime }) =>
          includes(purchaseIds, purchaseId) &&
          includes(states, at) &&
          (!from || applicationTime >= from) &&
          (!to || applicationTime <= to),
      )
      .flatMap(purchase => purchase.lines.map(line => ({ purchase, line })))
      .filter(
        ({ purchase, line }) =>
          (!linked || Number(Boolean(line.mallOrderId)) === Number(linked)) &&
          `${line.productName} ${line.productModel} ${purchase.applicant.nickname}`.includes(searchName),
      )
    const page = paged(lines, sent)
    return {
      ...page,
      records: page.records.map(({ purchase, line }) => {
        const { urgency, overdueTime, supplyUserName, applyUnit, applicationTime } = purchaseView(
          world,
          purchase,
          user,
        )
        return {
          ...lineView(purchase, line),
          urgency,
          overdueTime,
          supplyUserName,
          applyUnit,
          applicationTime,
        }
      }),
    }
  })

  serve(api.queryPurchaseAddress, ({ user, sent }) => {
    // The address holds the argument as a query.
    const { purchaseId } = sent as unknown as { purchaseId: string }
    const { destination, lines } = findForOperator(user, purchaseId, 'purchaseId')
    const channels = new Set(lines.map(({ channelName }) => channelName))
    return {
      destinationAddress: destination,
      shippingAddress: world.suppliers.filter(({ supplierName }) => channels.has(supplierName)),
    }
  })

  /* Asking for it, and confirming */

  serve(api.applyPurchase, ({ user, sent }) => {
    const { purchaseId, destinationId, companyTenantId: _, ...wishes } = sent
    const application = {
      ...wishes,
      applyType: user.system === 'admin' ? (3 as const) : (2 as const),
      destination: shippingAddressOf(world, user, destinationId),
      edited: purchaseId ? find(user, purchaseId, 'purchaseId') : undefined,
    }
    return handOn(world, user, () => applyForPurchase(world, user, application)).id
  })
  serve(api.confirmPurchase, ({ user, sent }) =>
    handOn(world, user, () =>
      confirmPurchase(findForOperator(user, sent.id), user, {
        ...sent,
        destination: shippingAddressOf(world, user, sent.destinationId),
      }),
    ),
  )
  serve(api.rejectToWaitConfirm, ({ user, sent }) =>
    handOn(world, user, () =>
      returnToConfirmation(findForOperator(user, sent.purchaseId), sent.rejectReason),
    ),
  )
  serve(api.cancelPurchase, ({ user, sent }) =>
    cancelPurchase(world, findForOperator(user, sent.id), sent.cancelReason),
  )

  /* Prices */

  const findLine = (user: User, id: unknown) => {
    const purchase = world.purchases.find(({ lines }) => lines.some(line => line.deviceInfoId === Number(id)))
    const line = purchase?.lines.find(({ deviceInfoId }) => deviceInfoId === Number(id))
    if (user.system !== 'admin' || !purchase || !line) return missing('备件')
    return { purchase, line }
  }
  serve(api.querySupplierList, ({ user, sent }) => findLine(user, sent.deviceInfoId).line.quotations)
  serve(api.saveBatch, ({ user, sent }) => {
    for (const { deviceInfoId, quotationId } of sent) {
      const { purchase, line } = findLine(user, deviceInfoId)
      acceptQuotation(purchase, user, line, quotationId)
    }
  })
  serve(api.delQuotationRef, ({ user, sent }) => {
    for (const id of sent.deviceInfoIds) {
      const { purchase, line } = findLine(user, id)
      acceptQuotation(purchase, user, line)
    }
  })

  /* Approvals and the bill */

  serve([api.putAuditNew, api.prePutAuditPurchase], ({ user, sent }) =>
    handOn(world, user, () => submitApproval(world, findForOperator(user, sent.id), user, sent)),
  )
  serve([api.auditNewPurchase, api.auditPurchase], ({ user, sent }) => {
    const agrees = sent.approveStatus === approveStatusEnu.approved
    const decision = { agrees, remark: sent.remark, taskId: sent.taskId }
    handOn(world, user, () => decidePurchase(world, findForOperator(user, sent.id), user, decision))
  })
  serve(api.withdrawAuditPurchase, ({ user, sent }) =>
    withdrawApproval(world, findForOperator(user, sent.id), user),
  )
  serve(api.sendAccountBill, ({ user, sent }) => sendBill(findForOperator(user, sent.id), user, sent))
  serve(api.queryAccountBill, ({ user, sent }) => find(user, sent.purchaseId, 'purchaseId').bill ?? null)

  /* Goods */

  serve(api.trackPurchase, ({ user, sent }) =>
    handOn(world, user, () => trackPurchase(findForOperator(user, sent.id), user, sent.products)),
  )
  serve(api.queryReceiveGoodsList, ({ user, sent }) => {
    const purchase = findForOperator(user, sent.purchaseId, 'purchaseId')
    const open = receivableLines(purchase)
    const refilled = world.storedSpares.find(({ productId }) =>
      open.some(({ fromProductId }) => Number(fromProductId) === productId),
    )
    return {
      warehouseId: purchase.warehouse?.warehouseId ?? -1,
      fromWarehouseId: (purchase.subPurchaseFrom === 1 && refilled?.warehouse.warehouseId) || -1,
      offline: open
        .filter(({ mallOrderId }) => !mallOrderId)
        .map(line => ({ ...lineView(purchase, line), deviceInfoId: line.deviceInfoId })),
      online: openOrders(purchase)
        .map(({ channelId, extOrderId, commodities }) => ({
          channelId,
          extOrderId,
          commodities: commodities.filter(commodity =>
            open.some(({ deviceInfoId }) => deviceInfoId === Number(commodity.deviceInfoId)),
          ),
        }))
        .filter(({ commodities }) => commodities.length),
    }
  })
  serve(api.confirmReceipt, ({ user, sent }) =>
    handOn(world, user, () => {
      receivePurchase(world, findForOperator(user, sent.purchaseId, 'purchaseId'), user, sent)
    }),
  )
  serve(api.consumePurchase, ({ user, sent }) =>
    handOn(world, user, () => issuePurchase(world, findForOperator(user, sent.id), user, sent.products)),
  )

  /* Orders placed in the mall */

  serve(api.queryOrderList, ({ user, sent }) => find(user, sent.purchaseId, 'purchaseId').mallOrders)
  serve(api.queryOrderDetail, ({ user, sent }) => findMallOrder(user, sent.orderId))
  serve(api.queryTraceDetail, ({ user, sent }) =>
    parcelsOf([findMallOrder(user, sent.orderId).transportOrder]),
  )
  serve(api.queryOnlineTrace, ({ user, sent }) => {
    const { lines, mallOrders } = find(user, sent.purchaseId, 'purchaseId')
    return parcelsOf([...lines, ...mallOrders].map(({ transportOrder }) => transportOrder))
  })
  serve(api.logisticsTrace, ({ sent }) => world.parcels.get(sent.transportOrder) ?? [])

  const findMallOrder = (user: User, id: unknown) =>
    world.purchases
      .filter(({ applicant }) => maySee(user, applicant))
      .flatMap(({ mallOrders }) => mallOrders)
      .find(({ orderId }) => orderId === Number(id)) ?? missing('订单')

  const parcelsOf = (numbers: (string | undefined)[]) =>
    [...new Set(numbers.flatMap(number => number || []))].map(transportOrder => ({
      transportOrder,
      lastTrace: world.parcels.get(transportOrder)?.[0],
      orderTraces: world.parcels.get(transportOrder) ?? [],
    }))

  /* How much to buy */

  /** The purchases of a spare that have been approved, with the line about it. */
  const boughtBefore = (productId: unknown) =>
    sort(world.purchases, { xorders: 'asc' }).flatMap(purchase =>
      purchase.lines
        .filter(
          ({ fromProductId, stored }) =>
            purchase.told.purchaseTime &&
            [fromProductId, stored?.spare?.productId].some(id => Number(id) === Number(productId)),
        )
        .map(line => ({ purchase, line })),
    )
  const average = (values: number[]) =>
    toWholeCents(values.reduce((sum, value) => sum + value, 0) / (values.length || 1))

  serve(api.getPurchaseSuggestion, ({ sent }) => {
    const spare = world.storedSpares.find(({ productId }) => productId === Number(sent.productId))
    if (!spare) return missing('备件')
    const purchasePriceTrend = boughtBefore(sent.productId).map(({ purchase, line }) => ({
      purchaseApplicationDate: purchase.applicationTime.slice(0, 10),
      price: Number(line.truePrice),
    }))
    const usageTrend = monthlyUsage(world, spare)
    const used = usageTrend.filter(({ num }) => num)
    const stockNums = world.storedSpares
      .filter(one => one.productName === spare.productName && one.productModel === spare.productModel)
      .map(one => ({
        warehouseName: one.warehouse.warehouseName,
        stockNum: freePieces(world, one),
        bottomLimit: one.bottomLimit ?? -1,
      }))
    const lacking = stockNums.reduce((sum, one) => sum + Math.max(0, one.bottomLimit - one.stockNum), 0)
    return {
      purchasePriceTrend,
      avgPrice: average(purchasePriceTrend.map(({ price }) => price)),
      usageTrend,
      avgUsage: average(used.map(({ num }) => num)),
      stockNums,
      suggestByBottomLimit: lacking,
      // Too few months tell nothing.
      suggestByPurchaseCycle: used.length < 3 ? 0 : Math.ceil(average(used.map(({ num }) => num))),
    }
  })
  serve(api.getPurchaseHistory, ({ sent }) => {
    const { purchaseApplicationStartDate: from, purchaseApplicationEndDate: to } = sent
    const found = boughtBefore(sent.productId)
      .filter(({ purchase }) => purchase.applicationTime >= from && purchase.applicationTime <= to)
      .toReversed()
      .map(({ purchase, line }) => ({
        purchaseId: purchase.purchaseId,
        purchaseNum: purchase.purchaseNum,
        state: purchase.state,
        urgency: purchase.told.urgency,
        applicationTime: purchase.applicationTime,
        channelName: line.channelName,
        truePrice: Number(line.truePrice),
        purchaseNumber: line.stockNum,
      }))
    return paged(found, sent)
  })

  /* Whoever else has to do with a purchase */

  const moves = createMoves<Purchase>('purchases/move', ({ state: at }) => at, createPurchaseMoves(world))

  control({
    key: 'purchases',
    title: '备件采购',
    render: () =>
      table(
        ['采购单', '申请人', '备件', '状态', '待处理人', ''],
        sort(world.purchases, {})
          .filter(moves.hasNext)
          .map(purchase => [
            `${purchase.purchaseNum}（${purchase.id}）`,
            `${purchase.applicant.nickname} ${purchase.order?.repNumber ?? ''}`,
            contentOf(purchase.lines.map(line => ({ ...line, num: line.stockNum }))),
            stateTitle(purchase),
            responsibleFor(world, purchase)
              .map(({ nickname }) => nickname)
              .join('、'),
            moves.buttons(purchase, purchase.id),
          ]),
      ),
    actions: {
      /** A purchase is named by its own id, or by the `purchaseId` that a company knows. */
      move({ id, purchaseId, move }) {
        const purchase =
          world.purchases.find(one => one.id === Number(id) || one.purchaseId === Number(purchaseId)) ??
          missing('采购单')
        return `${purchase.purchaseNum}：${handOn(world, purchase.applicant, () => moves.run(purchase, move))}`
      },
    },
  })
}
