import * as api from '@/common/api'
import { billTypeEnu } from '@/common/constant/documents'
import { taskItemStatusEnu } from '@/common/constant/plan'
import { outRepairStatusEnu } from '@/common/constant/repairStatus'
import { approversOf, waitingDocuments } from '../approvals'
import type { Backend } from '../backend'
import { actionButton, table } from '../controlPage'
import { paged } from '../envelope'
import type { User, World } from '../world'
import type { Inspection } from '../world/inspections'
import { customersOf } from '../world/outRepairs'
import { billKey } from '../world/pastApprovals'
import { repairsOf } from '../world/repairs'
import { byTime } from '../world/time'

/** The open inspections and repairs of a user. */
function tasksOf(world: World, user: User): api.TodoTask[] {
  const openItems = new Map<Inspection, number>()
  for (const { plan, members, itemState } of world.tasks) {
    if (itemState === taskItemStatusEnu.running && members.includes(user)) {
      openItems.set(plan, (openItems.get(plan) ?? 0) + 1)
    }
  }
  const inspections = [...openItems].map(([{ id, planId, planName, type, device }, planItem]) => ({
    taskId: id,
    typeId: type,
    extJson: {
      planId,
      planName,
      planItem,
      assetId: device.assetId,
      deviceName: device.deviceName,
      assetNumber: device.assetNumber,
    },
  }))
  const repairs = repairsOf(world, user).map(
    ({ id, billType, state, repNumber, device, faultDesc, repExpEndTime }) => ({
      taskId: id,
      typeId: billType,
      state,
      repNumber,
      extJson: {
        assetId: device.assetId,
        deviceName: device.deviceName,
        assetNumber: device.assetNumber,
        desc: faultDesc,
        dueTime: repExpEndTime,
      },
    }),
  )
  return [...inspections, ...repairs]
}

const titleOf = ({ extJson }: api.TodoTask) => extJson?.planName ?? extJson?.deviceName ?? ''
const byTitle = (one: api.TodoTask, other: api.TodoTask) =>
  titleOf(one).localeCompare(titleOf(other), 'zh-CN')

/** What waits for the signed-in user of a company, and how much of it. */
export function todos({ world, control, serve }: Backend) {
  const reminded = new Set<User>()
  const documentsFor = (user: User) =>
    waitingDocuments(world).filter(document => approversOf(world, document).includes(user))

  serve(api.getPendingTask, ({ user, sent }) => {
    const tasks = tasksOf(world, user).filter(
      task =>
        (!sent.typeId || task.typeId === Number(sent.typeId)) &&
        (!sent.taskId || task.taskId === Number(sent.taskId)) &&
        (!sent.assetId || task.extJson?.assetId === Number(sent.assetId)),
    )
    return paged(sent.xfields ? tasks.toSorted(byTitle) : tasks, sent)
  })

  serve(api.getApproveTask, ({ user, sent }) => {
    const types = sent.typeIds || sent.typeId
    const approvals = documentsFor(user)
      .filter(
        ({ id, billType }) =>
          (!types || types.split(',').includes(String(billType))) &&
          (!sent.toDoId || String(id) === sent.toDoId),
      )
      .map(({ id, billType, pendingType, createdBy, createdTime, repNumber, card }) => ({
        toDoId: id,
        toDoListId: `${billType}-${pendingType}-${id}`,
        typeId: billType,
        state: pendingType,
        createdBy,
        createdTime,
        repNumber,
        extJson: { ...card, taskId: billKey(billType, id) },
      }))
    return paged(byTime(approvals, sent.xorders === 'asc'), sent)
  })

  serve(api.getTodoListStatistic, ({ user }) => {
    const documents = documentsFor(user)
    const { verification, check, patrol, preserve, repair, maintenance, out_repair, production } = billTypeEnu
    const count = (...types: number[]) => documents.filter(({ billType }) => types.includes(billType)).length
    return {
      toDoListAll: documents.length,
      toDoListDeviceRepair: count(repair, maintenance, out_repair),
      toDoListCheckPatrolPreserve: count(verification, check, patrol, preserve),
      toDoListManufacturerAsset: count(production),
    }
  })

  serve(api.getPendingCounts, ({ user }) => {
    const tasks = tasksOf(world, user)
    const count = (type: number) => tasks.filter(task => task.typeId === type).length
    return {
      toDoTaskCheck: count(billTypeEnu.check),
      toDoTaskPatrol: count(billTypeEnu.patrol),
      toDoTaskPreserve: count(billTypeEnu.preserve),
      toDoTaskRepair: count(billTypeEnu.repair),
      toDoList: documentsFor(user).length,
    }
  })

  const outRepairsOf = (user: User, state: number) =>
    world.outRepairs.filter(order => order.tenantId === user.tenantId && order.state === state)
  // As many as the list shows that the home page opens.
  serve(
    api.getOutRepairCount,
    ({ user }) =>
      outRepairsOf(user, outRepairStatusEnu.wait_repair).filter(order => customersOf(order).has(user)).length,
  )

  // The reminder covers the home page: it comes when somebody asks for it on the control page.
  serve(api.checkOutRepairOrder, ({ user }) => {
    const orders = outRepairsOf(user, outRepairStatusEnu.wait_check)
    if (!orders.length || !reminded.delete(user)) return null
    const { id, orderType, state, repNumber, deviceName } = orders[0]
    return { showAlert: 1, jumpType: orders.length > 1 ? 2 : 1, id, orderType, state, repNumber, deviceName }
  })

  control({
    key: 'acceptance',
    title: '待验收提醒',
    render: () =>
      table(
        ['用户', '待验收的委外维修单', ''],
        world.users
          .map(user => ({ user, orders: outRepairsOf(user, outRepairStatusEnu.wait_check) }))
          .filter(({ user, orders }) => orders.length && (user.manager || user.userType === '2'))
          .map(({ user, orders }) => [
            user.nickname,
            orders.map(order => order.repNumber).join('、'),
            actionButton('acceptance/remind', '提醒验收', { user: user.userId }),
          ]),
      ),
    actions: {
      remind({ user: userId }) {
        const user = world.users.find(one => one.userId === Number(userId))
        if (user) reminded.add(user)
        return '下次打开首页时提醒'
      },
    },
  })
}
