/*
 * Serves checks, patrols and preservation with one set of functions, run once per family with a
 * finder bound to its type and to the company of the asking user. A plan has groups of items, and
 * a task is one execution of an item. Submitting a finding goes through `execute`, which validates
 * it, writes it into the task and tells the approvers of anything abnormal. Preserved items then
 * wait for a manager's acceptance, while the others are completed at once. Temporary tasks need a
 * reserved number and join the world only after they have been executed.
 */
import * as api from '@/common/api'
import { billTypeEnu } from '@/common/constant/documents'
import { planStatusEnu, taskItemResultEnu, taskItemStatusEnu } from '@/common/constant/plan'
import { documentPage } from '@/router/documents'
import { approversOf } from '../approvals'
import type { Backend } from '../backend'
import { proceed } from '../decisions'
import { missing, paged, refuse } from '../envelope'
import { groupRow, planDetail, planItem, planRow, shownDevice, taskItem } from '../inspectionRecords'
import type { User, World } from '../world'
import { createTask, settleAcceptance, type Inspection, type InspectionTask } from '../world/inspections'
import { abnormalNotice, paragraph, sendMessage } from '../world/messages'
import { now } from '../world/time'

const { check, patrol, preserve } = api.inspections
type Family = typeof check | typeof patrol | typeof preserve

const { normal, abnormal } = taskItemResultEnu
const { running, transferring, completed, pendingAcceptance } = taskItemStatusEnu
/**
 * The value that makes something compulsory differs: 2 in the flags for pictures and videos, 0 in
 * the rules for the text.
 */
const required = { media: 2, text: 0 }

const isOpen = (task: InspectionTask) => task.itemState === running
/**
 * Goes by the result, while `isOpen` goes by the state. A request for transfer changes the state
 * alone, so it closes a task without making it executed.
 */
const isExecuted = (task: InspectionTask) => task.resultState !== taskItemResultEnu.running
const isAbnormal = (task: InspectionTask) => task.resultState === abnormal

/**
 * A task without a finish time is placed by the end of its due time.
 */
const timeOf = (task: InspectionTask) => task.actFinishTime ?? task.dueEndTime
const latestFirst = (tasks: InspectionTask[]) =>
  tasks.toSorted((one, other) => timeOf(other).localeCompare(timeOf(one)))

/** Whether the checks of a device feed its shift records, and whether monitoring does. */
const linkage = ({ type, device }: Inspection) =>
  type === billTypeEnu.check ? { checkLinkage: 1, monitorFlag: Number(Boolean(device.runState)) } : {}

/** Finds what the user's company has in a family. */
function createFinder(world: World, type: Inspection['type']) {
  // The lookups below build on `plans` and `tasks`, which hold the limits of type and company.
  // Whatever lies outside them is reported as missing.
  const plans = (user: User) =>
    world.plans.filter(plan => plan.type === type && plan.tenantId === user.tenantId)
  const tasks = (user: User) =>
    world.tasks.filter(({ plan }) => plan.type === type && plan.tenantId === user.tenantId)

  // `id` and `planId` are separate fields of a plan, and the endpoints differ in which one they
  // send.
  const plan = (user: User, id: unknown, key: 'id' | 'planId' = 'id') =>
    plans(user).find(one => one[key] === Number(id)) ?? missing('计划')

  return {
    plans,
    tasks,
    plan,

    // Returns the owner too, because shaping the rows and creating a task take both plan and
    // group.
    group(user: User, id: unknown) {
      for (const owner of plans(user)) {
        const group = owner.groups.find(one => one.planGroupId === Number(id))
        if (group) return { plan: owner, group }
      }
      return missing('计划分组')
    },

    task: (user: User, id: unknown, key: 'id' | 'taskItemId') =>
      tasks(user).find(task => task[key] === Number(id)) ?? missing('任务项'),

    /** The items of a plan that the user can execute now. */
    openItems(user: User, planId: unknown) {
      // Looking the plan up first turns an unknown one into an error instead of an empty list.
      const owner = plan(user, planId)
      return world.tasks.filter(task => task.plan === owner && isOpen(task) && task.members.includes(user))
    },
  }
}

type Finder = ReturnType<typeof createFinder>

/**
 * A state that wasn't sent becomes NaN and matches no plan.
 */
const planInState = (state: unknown) => (plan: Inspection) => plan.state === Number(state)

function servePlans({ serve }: Backend, family: Family, find: Finder) {
  const listIn = (user: User, state: unknown, paging: Parameters<typeof paged>[1]) =>
    paged(find.plans(user).filter(planInState(state)).map(planRow), paging)
  // A family has either one list that is sent the state, or two lists that each fix it.
  if ('getList' in family) serve(family.getList, ({ user, sent }) => listIn(user, sent.planState, sent))
  else {
    serve(family.getEnableList, ({ user, sent }) => listIn(user, planStatusEnu.enable, sent))
    serve(family.getDisableList, ({ user, sent }) => listIn(user, planStatusEnu.disable, sent))
  }
  serve(family.getAstList, ({ user, sent }) => {
    // The families name this field differently, so the one that is present is read.
    const plans = find.plans(user).filter(planInState('planState' in sent ? sent.planState : sent.state))
    return paged(plans.filter(plan => plan.device.assetId === Number(sent.assetId)).map(planRow), sent)
  })
  serve(family.getDetail, ({ user, sent }) => planDetail(find.plan(user, sent.id)))
  serve(family.getProPartImg, ({ user, sent }) => {
    const { drawPath } = find.plan(user, sent.id).device
    return [{ viewPath: drawPath, archivePath: drawPath }]
  })
  serve(family.getGroupList, ({ user, sent }) => {
    // This endpoint is sent the `planId`, whereas `getDetail` searches by `id`.
    const plan = find.plan(user, sent.planId, 'planId')
    return plan.groups.map(group => groupRow(plan, group))
  })
  serve(family.getGroupDetail, ({ user, sent }) => {
    // The items are taken out of the answer. `getItemList` delivers them in pages.
    const { items: _, ...schedule } = find.group(user, sent.id).group
    return schedule
  })
  serve(family.getItemList, ({ user, sent }) => {
    const { plan, group } = find.group(user, sent.planGroupId)
    const items = group.items.map(item => planItem(plan, item))
    return paged(items, sent)
  })
}

type Finding = Pick<api.ItemSubmission, 'resultState' | 'picList' | 'videoList'> & { annotation?: string }

/** Writes down what the user found on an item. */
function execute(world: World, user: User, task: InspectionTask, finding: Finding) {
  // All checks come before the task is written, so a refused finding leaves it as it was.
  const { plan, item } = task
  const { resultState, annotation, picList = [], videoList = [] } = finding
  // Must come before the next check, which a task in transfer fails as well and which would call
  // it executed.
  if (task.itemState === transferring) refuse('该项目正在转派，暂不能执行')
  if (!isOpen(task)) refuse('该项目已执行，请刷新')
  // Also keeps out the result `running`, with which the task would still count as not executed.
  if (resultState !== normal && resultState !== abnormal) refuse('请选择执行结果')
  if (item.upPicFlag === required.media && !picList.length) refuse('请上传图片')
  if (item.upVideoFlag === required.media && !videoList.length) refuse('请上传视频')
  // A path that doesn't start with http, or is absent, marks a file that never reached the
  // storage.
  if ([...picList, ...videoList].some(file => !file.viewPath?.startsWith('http'))) {
    refuse('图片或视频未上传成功，请重新上传')
  }
  // Each outcome has its own rule. If `reasonRule` is 0 and `remarkRule` isn't, an abnormal result
  // needs a text and a normal one doesn't.
  const rule = resultState === abnormal ? item.reasonRule : item.remarkRule
  if (rule === required.text && !annotation) refuse('请填写执行情况说明')

  // Changes the task in place, since the lists of the world hold this same object.
  Object.assign(task, {
    resultState,
    annotation,
    picList,
    videoList,
    itemState: plan.type === billTypeEnu.preserve ? pendingAcceptance : completed,
    executor: user,
    actFinishTime: now(),
    taskUsedTime: 1,
  })
  if (resultState === normal) return
  // An approver who executed the task knows the result already and gets no message.
  for (const manager of approversOf(world, plan)) {
    if (manager !== user) sendMessage(world.messages, manager, abnormalNotice(task))
  }
}

function serveTasks({ world, serve }: Backend, family: Family, find: Finder) {
  serve(family.verification, ({ user, sent }) => find.openItems(user, sent.arg).length > 0)
  serve(family.getPendingGroups, ({ user, sent }) => {
    const items = find.openItems(user, sent.id)
    // Groups by run and not by plan group, so a group that is due twice gives two entries. Five
    // open tasks, three of one run and two of another, become two entries with the counts 3 and 2.
    return [...new Set(items.map(task => task.runId!))].map(runId => {
      const run = items.filter(task => task.runId === runId)
      const { planGroupId, planGroupName } = run[0].group
      return { id: runId, planGroupId, planGroupName, taskItemCount: run.length }
    })
  })
  serve(family.getProList, ({ user, sent }) => {
    // Executed tasks stay in the list along with the open ones, and `repairEnable` relies on that
    // to find abnormal results.
    const items = find
      .tasks(user)
      .filter(task => task.runId === Number(sent.id) && task.members.includes(user))
    // Covers an unknown run as well as a user who isn't a member, and guarantees the `items[0]`
    // below.
    if (!items.length) refuse('您没有该分组的任务')
    const { plan } = items[0]
    return {
      taskItems: items.map(({ taskItemId, id, resultState }) => ({ taskItemId, id, resultState })),
      enableTransfer: items.some(isOpen),
      repairEnable: items.some(isAbnormal) && plan.device.repairEnable,
      ...linkage(plan),
    }
  })

  const shown = (task: InspectionTask, withDevice?: unknown) => ({
    ...taskItem(task, approversOf(world, task.plan)),
    deviceInfo: withDevice ? shownDevice(task.plan.device) : undefined,
  })
  const finish = (user: User, task: InspectionTask, finding: Finding) => {
    // Membership is tested here because `execute` doesn't look at it.
    if (!task.members.includes(user)) refuse('您不是该任务的执行人')
    execute(world, user, task, finding)
  }
  // Preservation finds a task by `id` for its detail and its submission, the other families by
  // `taskItemId`.
  if ('confrimTaskItem' in family) {
    serve(family.getProDetail, ({ user, sent }) => shown(find.task(user, sent.id, 'id')))
    serve(family.getTaskItem, ({ user, sent }) =>
      shown(find.task(user, sent.id, 'taskItemId'), sent.deviceInfo),
    )
    // The outcome arrives as `result` and is renamed to what `execute` reads. It stands after the
    // spread so that it wins.
    serve(family.submitPro, ({ user, sent }) =>
      finish(user, find.task(user, sent.id, 'id'), { ...sent, resultState: sent.result }),
    )
  } else {
    serve(family.getProDetail, ({ user, sent }) =>
      shown(find.task(user, sent.id, 'taskItemId'), sent.deviceInfo),
    )
    serve(family.submitPro, ({ user, sent }) =>
      finish(user, find.task(user, sent.taskItemId, 'taskItemId'), sent),
    )
  }

  serve(family.transferTask, ({ user, sent }) => {
    // `sent.id` is the plan's. Tasks already in transfer aren't open, so they can't be requested a
    // second time.
    const items = find
      .openItems(user, sent.id)
      .filter(task => task.group.planGroupId === Number(sent.planGroupId))
    if (!items.length) refuse('没有可转派的任务项')
    if (!sent.transferReason) refuse('请选择申请转派原因')
    proceed(world, user, () => {
      for (const task of items) {
        // From here on `execute` refuses the task, and it no longer appears among the open items.
        task.itemState = transferring
        task.transfer = { applicant: user, reason: sent.transferReason, time: now() }
      }
    })
  })
}

/** What has been preserved is accepted item by item. */
function serveAcceptance({ world, serve }: Backend, find: Finder) {
  serve(preserve.confrimTaskItem, ({ user, sent }) => {
    const task = find.task(user, sent.id, 'id')
    if (!user.manager) refuse('您不是该保养项目的确认人')
    if (task.itemState !== pendingAcceptance) refuse('该项目已确认，请刷新')
    // A truthy `result` means that the item failed, so it is negated here, and the same value
    // leads to the message to the executor below.
    settleAcceptance(world.tasks, task, !sent.result)
    if (sent.result && task.executor) {
      sendMessage(world.messages, task.executor, {
        title: '保养结果不合格',
        message: paragraph(`${task.plan.planName}的“${task.item.part}”不合格，请重新保养。`),
        sourceBillType: task.plan.type,
        sourceBillId: task.plan.id,
        appRoute: documentPage(task.plan.type, 'approval'),
      })
    }
    // Asked after the settlement, because the task itself would otherwise still count as waiting.
    // The answer is 1 once nothing of this plan waits any more, and 0 before.
    const isWaiting = find
      .tasks(user)
      .some(({ plan, itemState }) => plan === task.plan && itemState === pendingAcceptance)
    return Number(!isWaiting)
  })
}

/** Numbers for temporary tasks, each good for one result. */
function createReservations(world: World) {
  // Numbers that were handed out and have not yet been used for a result.
  const reserved = new Set<number>()
  // Read once at the start: it needs at least one task and takes the last one's number as the
  // highest. If that is 500, the first reservation is 501.
  let last = world.tasks.at(-1)!.taskItemId
  return {
    add() {
      reserved.add(++last)
      return last
    },
    // An absent number has become NaN by now, which is never reserved, so it is refused too.
    check: (id: number) => reserved.has(id) || refuse('任务编号无效或已提交，请重试'),
    settle: (id: number) => reserved.delete(id),
  }
}

function serveTemporaryTasks(
  { world, serve }: Backend,
  family: Family,
  find: Finder,
  reservations: ReturnType<typeof createReservations>,
) {
  serve(family.getTempList, ({ user, sent }) => {
    // The id may come as a path. Of 12/34 only the 34 names the group, and a plain 34 works as
    // well.
    const { plan, group } = find.group(user, sent.id.split('/').at(-1))
    return { tempPlanItems: group.items.map(item => planItem(plan, item)), ...linkage(plan) }
  })
  serve(family.submitTempPro, ({ user, sent }) => {
    // Plan and group are kept beside each item, since creating the task takes all three.
    const asked = find
      .plans(user)
      .flatMap(plan => plan.groups.flatMap(group => group.items.map(item => ({ plan, group, item }))))
      .find(({ item }) => item.planItemId === Number(sent.planItemId))
    // `missing` doesn't return, so `asked` is defined from here on.
    if (!asked) missing('计划项目')
    if (asked.plan.state !== planStatusEnu.enable) refuse('该计划未启用')
    // Patrol asks for the number first, since measurements refer to it.
    const taskItemId = family === patrol ? Number(sent.taskItemId) : reservations.add()
    // A number reserved just above passes. For patrol this catches one that was never handed out
    // or has already been used.
    reservations.check(taskItemId)
    const task = createTask({ ...asked, taskItemId, dueStartTime: now(), dueEndTime: now() })
    // The order matters: if this refuses, the task isn't added and the number stays reserved, so a
    // patrol can be submitted again under the same number.
    execute(world, user, task, sent)
    world.tasks.push(task)
    reservations.settle(taskItemId)
  })
}

function serveRecords({ world, serve }: Backend, family: Family, find: Finder) {
  const shown = (task: InspectionTask) => taskItem(task, approversOf(world, task.plan))

  serve(family.getRecordList, ({ user, sent }) => {
    const plan = find.plan(user, sent.id)
    const executed = world.tasks.filter(task => task.plan === plan && isExecuted(task))
    // The set keeps each item once, however often it was executed.
    const items = [...new Set(executed.map(task => task.item))]
    return paged(
      items.map(item => ({ ...planItem(plan, item), itemId: item.planItemId })),
      sent,
    )
  })
  serve(family.getDeviceRecordList, ({ user, sent }) => {
    const executed = find
      .tasks(user)
      .filter(task => task.plan.device.assetId === Number(sent.assetId) && isExecuted(task))
    // Tasks share the object of their plan, so the set leaves one row per plan.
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

  // Ids outside the user's company or this family are dropped without an error, because the search
  // runs over `tasks`.
  const itemsOfTodo = (user: User, taskItemIds: api.Id[]) => {
    const ids = new Set(taskItemIds.map(Number))
    return find
      .tasks(user)
      .filter(task => ids.has(task.taskItemId))
      .map(shown)
  }
  /** What became of an item each time it was due. */
  const executions = (user: User, { itemId, planId }: { itemId: api.Id; planId: api.Id }) => {
    const plan = find.plan(user, planId, 'planId')
    const tasks = world.tasks.filter(task => task.plan === plan && task.item.planItemId === Number(itemId))
    // Only open tasks are left out, so those in transfer or waiting for acceptance appear as well.
    return latestFirst(tasks.filter(task => !isOpen(task))).map(shown)
  }
  const abnormalItems = (user: User, assetId: unknown) =>
    latestFirst(
      find.tasks(user).filter(task => task.plan.device.assetId === Number(assetId) && isAbnormal(task)),
    ).map(task => ({ ...shown(task), pic: task.picList?.[0], video: task.videoList?.[0] }))

  if ('confrimTaskItem' in family) {
    serve(family.getTaskList, ({ user, sent }) =>
      paged('taskItemIds' in sent ? itemsOfTodo(user, sent.taskItemIds) : executions(user, sent), sent),
    )
    serve(family.getTaskHisList, ({ user, sent }) => paged(abnormalItems(user, sent.assetId), sent))
  } else {
    serve(family.getTaskList, ({ user, sent }) => paged(itemsOfTodo(user, sent.taskItemIds), sent))
    serve(family.getRecordDetailList, ({ user, sent }) => paged(executions(user, sent), sent))
    // Here the asset id lies inside `data`, unlike in the branch above.
    serve(family.getTaskHisList, ({ user, sent }) => paged(abnormalItems(user, sent.data.assetId), sent))
  }
}

/** Check, patrol and preserve: their plans, what is due of them, and the records. */
export function inspections(backend: Backend) {
  // Shared by the three families, so a number handed out to one is not handed out again to
  // another.
  const reservations = createReservations(backend.world)
  backend.serve(api.getTempTaskId, reservations.add)

  // `as const` keeps each entry a pair of exact types, which the finder's `type` parameter and the
  // `in` checks on `family` rely on.
  for (const [type, family] of [
    [billTypeEnu.check, check],
    [billTypeEnu.patrol, patrol],
    [billTypeEnu.preserve, preserve],
  ] as const) {
    const find = createFinder(backend.world, type)
    servePlans(backend, family, find)
    serveTasks(backend, family, find)
    serveTemporaryTasks(backend, family, find, reservations)
    serveRecords(backend, family, find)
    // Only a family that has this endpoint gets the acceptance step.
    if ('confrimTaskItem' in family) serveAcceptance(backend, find)
  }
}
