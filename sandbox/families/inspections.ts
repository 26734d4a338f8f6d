import type * as api from '@/common/api'
import { planStatusEnu, taskItemResultEnu, taskItemStatusEnu } from '../../src/common/constant/plan'
import type { Backend } from '../backend'
import { codes, paged, refuse } from '../envelope'
import { groupRow, planDetail, planItem, planRow, shownDevice, taskItem } from '../inspectionRecords'
import type { User, World } from '../world'
import { createTask, type Inspection, type InspectionTask } from '../world/inspections'
import { abnormalNotice, sendMessage } from '../world/messages'
import { now } from '../world/time'

/** Most addresses bear the name of their family in the same place; these are the others. */
const families = [
  {
    type: 3,
    name: 'Check',
    start: 'runCheckTaskApi',
    planItems: 'getCheckItemListApi',
    pictures: 'getCheckProPartImgApi',
  },
  {
    type: 4,
    name: 'Patrol',
    start: 'patrolVerificationApi',
    planItems: 'getPatrolItemListApi',
    pictures: 'getPatrolProPartImgApi',
  },
  {
    type: 5,
    name: 'Preserve',
    start: 'preserveVerificationApi',
    planItems: 'getPreservePlanItemListApi',
    pictures: '/preserve/api/preserve/{id}/part/pictures',
  },
] as const

type Family = (typeof families)[number]

const { normal, abnormal } = taskItemResultEnu
const { running, transferring, completed, pendingAcceptance, unqualified } = taskItemStatusEnu
const required = { media: 2, text: 0 }

const isOpen = (task: InspectionTask) => task.itemState === running
const isExecuted = (task: InspectionTask) => task.resultState !== taskItemResultEnu.running
const isAbnormal = (task: InspectionTask) => task.resultState === abnormal

const timeOf = (task: InspectionTask) => task.actFinishTime ?? task.dueEndTime
const latestFirst = (tasks: InspectionTask[]) =>
  tasks.toSorted((one, other) => timeOf(other).localeCompare(timeOf(one)))

/** Whether the checks of a device feed its shift records, and whether monitoring does. */
const linkage = ({ type, device }: Inspection) =>
  type === 3 ? { checkLinkage: 1, monitorFlag: Number(Boolean(device.runState)) } : {}

/** Finds what the user's company has in a family. */
function createFinder(world: World, type: Inspection['type']) {
  const plans = (user: User) =>
    world.plans.filter(plan => plan.type === type && plan.tenantId === user.tenantId)
  const tasks = (user: User) =>
    world.tasks.filter(({ plan }) => plan.type === type && plan.tenantId === user.tenantId)

  const plan = (user: User, id: unknown, key: 'id' | 'planId' = 'id') =>
    plans(user).find(one => one[key] === Number(id)) ?? refuse('计划不存在', codes.missing)

  return {
    plans,
    tasks,
    plan,

    group(user: User, id: unknown) {
      for (const owner of plans(user)) {
        const group = owner.groups.find(one => one.planGroupId === Number(id))
        if (group) return { plan: owner, group }
      }
      return refuse('计划分组不存在', codes.missing)
    },

    task: (user: User, id: unknown, key: 'id' | 'taskItemId') =>
      tasks(user).find(task => task[key] === Number(id)) ?? refuse('任务项不存在', codes.missing),

    /** The items of a plan that the user can execute now. */
    openItems(user: User, planId: unknown) {
      const owner = plan(user, planId)
      return world.tasks.filter(task => task.plan === owner && isOpen(task) && task.members.includes(user))
    },
  }
}

type Finder = ReturnType<typeof createFinder>

const managersOf = (world: World, plan: Inspection) =>
  world.users.filter(user => user.manager && user.tenantId === plan.tenantId)

const planInState = (state: unknown) => (plan: Inspection) => plan.state === Number(state)

function servePlans({ get }: Backend, { type, name, planItems, pictures }: Family, find: Finder) {
  get<typeof api.getAstCheckList | typeof api.getAstPreserveList>(`getAst${name}ListApi`, call => {
    const { assetId, state, planState } = call.sent as Record<string, string | undefined>
    const plans = find.plans(call.user).filter(planInState(planState ?? state))
    return paged(plans.filter(plan => plan.device.assetId === Number(assetId)).map(planRow), call.sent)
  })
  if (type === 5) {
    get<typeof api.getPreserveList>('getPreserveListApi', ({ user, sent }) =>
      paged(find.plans(user).filter(planInState(sent.planState)).map(planRow), sent),
    )
  } else {
    for (const [word, state] of [
      ['Enable', planStatusEnu.enable],
      ['Disable', planStatusEnu.disable],
    ] as const) {
      get<typeof api.getCheckList>(`get${word}${name}ListApi`, ({ user, sent }) =>
        paged(find.plans(user).filter(planInState(state)).map(planRow), sent),
      )
    }
  }

  get<typeof api.getCheckDetail | typeof api.getPreserveDetail>(`get${name}DetailApi`, ({ user, sent }) =>
    planDetail(find.plan(user, sent.id)),
  )
  get<typeof api.getCheckProPartImg>(pictures, ({ user, sent }) => {
    const { drawPath } = find.plan(user, sent.id).device
    return [{ viewPath: drawPath, archivePath: drawPath }]
  })
  get<typeof api.getCheckGroupList>(`get${name}GroupListApi`, ({ user, sent }) => {
    const plan = find.plan(user, sent.planId, 'planId')
    return plan.groups.map(group => groupRow(plan, group))
  })
  get<typeof api.getCheckGroupDetail>(`get${name}GroupDetailApi`, ({ user, sent }) => {
    const { items: _, ...schedule } = find.group(user, sent.id).group
    return schedule
  })
  get<typeof api.getCheckItemList>(planItems, ({ user, sent }) => {
    const { plan, group } = find.group(user, sent.planGroupId)
    const items = group.items.map(item => planItem(plan, item))
    return paged(items, sent)
  })
}

type Finding = Pick<api.ItemSubmission, 'resultState' | 'picList' | 'videoList'> & { annotation?: string }

/** Writes down what the user found on an item. */
function execute(world: World, user: User, task: InspectionTask, finding: Finding) {
  const { plan, item } = task
  const { resultState, annotation, picList = [], videoList = [] } = finding
  if (task.itemState === transferring) refuse('该项目正在转派，暂不能执行')
  if (!isOpen(task)) refuse('该项目已执行，请刷新')
  if (resultState !== normal && resultState !== abnormal) refuse('请选择执行结果')
  if (item.upPicFlag === required.media && !picList.length) refuse('请上传图片')
  if (item.upVideoFlag === required.media && !videoList.length) refuse('请上传视频')
  if ([...picList, ...videoList].some(file => !file.viewPath?.startsWith('http'))) {
    refuse('图片或视频未上传成功，请重新上传')
  }
  const rule = resultState === abnormal ? item.reasonRule : item.remarkRule
  if (rule === required.text && !annotation) refuse('请填写执行情况说明')

  Object.assign(task, {
    resultState,
    annotation,
    picList,
    videoList,
    itemState: plan.type === 5 ? pendingAcceptance : completed,
    executor: user,
    actFinishTime: now(),
    taskUsedTime: 1,
  })
  if (resultState === normal) return
  for (const manager of managersOf(world, plan)) {
    if (manager !== user) sendMessage(world.messages, manager, abnormalNotice(task))
  }
}

function serveTasks({ world, get, post, put }: Backend, { type, name, start }: Family, find: Finder) {
  const [ask, change] = type === 5 ? [post, post] : [get, put]

  ask<typeof api.runCheckTask>(start, ({ user, sent }) => find.openItems(user, sent.arg).length > 0)
  get<typeof api.getCheckPendingGroups>(`get${name}PendingGroupsApi`, ({ user, sent }) => {
    const items = find.openItems(user, sent.id)
    return [...new Set(items.map(task => task.runId!))].map(runId => {
      const run = items.filter(task => task.runId === runId)
      const { planGroupId, planGroupName } = run[0].group
      return { id: runId, planGroupId, planGroupName, taskItemCount: run.length }
    })
  })
  post<typeof api.getCheckProList>(`get${name}ProListApi`, ({ user, sent }) => {
    const items = find
      .tasks(user)
      .filter(task => task.runId === Number(sent.id) && task.members.includes(user))
    if (!items.length) refuse('您没有该分组的任务')
    const { plan } = items[0]
    return {
      taskItems: items.map(({ taskItemId, id, resultState }) => ({ taskItemId, id, resultState })),
      enableTransfer: items.some(isOpen),
      repairEnable: items.some(isAbnormal) && plan.device.repairEnable,
      ...linkage(plan),
    }
  })
  const detailBy =
    (key: 'id' | 'taskItemId') =>
    ({ user, sent }: { user: User; sent: { id?: string; deviceInfo?: string } }) => {
      const task = find.task(user, sent.id, key)
      const deviceInfo = sent.deviceInfo ? shownDevice(task.plan.device) : undefined
      return { ...taskItem(task, managersOf(world, task.plan)), deviceInfo }
    }
  get<typeof api.getCheckProDetail>(`get${name}ProDetailApi`, detailBy(type === 5 ? 'id' : 'taskItemId'))

  change<typeof api.submitCheckPro | typeof api.submitPreservePro>(
    `submit${name}ProApi`,
    ({ user, sent }) => {
      const isPreserve = 'result' in sent
      const task = isPreserve
        ? find.task(user, sent.id, 'id')
        : find.task(user, sent.taskItemId, 'taskItemId')
      if (!task.members.includes(user)) refuse('您不是该任务的执行人')
      execute(world, user, task, { ...sent, resultState: isPreserve ? sent.result : sent.resultState })
    },
  )
  change<typeof api.transferCheckTask>(`transfer${name}TaskApi`, ({ user, sent }) => {
    const items = find
      .openItems(user, sent.id)
      .filter(task => task.group.planGroupId === Number(sent.planGroupId))
    if (!items.length) refuse('没有可转派的任务项')
    if (!sent.transferReason) refuse('请选择申请转派原因')
    for (const task of items) {
      task.itemState = transferring
      task.transfer = { applicant: user, reason: sent.transferReason, time: now() }
    }
  })

  if (type !== 5) return
  get<typeof api.getPreserveTaskItem>('getPreserveTaskItemApi', detailBy('taskItemId'))
  post<typeof api.confrimPreserveTaskItem>('confrimPreserveTaskItemApi', ({ user, sent }) => {
    const task = find.task(user, sent.id, 'id')
    if (!user.manager) refuse('您不是该保养项目的确认人')
    if (task.itemState !== pendingAcceptance) refuse('该项目已确认，请刷新')
    task.itemState = sent.result ? unqualified : completed
    const isWaiting = find
      .tasks(user)
      .some(({ plan, itemState }) => plan === task.plan && itemState === pendingAcceptance)
    return Number(!isWaiting)
  })
}

/** Numbers for temporary tasks, each good for one result. */
function createReservations(world: World) {
  const reserved = new Set<number>()
  let last = world.tasks.at(-1)!.taskItemId
  return {
    add() {
      reserved.add(++last)
      return last
    },
    check: (id: number) => reserved.has(id) || refuse('任务编号无效或已提交，请重试'),
    settle: (id: number) => reserved.delete(id),
  }
}

function serveTemporaryTasks(
  { world, get, post }: Backend,
  { type, name }: Family,
  find: Finder,
  reservations: ReturnType<typeof createReservations>,
) {
  get<typeof api.getTempCheckList>(`getTemp${name}ListApi`, ({ user, sent }) => {
    const { plan, group } = find.group(user, sent.id?.split('/').at(-1))
    return { tempPlanItems: group.items.map(item => planItem(plan, item)), ...linkage(plan) }
  })
  post<typeof api.submitTempCheckPro>(`submitTemp${name}ProApi`, ({ user, sent }) => {
    const asked = find
      .plans(user)
      .flatMap(plan => plan.groups.flatMap(group => group.items.map(item => ({ plan, group, item }))))
      .find(({ item }) => item.planItemId === Number(sent.planItemId))
    if (!asked) refuse('计划项目不存在', codes.missing)
    if (asked.plan.state !== planStatusEnu.enable) refuse('该计划未启用')
    // Patrol asks for the number first, since measurements refer to it.
    const taskItemId = type === 4 ? Number(sent.taskItemId) : reservations.add()
    reservations.check(taskItemId)
    const task = createTask({ ...asked, taskItemId, dueStartTime: now(), dueEndTime: now() })
    execute(world, user, task, sent)
    world.tasks.push(task)
    reservations.settle(taskItemId)
  })
}

function serveRecords({ world, get, post }: Backend, { type, name }: Family, find: Finder) {
  const shown = (task: InspectionTask) => taskItem(task, managersOf(world, task.plan))

  get<typeof api.getCheckRecordList>(`get${name}RecordListApi`, ({ user, sent }) => {
    const plan = find.plan(user, sent.id)
    const executed = world.tasks.filter(task => task.plan === plan && isExecuted(task))
    const items = [...new Set(executed.map(task => task.item))]
    return paged(
      items.map(item => ({ ...planItem(plan, item), itemId: item.planItemId })),
      sent,
    )
  })
  get<typeof api.getDeviceCheckRecordList>(`getDevice${name}RecordListApi`, ({ user, sent }) => {
    const executed = find
      .tasks(user)
      .filter(task => task.plan.device.assetId === Number(sent.assetId) && isExecuted(task))
    const plans = [...new Set(executed.map(task => task.plan))]
    return paged(
      plans.map(({ id, planId, planName, members }) => ({
        id,
        planId,
        planName,
        membName: members.map(one => one.nickname).join('、'),
        mode: 19,
      })),
      sent,
    )
  })

  const itemsOfTodo = (user: User, taskItemIds: api.Id[]) => {
    const ids = new Set(taskItemIds.map(Number))
    return find
      .tasks(user)
      .filter(task => ids.has(task.taskItemId))
      .map(shown)
  }
  /** What became of an item each time it was due. */
  const executions = (user: User, { itemId, planId }: { itemId?: api.Id; planId?: api.Id }) => {
    const plan = find.plan(user, planId, 'planId')
    const tasks = world.tasks.filter(task => task.plan === plan && task.item.planItemId === Number(itemId))
    return latestFirst(tasks.filter(task => !isOpen(task))).map(shown)
  }
  const abnormalItems = (user: User, assetId: unknown) =>
    latestFirst(
      find.tasks(user).filter(task => task.plan.device.assetId === Number(assetId) && isAbnormal(task)),
    ).map(task => ({ ...shown(task), pic: task.picList?.[0], video: task.videoList?.[0] }))

  if (type === 5) {
    post<typeof api.getPreserveTaskItemList>('getPreserveTaskItemListApi', ({ user, sent }) =>
      paged('taskItemIds' in sent ? itemsOfTodo(user, sent.taskItemIds) : executions(user, sent), sent),
    )
    get<typeof api.getAbnormalPreserveList>('getAbnormalPreserveListApi', ({ user, sent }) =>
      paged(abnormalItems(user, sent.assetId), sent),
    )
  } else {
    post<typeof api.getCheckTaskList>(`get${name}TaskListApi`, ({ user, sent }) =>
      paged(itemsOfTodo(user, sent.taskItemIds), sent),
    )
    get<typeof api.getCheckRecordDetailList>(`get${name}RecordDetailListApi`, ({ user, sent }) =>
      paged(executions(user, sent), sent),
    )
    post<typeof api.getCheckTaskHisList>(`get${name}TaskHisListApi`, ({ user, sent }) =>
      paged(abnormalItems(user, sent.data.assetId), sent),
    )
  }
}

/** Check, patrol and preserve: their plans, what is due of them, and the records. */
export function inspections(backend: Backend) {
  const reservations = createReservations(backend.world)
  backend.get<typeof api.getTempTaskId>('getTempTaskIdApi', reservations.add)

  for (const family of families) {
    const find = createFinder(backend.world, family.type)
    servePlans(backend, family, find)
    serveTasks(backend, family, find)
    serveTemporaryTasks(backend, family, find, reservations)
    serveRecords(backend, family, find)
  }
}
