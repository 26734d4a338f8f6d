import { html } from 'hono/html'
import * as api from '@/common/api'
import { approveStatusEnu } from '@/common/constant/approval'
import { pendingTypeEnu } from '@/common/constant/common'
import { billTypeEnu } from '@/common/constant/documents'
import { repairStateMap } from '@/common/constant/repairStatus'
import { approversOf, waitingDocuments } from '../approvals'
import type { Backend } from '../backend'
import { actionButton, createMoves, table } from '../controlPage'
import { decide, findWaiting, proceed, requestSpares } from '../decisions'
import { missing, paged, refuse } from '../envelope'
import type { User, World } from '../world'
import { paragraph, sendMessage } from '../world/messages'
import {
  askForHelp,
  askToHang,
  assignRepair,
  cancelRepair,
  canHelp,
  completeRepair,
  createRepair,
  isHangAsked,
  settleHelp,
  startRepair,
  wordOf,
  type Repair,
} from '../world/repairs'
import { byTime, hoursAgo, now } from '../world/time'
import { colleagueOf } from '../world/users'

const { draft, approving, refused, assigning, pending, running, hang, accepting, completed, timeout } =
  repairStateMap.codes

const unfinished: readonly number[] = [approving, assigning, pending, running, hang, accepting]
const finished: readonly number[] = [completed, timeout, refused]

const kinds = [
  { server: api.inHouse.repair, billType: billTypeEnu.repair },
  { server: api.inHouse.maintenance, billType: billTypeEnu.maintenance },
]

const row = (order: Repair): api.RepairOrderRow => ({
  id: order.id,
  repNumber: order.repNumber,
  state: order.state,
  deviceName: order.deviceName,
  faultDesc: order.faultDesc,
  createdTime: order.createdTime,
  repExpEndTime: order.repExpEndTime,
  organName: order.device.organName,
})

function detail(world: World, order: Repair): api.RepairOrder {
  const { device, repairman, helpers } = order
  return {
    ...row(order),
    orderId: order.orderId,
    subtype: order.subtype,
    organId: device.organId,
    assetId: device.assetId,
    assetNumber: device.assetNumber,
    typeName: device.typeName,
    drawPath: device.drawPath,
    responsible: device.responsible,
    repairEnable: device.repairEnable,
    haltFlag: order.haltFlag,
    voiceFiles: order.voiceFiles,
    repairFiles: order.repairFiles,
    userInfo: repairman && { userId: repairman.userId, nickname: repairman.nickname },
    helpNames: helpers.map(user => user.nickname).join('、'),
    helpNum: helpers.length,
    helpFlag: Number(Boolean(order.helpReason)),
    assistantConfirms: approversOf(world, order).map(user => user.userId),
    hangFlag: Number(isHangAsked(order)),
    checkMan: [order.acceptor.userId],
    comments: order.comments,
    recordHis: order.records,
    supplyInfos: order.supplyInfos,
    cancelReason: order.cancelReason,
    cancelTime: order.cancelTime,
  }
}

/** What happens to an order, whether a person on a phone does it or the control page. */
function createSteps(world: World) {
  const tell = (user: User | undefined, by: User, order: Repair, title: string, text: string) => {
    if (!user || user === by) return
    sendMessage(world.messages, user, {
      title,
      message: paragraph(`${order.deviceName}：${order.faultDesc}。${text}`),
      sourceBillType: order.billType,
      sourceBillId: order.id,
      appRoute: 'repairDetail',
    })
  }
  return {
    assign(user: User, order: Repair, repairman: User) {
      assignRepair(order, repairman)
      tell(repairman, user, order, `${wordOf(order)}任务通知`, `由${user.nickname}指派给您，请及时处理。`)
    },
    start(user: User, order: Repair, deadline: string) {
      startRepair(order, user, deadline)
      const text = `${user.nickname}已开始${wordOf(order)}。`
      tell(order.reporter, user, order, `${wordOf(order)}进度通知`, text)
    },
    askForHelp: (user: User, order: Repair, reason: string) =>
      proceed(world, user, () => askForHelp(order, user, reason)),
    help(user: User, order: Repair, helpers: User[]) {
      settleHelp(order, helpers)
      const text = `请协助${order.repairman!.nickname}处理。`
      for (const helper of helpers) tell(helper, user, order, `${wordOf(order)}协助通知`, text)
    },
    askToHang: (user: User, order: Repair, reason: string) =>
      proceed(world, user, () => askToHang(order, user, reason)),
    complete: (user: User, order: Repair, record: Parameters<typeof completeRepair>[2]) =>
      proceed(world, user, () => completeRepair(order, user, record)),
    cancel(user: User, order: Repair, reason: string) {
      if (!user.manager) refuse('您没有取消订单的权限')
      if (order.state === hang) refuse('该单据已处理，请刷新')
      cancelRepair(order, reason)
      for (const one of new Set([order.reporter, order.repairman])) {
        tell(one, user, order, `${wordOf(order)}单取消通知`, `${user.nickname}已取消：${reason}。`)
      }
    },
  }
}

/** In-house repair and maintenance orders, from the report to the accepted work. */
export function repairs({ world, control, serve }: Backend) {
  const steps = createSteps(world)

  serve(api.getAdminInnerRepairDetail, ({ sent }) =>
    detail(world, world.repairs.find(({ id }) => String(id) === sent.id) ?? missing('单据')),
  )

  const find = (user: User, id: unknown, key: 'id' | 'orderId' = 'id') =>
    world.repairs.find(order => order[key] === Number(id) && order.tenantId === user.tenantId) ??
    missing('单据')

  /** All orders that a user may see: a draft is its writer's own. Those that concern him, with `accessMode` 1. */
  function ordersOf(user: User, billType: number, accessMode?: unknown) {
    const waiting = new Set(
      waitingDocuments(world)
        .filter(document => document.billType === billType && approversOf(world, document).includes(user))
        .map(document => document.id),
    )
    const concerns = ({ id, reporter, repairman, acceptor, helpers }: Repair) =>
      waiting.has(id) || [reporter, repairman, acceptor, ...helpers].includes(user)
    const found = world.repairs.filter(
      order =>
        order.billType === billType &&
        order.tenantId === user.tenantId &&
        (order.state !== draft || order.reporter === user) &&
        (Number(accessMode ?? 1) !== 1 || concerns(order)),
    )
    return byTime(found)
  }

  function save(user: User, billType: number, form: api.RepairOrderForm) {
    const device =
      world.devices.find(one => one.assetId === Number(form.assetId) && one.tenantId === user.tenantId) ??
      refuse('请选择设备')
    if (!form.faultDesc?.trim()) refuse('请填写故障描述')
    const repairFiles = (form.files ?? []) as api.UploadedFile[]
    if ([...repairFiles, ...form.voiceFiles].some(file => !file.viewPath?.startsWith('http')))
      refuse('图片或录音未上传成功，请重新上传')
    const report = {
      device,
      subtype: Number(form.subtype),
      haltFlag: Number(form.haltFlag),
      faultDesc: form.faultDesc,
      repairFiles,
      voiceFiles: form.voiceFiles,
      state: form.subCode ? approving : draft,
    }
    return proceed(world, user, () => {
      if (!form.id) {
        const last = world.repairs.findLast(order => order.billType === billType)
        const order = createRepair(billType, Number(last?.repNumber.slice(-3) ?? 0) + 1, {
          ...report,
          reporter: user,
          createdTime: now(),
        })
        world.repairs.push(order)
        return order.id
      }
      const order = find(user, form.id)
      if (order.state !== draft && order.state !== refused) refuse('该单据已提交，请刷新')
      if (order.state === draft && order.reporter !== user) refuse('只能修改自己的草稿')
      Object.assign(order, report, { deviceName: device.deviceName, comments: undefined })
      return order.id
    })
  }

  for (const { server, billType } of kinds) {
    serve(server.getList, ({ user, sent }) => {
      const { state, accessMode } = sent
      const orders = ordersOf(user, billType, accessMode)
      return paged(orders.filter(order => !state || order.state === Number(state)).map(row), sent)
    })
    serve(server.getDeviceList, ({ user, sent }) =>
      paged(
        ordersOf(user, billType, 2)
          .filter(({ device, state }) => device.assetId === Number(sent.assetId) && state !== draft)
          .map(row),
        sent,
      ),
    )
    serve(server.getDetail, ({ user, sent }) => detail(world, find(user, sent.id)))
    serve(server.getBrief, ({ user, sent }) => {
      const { device, deviceName, haltFlag, faultDesc, repairFiles } = find(user, sent.id)
      return {
        assetId: device.assetId,
        assetNumber: device.assetNumber,
        deviceName,
        haltFlag,
        faultDesc,
        fileArchives: repairFiles,
      }
    })
    serve([server.post, server.put], ({ user, sent }) => save(user, billType, sent))
    serve(server.delete, ({ user, sent }) => {
      const order = find(user, sent.id)
      if (order.state !== draft || order.reporter !== user) refuse('只能删除自己的草稿')
      world.repairs.splice(world.repairs.indexOf(order), 1)
    })

    serve(server.assign, ({ user, sent }) => {
      if (!user.manager) refuse('您不是当前审批人')
      steps.assign(user, find(user, sent.id), colleagueOf(world, user, sent.repUserId))
    })
    // With a plain false the app goes on without asking for the deadline.
    serve(server.checkDate, ({ user, sent }) => find(user, sent.id).state === pending)
    serve(server.start, ({ user, sent }) => {
      if (!(sent.repExpEndTime > now().slice(0, 16))) refuse('只能选择之后的时间')
      steps.start(user, find(user, sent.id), sent.repExpEndTime)
    })
    serve(server.alterTime, ({ user, sent }) => {
      const order = find(user, sent.id)
      if (!user.manager) refuse('您没有修改期限的权限')
      if (order.state !== running) refuse('该单据已处理，请刷新')
      order.repExpEndTime = sent.repExpEndTime
    })
    serve(server.applyParts, ({ user, sent }) => {
      const order = find(user, sent.id)
      if (order.repairman !== user) refuse('您不是该单据的维修员')
      requestSpares(world, user, order, sent.products)
      order.supplyInfos.push(sent.products.map(product => product.productName).join('、'))
    })
    serve(server.complete, ({ user, sent }) => {
      const order = find(user, sent.id)
      const { repairTypeId, repairType, faultLevel, repRecordDesc, files } = sent
      if (!files?.length) refuse('请上传现场照片')
      steps.complete(user, order, { repRecordDesc, files: files as api.UploadedFile[] })
      Object.assign(order, { repairType: [repairTypeId], faultType: repairType, faultLevel })
    })
    serve(server.accept, ({ user, sent }) => {
      const document =
        findWaiting(world, billType, sent.id, pendingTypeEnu.acceptance) ?? refuse('该单据已验收，请刷新')
      decide(world, document, user, sent.checkStatus === 1, sent.remark)
    })
  }

  serve(api.applyHangRepair, ({ user, sent }) => steps.askToHang(user, find(user, sent.id), sent.remark))
  serve(api.auditHangRepair, ({ user, sent }) => {
    const { billType, id } = find(user, sent.id)
    const document =
      findWaiting(world, billType, id, pendingTypeEnu.hang) ?? refuse('该挂起申请已处理，请刷新')
    decide(world, document, user, sent.checkStatus === 1, sent.remark)
  })
  serve(api.applyHelp, ({ user, sent }) => steps.askForHelp(user, find(user, sent.id), sent.helpReason))
  serve(api.repairAuditHelp, ({ user, sent }) => {
    const order = find(user, sent.id)
    const document =
      findWaiting(world, order.billType, order.id, pendingTypeEnu.support) ??
      refuse('该协助申请已处理，请刷新')
    const helpers = (sent.userIds ?? []).map(userId => colleagueOf(world, user, userId))
    if (!helpers.every(helper => canHelp(helper, order))) refuse('协助人不能是当前维修员')
    const isApproved = sent.approveStatus === approveStatusEnu.approved
    const chosen = { ...document, decide: () => steps.help(user, order, helpers) }
    decide(world, chosen, user, isApproved, sent.helpRejectReason)
  })
  serve(api.putCancelOrder, ({ user, sent }) =>
    steps.cancel(user, find(user, sent.orderId, 'orderId'), sent.cancelReason),
  )

  serve(api.getRecordNum, ({ user, sent }) => {
    const orders = ordersOf(user, billTypeEnu.repair, sent.accessMode)
    const count = (states: readonly number[]) => orders.filter(order => states.includes(order.state)).length
    return { unfinished: count(unfinished), finished: count(finished), total: orders.length }
  })

  serve(api.postRecommendOrder, ({ user, sent }) => {
    const orders = sent.order_type.includes(3) ? world.repairs : world.outRepairs
    const fault = orders.find(order => order.repNumber === sent.rep_number)?.faultType
    return byTime<(typeof orders)[number]>(orders)
      .filter(
        order =>
          order.tenantId === user.tenantId &&
          order.repNumber !== sent.rep_number &&
          // Repair and maintenance orders are numbered apart.
          order.repNumber.slice(0, 2) === sent.rep_number.slice(0, 2) &&
          order.state !== draft &&
          (order.device?.assetId === Number(sent.asset_id) || order.faultType === fault),
      )
      .slice(0, 3)
      .map(order => ({
        id: order.id,
        rep_number: order.repNumber,
        order_type: 'orderType' in order ? order.orderType : 3,
        fault_desc: order.faultDesc,
        created_time: order.createdTime,
        state: order.state,
      }))
  })

  /** What the people who do the work can do next, for whoever plays them on the control page. */
  const moves = createMoves<Repair>('repairs/move', order => order.state, {
    assign: {
      title: '指派',
      due: [assigning, hang],
      run: order =>
        steps.assign(
          order.acceptor,
          order,
          world.users.find(user => canHelp(user, order))!,
        ),
    },
    start: {
      title: '开始',
      due: [pending],
      run: order => steps.start(order.repairman!, order, hoursAgo(-4).slice(0, 16)),
    },
    complete: {
      title: '完成',
      due: [running],
      run: order => steps.complete(order.repairman!, order, { repRecordDesc: '已修复，试机正常' }),
    },
    help: {
      title: '申请协助',
      due: [pending, running],
      run: order => steps.askForHelp(order.repairman!, order, '一个人搬不动，需要帮手'),
    },
    hang: {
      title: '申请挂起',
      due: [pending, running],
      run: order => steps.askToHang(order.repairman!, order, '等待备件到货'),
    },
  })
  const isScanned = () => world.repairRules.scanFlag === 2

  control({
    key: 'repairs',
    title: '内部维修单',
    render: () => html`
      ${actionButton('repairs/scan', isScanned() ? '开工前不用扫码' : '开工前需要扫码')}
      ${table(
        ['单号', '故障', '状态', '维修员', ''],
        byTime(world.repairs)
          .filter(moves.hasNext)
          .map(order => [
            order.repNumber,
            `${order.deviceName}：${order.faultDesc}`,
            repairStateMap.label(order.state)!.title,
            order.repairman?.nickname ?? '',
            moves.buttons(order, order.id),
          ]),
      )}
    `,
    actions: {
      move({ id, move }) {
        const order = world.repairs.find(one => one.id === Number(id)) ?? missing('单据')
        return `${order.repNumber}：${moves.run(order, move)}`
      },
      scan() {
        world.repairRules.scanFlag = isScanned() ? 1 : 2
        return isScanned() ? '维修员开工前要扫描设备二维码' : '维修员可以直接开工'
      },
    },
  })
}
