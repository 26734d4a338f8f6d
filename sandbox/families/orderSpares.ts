import * as api from '@/common/api'
import { outRepairStateMap } from '@/common/constant/repairStatus'
import { purchaseStateMap } from '@/common/constant/purchase'
import type { Backend } from '../backend'
import { createMoves, table } from '../controlPage'
import { requestSpares } from '../decisions'
import { codes, paged, refuse } from '../envelope'
import type { User } from '../world'
import { billId, createBill, type OutRepair } from '../world/outRepairs'
import { dateOn, hoursAgo, now } from '../world/time'

const state = purchaseStateMap.codes
type Line = api.PurchaseItem

/** What the platform buys for orders to outside providers, until it has been received. */
export function orderSpares({ world, control, serve }: Backend) {
  /** What a purchase is beside its lines. */
  const requests = new Map<number, { applicant: User; time: string; remarks?: string; isUsed?: boolean }>()
  const parcels = new Map<string, api.TraceEvent[]>()

  const purchases = () =>
    world.outRepairs.flatMap(order =>
      [...new Set(order.spares.productsBySystem?.map(line => Number(line.purchaseId)))].map(purchaseId => ({
        order,
        purchaseId,
        ...requests.get(purchaseId)!,
        lines: order.spares.productsBySystem!.filter(line => line.purchaseId === purchaseId),
      })),
    )
  type Purchase = ReturnType<typeof purchases>[number]

  const find = (id: unknown, user?: User) =>
    purchases().find(
      one =>
        one.purchaseId === Number(id) &&
        (!user || user.system === 'admin' || one.order.tenantId === user.tenantId),
    ) ?? refuse('采购单不存在', codes.missing)

  const describe = ({
    order,
    purchaseId,
    applicant,
    time,
    remarks,
    lines,
  }: Purchase): api.PurchaseRequest => ({
    id: purchaseId,
    purchaseId,
    purchaseNum: `CG${purchaseId}`,
    state: lines[0].state!,
    supplyUserId: applicant.userId,
    supplyUserName: applicant.nickname,
    applicationTime: time,
    wwId: order.id,
    repNumber: order.repNumber,
    remarks,
    products: lines,
  })

  /** Which of the two receipts an order asks for. */
  function mark(order: OutRepair) {
    const own = purchases().filter(one => one.order === order)
    const stands = (wanted: number) => own.some(({ lines, isUsed }) => lines[0].state === wanted && !isUsed)
    order.spares.enableReceive = order.orderType === 1 && stands(state.done)
    order.spares.isConfirmReceipt = order.orderType === 2 && stands(state.arrived)
  }

  function set({ order, lines }: Purchase, next: number, fields: Partial<Line> = {}) {
    for (const line of lines) Object.assign(line, fields, { state: next })
    mark(order)
  }

  /** Files a request, or the mended one in its place. */
  function ask(
    user: User,
    order: OutRepair,
    products: api.PurchaseApplicationItem[],
    purchaseId = 30001 + requests.size,
  ) {
    requests.set(purchaseId, { applicant: user, time: now() })
    const others = order.spares.productsBySystem?.filter(line => line.purchaseId !== purchaseId) ?? []
    const lines = products.map((product, index) => ({
      ...product,
      id: purchaseId * 10 + index,
      purchaseId,
      state: state.confirming,
      supplyUserId: user.userId,
    }))
    order.spares.productsBySystem = [...others, ...lines]
    return purchaseId
  }

  const findOrder = (user: User, id: unknown) =>
    world.outRepairs.find(one => one.id === Number(id) && one.tenantId === user.tenantId) ??
    refuse('单据不存在', codes.missing)

  serve(api.applyOutRepairSpareparts, ({ user, sent }) => {
    const order = findOrder(user, sent.id)
    requestSpares(world, user, order, sent.products)
    const lines = sent.products.map(({ productName, productModel, stockOutNum: stockNum }) => ({
      productName,
      productModel,
      stockNum,
    }))
    order.spares.productsByCompany = [...(order.spares.productsByCompany ?? []), ...lines]
  })

  /** Whoever repairs for the company may ask the platform, too. */
  serve(api.getNewApprovalData, () => ({ subFlows: [{}] }))
  serve(api.productBySystemOrder, ({ user, sent }) => {
    const order = findOrder(user, sent.id)
    if (!sent.products?.length) refuse('备件不能为空')
    const edited = sent.purchaseId ? find(sent.purchaseId, user) : undefined
    if (edited && edited.lines[0].state !== state.returned) refuse('该采购申请已处理，请刷新')
    return ask(user, order, sent.products, edited?.purchaseId)
  })
  serve(api.fetchStockProductList, ({ user, sent }) =>
    paged(
      world.spares
        .filter(({ tenantId, stockNum }) => tenantId === user.tenantId && stockNum > 0)
        .filter(({ productName }) => productName.includes(sent.appParams))
        .map(({ id, productName, productModel, stockNum }) => ({
          productId: id,
          productCode: String(id),
          productName,
          productModel,
          stockNum,
          warehouseId: 1,
          warehouseName: '备件仓',
        })),
      sent,
    ),
  )
  serve(api.getPurchaseDetail, ({ user, sent }) => describe(find(sent.id, user)))
  serve([api.getPurchasePage, api.fetchPurchaseList], ({ user, sent }) =>
    paged(
      purchases()
        .filter(({ order }) => user.system === 'admin' || order.tenantId === user.tenantId)
        .filter(({ order, applicant, lines, isUsed }) =>
          [
            [sent.wwId, order.id],
            [sent.state, lines[0].state],
            [sent.supplyUserId, applicant.userId],
            [sent.stockOutFlag, Number(Boolean(isUsed))],
          ].every(([asked, is]) => !asked || Number(asked) === is),
        )
        .map(describe),
      sent,
    ),
  )

  serve(api.consumePurchaseIds, ({ user, sent }) => {
    const chosen = sent.purchaseIds.map(id => find(id, user))
    if (chosen.some(({ lines, isUsed }) => isUsed || lines[0].state !== state.done))
      refuse('备件已领取，请刷新')
    for (const { purchaseId, order } of chosen) {
      requests.get(purchaseId)!.isUsed = true
      mark(order)
    }
  })
  serve(api.getQuicklyReceivePurchaseOrder, ({ user, sent }) =>
    purchases()
      .filter(({ order }) => order.id === Number(sent.repairOrderId) && order.tenantId === user.tenantId)
      .filter(({ lines }) => lines[0].state === state.arrived)
      .map(({ purchaseId, lines }) => ({
        purchaseId,
        purchaseNum: `CG${purchaseId}`,
        products: lines,
        transportOrders: [...new Set(lines.flatMap(line => line.transportOrder ?? []))],
      })),
  )
  serve(api.confirmReceiptPurchaseOrder, ({ user, sent }) => {
    const chosen = (sent as unknown as api.Id[]).map(id => find(id, user))
    if (chosen.some(({ lines }) => lines[0].state !== state.arrived)) refuse('备件已收货，请刷新')
    for (const purchase of chosen) set(purchase, state.done)
  })

  serve(api.queryOnlineTrace, ({ user, sent }) =>
    [...new Set(find(sent.purchaseId, user).lines.flatMap(line => line.transportOrder ?? []))].map(
      transportOrder => ({
        transportOrder,
        lastTrace: parcels.get(transportOrder)?.[0],
        orderTraces: parcels.get(transportOrder) ?? [],
      }),
    ),
  )
  serve(api.logisticsTrace, ({ sent }) => parcels.get(sent.transportOrder) ?? [])

  /* The platform's side */

  const moves = createMoves<Purchase>('order-spares/move', ({ lines }) => lines[0].state, {
    confirm: {
      title: '确认采购',
      states: [state.confirming],
      run(purchase) {
        const { order, lines } = purchase
        // The company's own team buys on the company's account.
        if (order.orderType === 1) return set(purchase, state.buying, { purchaseWay: 2 })
        const items = lines.map(({ productName: item, productModel: model, stockNum: number }, index) => ({
          item,
          model,
          number,
          fee: 86.5 + index * 40,
        }))
        const bill = createBill(billId(order), 3, items)
        order.spareBills.push(bill)
        set(purchase, state.paying, { purchaseWay: 2, quotationId: bill.id })
      },
    },
    sendBack: {
      title: '驳回修改',
      states: [state.confirming],
      run(purchase) {
        requests.get(purchase.purchaseId)!.remarks = '请补充规格型号'
        set(purchase, state.returned)
      },
    },
    ship: {
      title: '发货',
      states: [state.buying],
      run(purchase) {
        const transportOrder = `SF${purchase.purchaseId}0918`
        const event = (hours: number, content: string) => ({
          msgTime: hoursAgo(hours),
          operator: '包正阳',
          content,
        })
        parcels.set(transportOrder, [
          event(0, '快件已到达常州武进营业点，正在派送'),
          event(5, '快件离开无锡转运中心，发往常州'),
          event(11, '商家已发货，快件已揽收'),
        ])
        set(purchase, state.buying, { transportOrder, expectedArrival: dateOn(1) })
      },
    },
    arrive: {
      title: '到货',
      states: [state.buying],
      run: purchase => set(purchase, purchase.order.orderType === 1 ? state.done : state.arrived),
    },
  })

  // One purchase is on its way from the start.
  const order = world.outRepairs.find(
    one => one.orderType === 1 && one.state === outRepairStateMap.codes.repairing,
  )!
  const onItsWay = ask(order.principals[0], order, [
    { productName: '伺服驱动器', productModel: 'SD-30A', stockNum: 1 },
  ])
  for (const move of ['confirm', 'ship']) moves.run(find(onItsWay), move)

  control({
    key: 'order-spares',
    title: '委外备件采购',
    render: () =>
      table(
        ['采购单', '订单', '备件', '状态', ''],
        purchases().map(purchase => {
          const { purchaseId, order, lines } = purchase
          return [
            `CG${purchaseId}`,
            `${order.repNumber} ${outRepairStateMap.label(order.state)!.title}`,
            lines.map(line => `${line.productName}×${line.stockNum}`).join('、'),
            purchaseStateMap.label(lines[0].state)!.title,
            moves.buttons(purchase, purchaseId),
          ]
        }),
      ),
    actions: {
      move({ id, move }) {
        return `CG${id}：${moves.run(find(id), move)}`
      },
    },
  })
}
