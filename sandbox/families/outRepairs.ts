import { html } from 'hono/html'
import * as api from '@/common/api'
import { approveStatusEnu } from '@/common/constant/approval'
import { billTypeEnu } from '@/common/constant/documents'
import { outRepairStateMap, repairStatusEnu } from '@/common/constant/repairStatus'
import { flattenTreeToList } from '@/common/utils/tree'
import type { Backend } from '../backend'
import { createMoves, table } from '../controlPage'
import { handOn, proceed } from '../decisions'
import { codes, missing, paged, refuse } from '../envelope'
import { outRepairDetail, outRepairRow } from '../outRepairView'
import type { User } from '../world'
import { company } from '../world/company'
import { repairTypes } from '../world/lookups'
import { paragraph, sendMessage } from '../world/messages'
import { cancelRepair } from '../world/repairs'
import {
  appoint,
  askToHang,
  askForRectification,
  askForSuccessor,
  atWork,
  cancelOrder,
  createOutRepair,
  createQuotation,
  customersOf,
  decideHang,
  decideSuccessor,
  ended,
  finishWork,
  mustBeIn,
  owedByCustomer,
  settleWork,
  startWork,
  takeOrder,
  underRepair,
  underWarranty,
  unpaidBills,
  type OutRepair,
} from '../world/outRepairs'
import { keepDevice } from '../world/personalDevices'
import { dropPurchase, purchaseState } from '../world/purchases'
import { byTime, now } from '../world/time'
import { maySee } from '../world/users'

const state = outRepairStateMap.codes
/** In-house orders that can go to a provider. */
const inHouseWork: readonly number[] = [
  repairStatusEnu.pending,
  repairStatusEnu.running,
  repairStatusEnu.hang,
]

const evaluationTags = ['准时', '专业', '耐心', '收费透明', '现场整洁'].map((dicName, index) => ({
  id: index + 1,
  dicName,
}))

/** Orders to outside providers, from the request to the rating. */
export function outRepairs({ world, control, serve }: Backend) {
  const find = (user: User, id: unknown, key: 'id' | 'orderId' = 'id') => {
    const order = world.outRepairs.find(one => one[key] === Number(id))
    return order && maySee(user, order) ? order : missing('单据')
  }

  const ordersOf = (user: User, accessMode?: unknown) =>
    byTime(
      world.outRepairs.filter(
        order =>
          order.tenantId === user.tenantId && (Number(accessMode) !== 1 || customersOf(order).has(user)),
      ),
    )
  const soldBy = (user: User) =>
    byTime(world.outRepairs.filter(order => order.mftrTenantId === user.tenantId && order.afterSales))

  const isEnded = (order: OutRepair) => ended.includes(order.state)
  const count = (orders: OutRepair[]): api.OrderCounts => ({
    unfinished: orders.filter(order => !isEnded(order)).length,
    finished: orders.filter(isEnded).length,
    total: orders.length,
  })

  function list(
    orders: OutRepair[],
    sent: { [field in keyof api.OutRepairQuery]?: string },
    owed = owedByCustomer,
  ) {
    const rows = orders
      .filter(order => !sent.state || order.state === Number(sent.state))
      .map(order => ({ ...outRepairRow(order), unpaid: Number(owed(order).length > 0) }))
      .filter(row => sent.queryUnpaidOnly !== 'true' || row.unpaid)
    return paged(rows, sent)
  }

  serve(api.getOutRepairList, ({ user, sent }) => list(ordersOf(user, sent.accessMode), sent))
  serve(api.outRepairListCount, ({ user, sent }) => count(ordersOf(user, sent.accessMode)))
  /** The orders about one machine, where a query names it. */
  const about = (orders: OutRepair[], mftrAssetId?: string) =>
    mftrAssetId ? orders.filter(order => String(order.request.mftrAssetId) === mftrAssetId) : orders
  serve([api.getMftroutRepairOrder, api.getMftrRepairRecordPage], ({ user, sent }) =>
    list(about(soldBy(user), (sent as { mftrAssetId?: string }).mftrAssetId), sent, unpaidBills),
  )
  serve([api.getLightweightRepairRecordPage, api.getAdminMftrRepairRecordPage], ({ user, sent }) =>
    list(about(user.system === 'admin' ? world.outRepairs : ordersOf(user), sent.mftrAssetId), sent),
  )
  serve(api.mftrListCount, ({ user }) => count(soldBy(user)))
  /** An individual customer has done with an order as soon as he has accepted the work. */
  const isDone = (order: OutRepair) => isEnded(order) || underWarranty.includes(order.state)
  serve(api.quicklyPendingOrder, ({ user, sent }) =>
    list(
      ordersOf(user).filter(order => !isDone(order)),
      sent,
    ),
  )
  serve(api.quicklyCompleteOrder, ({ user, sent }) => list(ordersOf(user).filter(isDone), sent))
  serve(api.quicklyAllOrder, ({ user, sent }) => list(ordersOf(user), sent))
  serve(api.getQuicklyCounts, ({ user }) => {
    const orders = ordersOf(user)
    const standing = (state: number) => orders.filter(order => order.state === state).length
    return {
      outRepairNamByWaitReceive: standing(state.wait_receive),
      outRepairNumByRepairing: standing(state.repairing),
      outRepairNumByWaitCheck: standing(state.wait_check),
      outRepairNumByFinish: standing(state.complete),
    }
  })

  serve([api.queryOrderInfo, api.queryAdminOrderInfo], ({ user, sent }) =>
    outRepairDetail(world, find(user, sent.arg), user),
  )

  /* What happens to an order, whoever does it */

  function tell(order: OutRepair, title: string, text: string) {
    for (const user of customersOf(order)) {
      if (!user) continue
      sendMessage(world.messages, user, {
        title,
        message: paragraph(`${order.deviceName}：${order.faultDesc}。${text}`),
        sourceBillType: billTypeEnu.out_repair,
        sourceBillId: order.id,
        appRoute: 'outRepairDetail',
      })
    }
  }

  function take(
    order: OutRepair,
    repairer = world.repairers[order.id % world.repairers.length],
    minutes?: number,
  ) {
    takeOrder(order, repairer, minutes)
    tell(order, '维修接单通知', `${repairer.realName}已接单，正在前往现场。`)
  }

  function finish(order: OutRepair) {
    proceed(world, order.reporter, () => finishWork(order))
    tell(order, '维修完成通知', '师傅已经完成服务，请验收。')
  }

  /* Requests */

  /** Ends the order whose place a request takes, in the house or outside. */
  function replace(user: User, id: api.Id) {
    const isMeant = (order: { tenantId: number }, number: number) =>
      order.tenantId === user.tenantId && number === Number(id)
    const outside = world.outRepairs.find(order => isMeant(order, order.id))
    if (outside && underRepair.includes(outside.state)) return cancelOrder(outside, '已转为应急维修')
    const inHouse = world.repairs.find(order => isMeant(order, order.orderId))
    if (inHouse && inHouseWork.includes(inHouse.state)) return cancelRepair(inHouse, '已转为委外维修')
    refuse('该单据已处理，请刷新')
  }

  function save(
    user: User,
    request: Partial<api.RepairRequest> & Partial<api.OutRepairRequest>,
    orderType: 1 | 2,
  ) {
    const device = world.devices.find(
      one => one.assetId === Number(request.assetId) && one.tenantId === user.tenantId,
    )
    const kind = flattenTreeToList(repairTypes).find(type => type.id === Number(request.repairType?.at(-1)))
    const id = Math.max(...world.outRepairs.map(order => order.id)) + 1
    const order = createOutRepair(id, {
      orderType,
      reporter: user,
      device,
      // Requests name a device of the ledger by its type.
      deviceName: device?.deviceName || request.deviceName || refuse('请选择设备'),
      faultDesc: request.faultDesc ?? '',
      repairType: (request.repairType ?? []).map(Number),
      faultType: kind?.name,
      createdTime: now(),
      // Somebody without colleagues asks nobody.
      state: user.userType === '2' ? state.wait_receive : state.wait_audit,
    })
    order.request = request
    order.subType = request.subType ?? 1
    order.afterSales = request.afterSales ?? 0
    // What the company has built and sold it repairs itself.
    if (order.afterSales && user.tenantId !== company.tenantId) order.mftrTenantId = company.tenantId
    if (request.toRetailId) replace(user, request.toRetailId)
    proceed(world, user, () => world.outRepairs.push(order))
    return id
  }

  serve(api.postOutRepair, ({ user, sent }) => save(user, sent, 1))
  serve(api.postQuicklyOutRepair, ({ user, sent }) => {
    const id = save(user, sent, 2)
    if (sent.saveDevice) keepDevice(world.personalDevices, user, sent)
    return id
  })
  serve(api.getDeviceHasRepairing, ({ user, sent }) => ({
    result: ordersOf(user).some(
      order => order.device?.assetId === Number(sent.arg) && underRepair.includes(order.state),
    ),
  }))

  /* Steps of the customer */

  serve(api.assignOutRepair, ({ user, sent }) => {
    const colleagues = world.users.filter(one => one.tenantId === user.tenantId)
    appoint(
      find(user, sent.id),
      colleagues.filter(one => sent.principalUserIds.map(Number).includes(one.userId)),
      colleagues.find(one => one.userId === Number(sent.contactUserId)),
    )
  })
  serve(api.assignLightOrder, ({ user, sent }) => {
    const order =
      world.outRepairs.find(
        one => maySee(user, one) && one.quotations.some(quotation => quotation.id === Number(sent.arg)),
      ) ?? refuse('该报价已失效，请刷新', codes.missing)
    const chosen = order.quotations.find(quotation => quotation.id === Number(sent.arg))!
    take(
      order,
      world.repairers.find(one => one.userId === chosen.repairerCardVO.userId),
      chosen.estimatedArrivalMinutes,
    )
  })
  serve(api.quicklyBargain, ({ user, sent }) => {
    const order = find(user, sent.orderId, 'orderId')
    mustBeIn(order, [state.wait_receive], '该订单已指派，请刷新')
    const quotation =
      order.quotations.find(one => one.id === Number(sent.quotationId)) ?? refuse('该报价已失效，请刷新')
    quotation.content = `已收到还价：${sent.content}`
  })
  serve(api.quicklyCancelOrder, ({ user, sent }) => {
    const order = find(user, sent.id)
    if (order.orderType !== 2 || ![state.wait_receive, state.wait_check, ...atWork].includes(order.state))
      refuse('该订单不能取消，请刷新')
    cancelOrder(order, [sent.cancelReason, sent.otherCancelReason].filter(Boolean).join('，'))
    // Its bills are closed: what was to be bought with the money isn't needed any more.
    for (const purchase of world.purchases)
      if (purchase.order === order && purchase.state === purchaseState.paying)
        dropPurchase(purchase, '维修单已取消')
  })
  serve(api.acceptOutRepair, ({ user, sent }) => {
    const order = find(user, sent.id)
    mustBeIn(order, [state.wait_check], '该单据已验收，请刷新')
    if (order.principals.length && !order.principals.includes(user)) refuse('您不是该单据的验收人')
    settleWork(order, sent.checkStatus === 1, sent.remark)
  })
  serve(api.rectifyOutRepair, ({ user, sent }) => askForRectification(find(user, sent.id), sent.remark))
  serve(api.urgeOrder, ({ user, sent }) => {
    mustBeIn(find(user, sent.id), atWork)
  })
  serve(api.auditApplyHang, ({ user, sent }) =>
    decideHang(find(user, sent.orderId, 'orderId'), user, sent.approveStatus === approveStatusEnu.approved),
  )
  serve(api.remoteOrderVi, ({ user, sent }) => {
    const successor = world.repairers.find(one => one.userId === Number(sent.userId))
    decideSuccessor(find(user, sent.orderId, 'orderId'), user, successor ?? refuse('请选择维修员'))
  })
  serve(api.remoteOrderRefuse, ({ user, sent }) => decideSuccessor(find(user, sent.orderId, 'orderId'), user))

  /* Ratings */

  function rate(user: User, order: OutRepair, sent: api.RateForm) {
    const { attitude, quality, efficiency, comment, tagIds = [], picFiles } = sent
    const tags = evaluationTags.filter(({ id }) => tagIds.map(Number).includes(id))
    order.score = {
      id: order.orderId,
      attitude,
      quality,
      efficiency,
      comment,
      picFiles,
      tags: tags.map(({ id, dicName }) => ({ id, tag: dicName })),
      evaluatorName: user.nickname,
      commentTime: now(),
    }
  }
  serve([api.companyRate, api.lightweightRate], ({ user, sent }) => {
    const order = find(user, sent.orderId, 'orderId')
    if (order.score) refuse('该订单已评价，请刷新')
    rate(user, order, sent)
  })
  serve(api.companyRateEdit, ({ user, sent }) => rate(user, find(user, sent.orderId, 'orderId'), sent))
  serve(api.companyRateInfo, ({ user, sent }) => {
    const { score } = find(user, sent.orderId, 'orderId')
    if (!score) refuse('该单据还没有评价', codes.missing)
    return { ...score!, tags: score!.tags?.map(({ id }) => ({ tagId: id })) }
  })
  serve(api.getRepairManSettingTags, () => evaluationTags)

  /* The provider's side, for whoever plays it on the control page */

  const moves = createMoves<OutRepair>('out-repairs/move', order => order.state, {
    quote: {
      title: '报价',
      due: [state.wait_receive],
      run(order) {
        const next = order.quotations.length + 1
        const repairer = world.repairers[(order.id + next) % world.repairers.length]
        order.quotations.push(createQuotation(repairer, order.id * 100 + next))
        tell(order, '维修报价通知', `${repairer.realName}已报价，请查看。`)
      },
    },
    take: { title: '接单', due: [state.wait_receive], run: order => take(order) },
    start: {
      title: '开始',
      due: [state.wait_repair, state.wait_rectify, state.hang],
      run: order => startWork(order),
    },
    finish: { title: '完成', due: [state.repairing, state.rectifying], run: finish },
    hang: {
      title: '申请挂起',
      due: [state.wait_repair, state.repairing],
      run: order => askToHang(order, '等待原厂备件到货'),
    },
    handOver: {
      title: '同事接手',
      due: [state.transferring],
      run: order =>
        take(
          order,
          world.repairers.find(one => one !== order.repairer),
        ),
    },
    transfer: {
      title: '申请转单',
      due: [state.wait_repair, state.repairing],
      run: order => askForSuccessor(order, '现场缺少专用工装'),
    },
  })

  control({
    key: 'out-repairs',
    title: '委外维修单',
    render: () =>
      html`${table(
        ['单号', '故障', '状态', '师傅', ''],
        byTime(world.outRepairs)
          .filter(moves.hasNext)
          .map(order => [
            order.repNumber,
            `${order.deviceName}：${order.faultDesc}`,
            outRepairStateMap.label(order.state)!.title,
            order.repairer?.realName ?? '',
            moves.buttons(order, order.id),
          ]),
      )}`,
    actions: {
      move({ id, move }) {
        const order = world.outRepairs.find(one => one.id === Number(id)) ?? missing('单据')
        return handOn(world, order.reporter, () => `${order.repNumber}：${moves.run(order, move)}`)
      },
    },
  })
}
