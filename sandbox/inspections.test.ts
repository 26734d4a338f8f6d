/*
 * Runs the app's own inspection code against a sandbox that starts afresh for every test, with the
 * company user signed in. Most tests work through the family objects, so the same steps can be
 * repeated for check, patrol and preserve, and they read results back through the API. Where
 * somebody else has to act, the test presses a button of the control page or signs in as the
 * colleague. The plan ids are those of the seeded world, so changes to the seeds can break these
 * tests.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import * as api from '@/common/api'
import { inspectionFamilies, type InspectionFamily } from '@/components/inspection/families'
import * as service from '@/common/service'
import { startTestSandbox } from './testSandbox'
import { demoPhones } from './world/users'

vi.mock('@/platform/uploader', () => ({
  readLocalFile: async () => new Blob(['content'], { type: 'image/jpeg' }),
  uploadForm: async () => 200,
}))

/**
 * The keys are the type numbers of the families; countDue picks its figure by the same numbers.
 */
const { 3: check, 4: patrol, 5: preserve } = inspectionFamilies
/**
 * Both values have to belong to one seeded user: the handover names him by id, and the sign-in
 * uses his phone.
 */
const colleague = { userId: 1011, phone: '13800000101' }

let sandbox: ReturnType<typeof startTestSandbox>

beforeEach(async () => {
  sandbox = startTestSandbox()
  await sandbox.signIn(demoPhones.company)
})

/**
 * Asks on behalf of whoever is signed in, so the answer for one plan can change after
 * sandbox.signIn.
 */
const isDue = async ({ type }: InspectionFamily, taskId: api.Id) =>
  (await api.getPendingTask({ typeId: type, taskId })).total > 0
const countDue = async ({ type }: InspectionFamily) => {
  const { toDoTaskCheck, toDoTaskPatrol, toDoTaskPreserve } = await api.getPendingCounts()
  return { 3: toDoTaskCheck, 4: toDoTaskPatrol, 5: toDoTaskPreserve }[type]
}
/**
 * The decisions still open on a plan; an empty list means that nobody has to decide anything.
 */
const decisions = async ({ type }: InspectionFamily, toDoId: api.Id) =>
  (await api.getApproveTask({ typeId: type, toDoId })).records

/** Answers the items of the only pending group. */
async function open(family: InspectionFamily, planId: api.Id) {
  expect(await family.verification(planId)).toBeTruthy()
  const [group, ...others] = await family.getPendingGroups({ id: planId })
  // With a second pending group the tests would cover only part of the plan without anyone
  // noticing, so this fails at once.
  expect(others).toEqual([])
  // Merges the group with the answer of getProList, which brings taskItems, repairEnable and the
  // linkage flags the tests look at.
  return { group, ...(await family.getProList({ id: group.id, taskItemIds: [] })) }
}

const photo = { url: 'blob:photo' }
/**
 * A normal result that every tested item accepts; the photo is there because some items demand
 * one. Tests spread it and override what they need.
 */
const finding = { resultState: 0, annotation: '', imageList: [photo], videoUrl: '', finish: false }
/**
 * A fault is refused without an annotation, so it brings one.
 */
const fault = { ...finding, resultState: 1, annotation: '皮带开裂' }

const families: [name: string, family: InspectionFamily, planId: number][] = [
  ['check', check, 3016],
  ['patrol', patrol, 4001],
  ['preserve', preserve, 5001],
]

test.each(families)('a due %s is done item by item', async (_, family, planId) => {
  const { group, taskItems, repairEnable } = await open(family, planId)
  expect(taskItems).toHaveLength(group.taskItemCount)
  expect(repairEnable).toBeFalsy()
  // Taken before the first result, because the whole plan counts as one: the figure has to fall by
  // 1 at the end, not by 1 for each item.
  const before = await countDue(family)

  for (const [index, listed] of taskItems.entries()) {
    const item = await family.getProDetail(listed)
    expect(item).toMatchObject({ itemState: 31, resultState: -1, part: expect.any(String) })
    // Index 0 is falsy, so the first item gets the fault and all others the normal finding. The
    // list read afterwards must therefore show 1 first and then zeros.
    await family.submitPro({ ...(index ? finding : fault), item, planId })
    // Sends the item as it was read before the first result, so the refusal has to come from what
    // the backend has stored.
    const again = family.submitPro({ ...finding, item, planId })
    await expect(again).rejects.toMatchObject({ mesg: '该项目已执行，请刷新' })
  }

  const done = await family.getProList({ id: group.id, taskItemIds: [] })
  expect(done.taskItems.map(item => item.resultState)).toEqual(
    taskItems.map(item => Number(item === taskItems[0])),
  )
  // It was falsy before any result was in; with the fault reported, a repair can be asked for.
  expect(done.repairEnable).toBeTruthy()
  expect(await family.getProDetail(taskItems[0])).toMatchObject({
    annotation: '皮带开裂',
    userName: '周启衡',
    picList: [{ viewPath: expect.stringMatching('^http://localhost/sandbox/storage/') }],
  })
  expect(await isDue(family, planId)).toBe(false)
  expect(await countDue(family)).toBe(before - 1)
})

test('checks feed the shift records of a device that nothing monitors', async () => {
  const { taskItems, ...linkage } = await open(check, 3016)
  // linkage is everything from open except the items, kept for the comparison after the switch.
  expect(linkage).toMatchObject({ checkLinkage: 1, monitorFlag: 0 })
  const { assetId } = await check.getProDetail(taskItems[0])
  await api.switchWorkRecord({ assetId, switchFlag: 1 })
  expect(await sandbox.control()).toMatch(/<td>平面磨床 1号<\/td>\s*<td>开班<\/td>\s*<td>周启衡<\/td>/)
  // Switching the shift record must not change the group or its flags.
  expect(await open(check, 3016)).toMatchObject(linkage)

  // The counterpart: the device of this plan is monitored, and the linkage is still on.
  expect(await open(check, 3001)).toMatchObject({ checkLinkage: 1, monitorFlag: 1 })
})

test('what is found shows in the records of the plan and the device', async () => {
  const { taskItems } = await open(patrol, 4001)
  const item = await patrol.getProDetail(taskItems[1])
  await patrol.submitPro({ ...fault, item, finish: false, planId: 4001 })

  // The records are looked up by planId, while 4001 is the id of the plan, so getDetail has to
  // supply the other number.
  const { planId } = await patrol.getDetail({ id: 4001 })
  const executions = await patrol.getRecordDetailList({ itemId: item.planItemId, planId })
  expect(executions.records[0]).toMatchObject({ title: '异常', taskItemId: item.taskItemId })
  // Seeded executions have to be there besides the new one; otherwise the check of the first
  // record would prove nothing about the order.
  expect(executions.total).toBeGreaterThan(1)

  const history = await patrol.getTaskHisList({ assetId: item.assetId, size: 3, current: 1 })
  expect(history.records[0]).toMatchObject({ annotation: '皮带开裂', imageList: [expect.any(String)] })
})

test.each(families)('a %s that is handed over waits for a manager', async (_, family, planId) => {
  const { group, taskItems } = await open(family, planId)
  // Called twice, as the first request is refused and the second approved.
  const apply = () =>
    family.transferTask({ id: planId, planGroupId: group.planGroupId, transferReason: '请假' })
  await apply()
  // While the request is open the plan is not due and its items cannot be answered, although the
  // executor is still the same.
  expect(await isDue(family, planId)).toBe(false)
  const item = await family.getProDetail(taskItems[0])
  await expect(family.submitPro({ ...finding, item, planId })).rejects.toMatchObject({
    mesg: '该项目正在转派，暂不能执行',
  })

  // Refuses as the manager would, through the control page; afterwards the plan has to be due
  // again for the user who asked.
  await sandbox.control('approvals/refuse', { billType: family.type, id: planId, type: 5 })
  expect(await isDue(family, planId)).toBe(true)

  await apply()
  // extJson carries the applicant and the items of the request, which the approval has to send
  // back.
  const [{ toDoListId, state, extJson }] = await decisions(family, planId)
  expect(state).toBe(5)
  await family.approveTransfer({
    id: planId,
    userId: colleague.userId,
    approveStatus: 400,
    applicantId: extJson!.applicantId!,
    taskItemIds: extJson!.taskItemIds!,
    toDoListId,
  })
  expect(await decisions(family, planId)).toEqual([])
  expect(await isDue(family, planId)).toBe(false)
  // The same submission as before the approval, but now with another message: the item is no
  // longer blocked, it belongs to someone else.
  await expect(family.submitPro({ ...finding, item, planId })).rejects.toMatchObject({
    mesg: '您不是该任务的执行人',
  })

  // The colleague can answer the very item that was read before the handover, since only its
  // executor has changed.
  await sandbox.signIn(colleague.phone)
  expect(await isDue(family, planId)).toBe(true)
  await family.submitPro({ ...finding, item, planId })
})

test('what has been preserved waits for its acceptance, item by item', async () => {
  const { taskItems } = await open(preserve, 5001)
  // Only two items are done, so the decision has to list exactly these two and not the whole
  // group.
  for (const listed of taskItems.slice(0, 2)) {
    await preserve.submitPro({ ...finding, item: await preserve.getProDetail(listed), planId: 5001 })
  }
  const [{ state, extJson }] = await decisions(preserve, 5001)
  expect({ state, items: extJson!.taskItemIds }).toEqual({
    state: 2,
    items: taskItems.slice(0, 2).map(item => item.taskItemId),
  })
  const [one, other] = taskItems
  // Result 0 leads to itemState 32 and result 1 to 36. With both items judged, the open decision
  // disappears.
  expect(await service.inspections.preserve.confrimTaskItem({ id: one.id, result: 0 })).toBe(0)
  expect(await service.inspections.preserve.confrimTaskItem({ id: other.id, result: 1 })).toBe(1)
  expect((await preserve.getProDetail(one)).itemState).toBe(32)
  expect((await preserve.getProDetail(other)).itemState).toBe(36)
  expect(await decisions(preserve, 5001)).toEqual([])
})

// Each row holds the end of the title, the fields that spoil a good finding, and the message
// expected for it.
test.each<[string, object, string]>([
  ['a photo that is demanded', { imageList: [] }, '请上传图片'],
  ['the reason of a fault', { resultState: 1, annotation: '' }, '请填写执行情况说明'],
])('a result without %s is refused', async (_, lack, mesg) => {
  const { taskItems } = await open(patrol, 4001)
  // The second item is chosen on purpose: it has to be one that demands a photo, or the first row
  // would not be refused.
  const item = await patrol.getProDetail(taskItems[1])
  await expect(patrol.submitPro({ ...finding, ...lack, item, planId: 4001 })).rejects.toMatchObject({ mesg })
  // A refused result must leave no trace, so the item is still in the state of an open one.
  expect((await patrol.getProDetail(item)).itemState).toBe(31)
})

test.each(families)('a temporary %s leaves a record and the schedule alone', async (_, family, id) => {
  const { taskItems } = await open(family, id)
  const { assetId } = await family.getProDetail(taskItems[0])
  // getAstList lists the plans of a device, and the one with the id under test supplies the planId
  // that groups and records are looked up by.
  const { planId } = (await family.getAstList({ assetId })).records.find(plan => plan.id === id)!
  const [{ planGroupId }] = await family.getGroupList({ planId })
  const [item] = (await family.getTempList({ id, planGroupId })).tempPlanItems

  const executions = () => family.getRecordDetailList({ itemId: item.planItemId, planId })
  const { total: before } = await executions()
  await family.submitTempPro({ ...fault, item })
  const { total, records } = await executions()
  // Comparing with the count from before keeps the test independent of how many executions the
  // seeds hold.
  expect({ total, latest: records[0].title }).toEqual({ total: before + 1, latest: '异常' })
  // Deep equality with the list from the start shows that no due item was answered along the way.
  expect((await open(family, id)).taskItems).toEqual(taskItems)
})

test('the number of a temporary patrol item is good for one result', async () => {
  const { taskItems } = await open(patrol, 4001)
  const { planItemId } = await patrol.getProDetail(taskItems[0])
  // Fetched once outside submit, so that both calls use the same number and the second one has to
  // fail.
  const taskItemId = await api.getTempTaskId({ type: 4 })
  const submit = () =>
    api.inspections.patrol.submitTempPro({
      planItemId,
      taskItemId,
      resultState: 0,
      annotation: '',
      picList: [],
    })
  await submit()
  await expect(submit()).rejects.toMatchObject({ mesg: '任务编号无效或已提交，请重试' })
})

test('a vibration measurement is missing until it is taken', async () => {
  const [group] = await patrol.getPendingGroups({ id: 4005 })
  const { taskItems } = await patrol.getProList({ id: group.id, taskItemIds: [] })
  const { taskItemId, assetId, deviceCollectors } = await patrol.getProDetail(taskItems[0])
  const [point] = deviceCollectors!
  const read = () => api.fetchCollectInfoData({ taskId: taskItemId })
  // An item that has not been measured answers with an empty object, and clearing has to lead back
  // to exactly that.
  expect(await read()).toEqual({})

  await sandbox.control('vibration/collect', { item: taskItemId })
  expect((await read()).fftX).toHaveLength(512)
  await sandbox.control('vibration/clear', { item: taskItemId })
  expect(await read()).toEqual({})

  // 2048 steps are one g.
  const data = [{ x: '0x0800', y: '0xf800', z: '0x0000' }]
  // Spreading the collector supplies its own fields; freq is sent as text and comes back as the
  // number fs.
  const upload = { ...point, taskid: taskItemId, assetId, data, freq: '416', samplingNum: 1, tenantId: 2001 }
  await api.updatePatrolCollectedData(upload)
  // 0x0800 is 2048, one g or 9.8 m/s². 0xf800 is 63488, which as a signed 16-bit number is -2048
  // and so gives -9.8. With a single sample, the root mean square is simply its absolute value.
  expect(await read()).toMatchObject({ x: [9.8], y: [-9.8], z: [0], rmsX: 9.8, fs: 416 })
})
