import * as api from '@/common/api'
import { billTypeEnu } from '@/common/constant/documents'
import { planStatusEnu, taskItemResultEnu, taskItemStatusEnu } from '@/common/constant/plan'
import { repairStatusEnu } from '@/common/constant/repairStatus'
import type { Backend } from '../backend'
import { paged } from '../envelope'
import type { User } from '../world'
import { byTime, dateOn } from '../world/time'

type Period = Partial<Record<'startTime' | 'endTime', string>>

const within = (time: string | undefined, { startTime, endTime }: Period) =>
  Boolean(time) && (!startTime || time! >= startTime) && (!endTime || time! <= endTime)

const count = (names: string[]) =>
  [...new Set(names)].map(name => ({ name, num: names.filter(other => other === name).length }))

const noTasks = {
  completeNum: 0,
  abnormalNum: 0,
  timeOutNum: 0,
  timeOutCompleteNum: 0,
  finishPasses: 0,
  finishUnpasses: 0,
  unfinishPasses: 0,
}

/** Reported faults, and what became of tasks and orders. */
export function statistics({ world, serve }: Backend) {
  function searchFaults(user: User, query: Record<string, string | undefined>, search = '') {
    const reported = world.repairs.filter(
      order => order.subtype === 1 && order.state !== repairStatusEnu.draft,
    )
    const found = [...reported, ...world.outRepairs].filter(
      order =>
        order.tenantId === user.tenantId &&
        within(order.createdTime, query) &&
        (!query.states || query.states.split(',').includes(String(order.state))) &&
        (!query.reportUserId || order.reporter.userId === Number(query.reportUserId)) &&
        `${order.deviceName} ${order.device?.assetNumber}`.includes(search),
    )
    const faults = byTime(found, query.sortType === '2').map(order => ({
      orderId: order.id,
      billType: 'subtype' in order ? billTypeEnu.repair : billTypeEnu.out_repair,
      state: order.state,
      deviceName: order.deviceName,
      assetNumber: order.device?.assetNumber,
      repairType: order.repairType,
      faultType: order.faultType,
      faultDesc: order.faultDesc,
      createdTime: order.createdTime,
      faultCreatedTime: order.createdTime,
    }))
    return paged(faults, query)
  }

  serve(api.getSevenDayFailureList, ({ user, sent }) => searchFaults(user, sent, sent.deviceName))
  serve(api.getMyFailureList, ({ user, sent }) =>
    searchFaults(user, { ...sent, reportUserId: String(user.userId) }, sent.searchName),
  )
  // The home page opens the list of the last 30 days from this number.
  serve(api.getWeekFaultCount, ({ user }) => searchFaults(user, { startTime: dateOn(-30) }).total)

  serve(api.getSummaryList, ({ user, sent }) => {
    const chosen = (assetId: number, worker?: User) =>
      sent.assetOrUsers.some(id => Number(id) === (sent.queryType === 1 ? assetId : worker?.userId))
    const tasks = world.tasks.filter(
      task =>
        task.plan.tenantId === user.tenantId &&
        within(task.actFinishTime ?? task.dueEndTime, sent) &&
        chosen(task.plan.device.assetId, task.executor ?? task.plan.members[0]),
    )
    const orders = world.repairs.filter(
      order =>
        order.tenantId === user.tenantId &&
        within(order.finishedTime, sent) &&
        chosen(order.device.assetId, order.repairman),
    )
    const plansIn = (billType: number, state: number) =>
      world.plans.filter(
        plan =>
          plan.type === billType &&
          plan.state === state &&
          plan.tenantId === user.tenantId &&
          plan.members.some(member => chosen(plan.device.assetId, member)),
      ).length
    const inspections = [billTypeEnu.check, billTypeEnu.patrol, billTypeEnu.preserve].map(billType => {
      const items = tasks.filter(task => task.plan.type === billType)
      const inState = (state: number) => items.filter(task => task.itemState === state).length
      const normal = items.filter(task => task.resultState === taskItemResultEnu.normal).length
      const abnormal = items.filter(task => task.resultState === taskItemResultEnu.abnormal).length
      return {
        ...noTasks,
        billType,
        allNum: items.length,
        completeNum: normal,
        abnormalNum: abnormal,
        finishPasses: normal,
        unfinishPasses: abnormal,
        finishUnpasses: inState(taskItemStatusEnu.unqualified),
        timeOutNum: inState(taskItemStatusEnu.timeout),
        planStartNum: plansIn(billType, planStatusEnu.enable),
        planStopNum: plansIn(billType, planStatusEnu.disable),
      }
    })
    const repairs = [billTypeEnu.repair, billTypeEnu.maintenance].map((billType, index) => {
      const done = orders.filter(order => order.subtype === index + 1)
      const late = done.filter(order => order.state === repairStatusEnu.timeout).length
      return {
        ...noTasks,
        billType,
        allNum: done.length,
        completeNum: done.length - late,
        timeOutCompleteNum: late,
      }
    })
    return [...inspections, ...repairs]
  })

  const repairsOf = (user: User, query: api.FaultQuery) =>
    world.repairs.filter(
      order =>
        order.tenantId === user.tenantId &&
        within(order.createdTime, query) &&
        query.assetIds.some(id => Number(id) === order.device.assetId),
    )
  serve(api.getFaultLevelSummary, ({ user, sent }) => ({
    faultNums: count(repairsOf(user, sent).map(order => order.faultLevel)).map(({ name, num }) => ({
      faultLevel: name,
      num,
    })),
  }))
  serve(api.getFaultTypeSummary, ({ user, sent }) => ({
    faultNums: count(repairsOf(user, sent).map(order => order.faultType)).map(({ name, num }) => ({
      faultType: name,
      num,
    })),
  }))
}
