/*
 * Plays whole repair orders through the app's own api and service calls and checks what the people
 * concerned see after the steps. Calls are made as whoever signed in last, so the order of signIn
 * and the call after it decides the outcome. The beforeEach hook starts a sandbox for each test,
 * and moves made by the other side, such as an outside provider, go through sandbox.control.
 */
import { beforeEach, expect, test } from 'vitest'
import * as api from '@/common/api'
import * as service from '@/common/service'
import { startTestSandbox } from './testSandbox'
import { demoPhones } from './world/users'

let sandbox: ReturnType<typeof startTestSandbox>

// The void drops the assigned value, because Vitest runs a function returned from beforeEach as a
// cleanup.
beforeEach(() => void (sandbox = startTestSandbox()))

/** 甘雨桐 reports, 周启衡 decides, 方志衡 repairs. */
const phones = { reporter: '13800000129', manager: demoPhones.company, repairman: '13800000101' }

const photo = { url: 'https://files/2.jpg' }
/**
 * Cuts the UTC time 24 hours ahead to minutes: 2026-03-04T08:15:30.000Z becomes "2026-03-04
 * 08:15". Even read as local time at UTC+8, it still lies 16 hours ahead and passes the check for
 * a later time.
 */
const tomorrow = () => new Date(Date.now() + 86_400_000).toISOString().slice(0, 16).replace('T', ' ')

/** What waits for a person, and how many messages he has not read. */
async function lookAt(phone: string, id: api.Id) {
  // This person stays signed in after lookAt returns, and the tests rely on that for the calls
  // that follow.
  await sandbox.signIn(phone)
  const { records: decisions } = await api.getApproveTask({ toDoId: id })
  const { total: tasks } = await api.getPendingTask({ taskId: id })
  // The unread count covers all his messages, not just those of this order, so it means something
  // only beside an earlier count.
  return { decisions: decisions.map(({ state }) => state), tasks, unread: await api.getMesgCount() }
}

test.each([
  ['repair', service.inHouse.repair],
  ['maintenance', service.inHouse.maintenance],
])('a %s order goes from hand to hand until its reporter accepts it', async (_, kind) => {
  // The manager may have unread messages from the start, so his count is taken before the report
  // and compared with before + 1 afterwards.
  await sandbox.signIn(phones.manager)
  const before = await api.getMesgCount()

  await sandbox.signIn(phones.reporter)
  const files = [{ url: 'https://files/1.jpg', viewPath: 'https://files/1.jpg' }]
  // With subCode 1 the order goes straight to state 11; the draft test below posts subCode 0 and
  // finds its order under state 10.
  const report = {
    subCode: 1,
    assetId: 5001,
    haltFlag: '0',
    subtype: '1',
    faultDesc: '主轴异响',
    files,
    voiceFiles: [],
  }
  const id = await kind.post(report)
  // Fetched anew on each call, since isRepairman and isCheckman depend on who is signed in as well
  // as on the order.
  const order = () => service.getRepairDetail({ id })
  expect(await order()).toMatchObject({ state: 11, isRepairman: false, isCheckman: true })

  expect(await lookAt(phones.manager, id)).toEqual({ decisions: [1], tasks: 0, unread: before + 1 })
  // The manager is still signed in from lookAt, so the approver is looked up for him; the audit
  // needs the pendingTaskId found here.
  const { isApproveman, pendingTaskId: taskId } = await service.getRepairApprover(await order(), kind.type)
  expect(isApproveman).toBe(true)
  await kind.audit({ id, taskId, approveStatus: 400 })
  await kind.assign({ id, repUserId: 1011, repUserName: '方志衡' })

  const { tasks, unread } = await lookAt(phones.repairman, id)
  // The repairman's messages were not counted beforehand, so only the type of unread is checked,
  // while tasks must be exactly 1.
  expect({ tasks, unread }).toEqual({ tasks: 1, unread: expect.any(Number) })
  // A refused start must leave the order untouched, since the same call with a later time has to
  // succeed next.
  await expect(kind.start({ id, repExpEndTime: '2020-01-01 08:00' })).rejects.toThrow('只能选择之后的时间')
  await kind.start({ id, repExpEndTime: tomorrow() })
  await api.applyHelp({ id, helpReason: '搬不动' })
  // The request for help reaches the manager as a decision of state 6, where the report came as 1.
  // Looking also signs him in, which the approval below needs.
  expect((await lookAt(phones.manager, id)).decisions).toEqual([6])
  await api.repairAuditHelp({ id, approveStatus: 400, userIds: [1013] })

  await sandbox.signIn(phones.repairman)
  expect(await order()).toMatchObject({ state: 31, helpNames: '邵立群', helpFlag: 0 })
  // Used for both completions. The second replaces only repRecordDesc, which is how recordHis
  // tells the two apart.
  const record = {
    id,
    repairTypeId: 403,
    repairType: '主轴异响',
    faultLevelId: 501,
    faultLevel: '一般 & 可用=是',
    repRecordDesc: '更换轴承',
    files: [photo],
  }
  await kind.complete(record)
  expect((await lookAt(phones.repairman, id)).tasks).toBe(0)

  expect((await lookAt(phones.reporter, id)).decisions).toEqual([2])
  // A checkStatus of 2 sends the order back: the repairman's tasks, 0 after completion, return to
  // 1. A checkStatus of 1 closes it in state 32.
  await kind.accept({ id, checkStatus: 2, remark: '仍有异响' })
  expect((await lookAt(phones.repairman, id)).tasks).toBe(1)
  await kind.complete({ ...record, repRecordDesc: '重新预紧' })
  await sandbox.signIn(phones.reporter)
  await kind.accept({ id, checkStatus: 1 })
  const { state, recordHis } = await order()
  expect(state).toBe(32)
  // Newest first, and the remark of the rejection stays with the record it rejected. toMatchObject
  // also compares array lengths, so there must be exactly two records.
  expect(recordHis).toMatchObject([
    { repRecordDesc: '重新预紧' },
    { repRecordDesc: '更换轴承', remark: '仍有异响' },
  ])
  expect((await lookAt(phones.reporter, id)).decisions).toEqual([])
})

test('the lists and their counts follow an order that hangs, goes on and is cancelled', async () => {
  await sandbox.signIn(phones.manager)
  const { repair } = service.inHouse
  const listed = async (state?: number) =>
    (await repair.getList({ accessMode: 2, state, size: 99 })).records.map(({ id }) => id)
  const id = (await listed(31))[0]!
  // Counted before anything changes, for the comparison after the cancellation.
  const { unfinished, finished, total } = await api.getRecordNum({ accessMode: 2 })

  await api.applyHangRepair({ id, remark: '等备件' })
  await api.auditHangRepair({ id, checkStatus: 1 })
  expect(await listed(39)).toContain(id)
  const order = await service.getRepairDetail({ id })
  // While the order hangs, the manager still counts as its approver, and he assigns it to another
  // repairman below.
  expect(await service.getRepairApprover(order, repair.type)).toMatchObject({ isApproveman: true })
  await sandbox.signIn(demoPhones.admin, 'admin')
  const { records: hung } = await api.getAdminInnerRepairList({ states: [39] })
  expect(hung.find(one => one.id === id)).toMatchObject({ hangReason: '等备件' })
  await sandbox.signIn(phones.manager)
  await repair.assign({ id, repUserId: 1012, repUserName: '许承泽' })
  expect(await listed(38)).toContain(id)
  expect(await service.getRepairDetail({ id })).toMatchObject({ hangFlag: false })

  await api.putCancelOrder({ orderId: order.orderId, cancelReason: '重复报修' })
  expect(await service.getRepairDetail({ id })).toMatchObject({ state: 46, cancelReason: '重复报修' })
  // Cancelling moves nothing to finished: with 5 unfinished and 3 finished before, 4 and 3 remain,
  // and the total stays as it was.
  expect(await api.getRecordNum({ accessMode: 2 })).toEqual({ unfinished: unfinished - 1, finished, total })
})

test('an order that goes to an outside provider ends in the house', async () => {
  await sandbox.signIn(phones.manager)
  const order = await service.getRepairDetail({ id: 7001 })
  // The orderId in toRetailId ties the outside request to the inner order, which then closes in
  // state 46 like a cancelled one, but with a reason the sandbox supplies.
  await api.postOutRepair({ assetId: order.assetId, haltFlag: 0, faultDesc: '', toRetailId: order.orderId })
  expect(await service.getRepairDetail({ id: 7001 })).toMatchObject({
    state: 46,
    cancelReason: '已转为委外维修',
  })
})

test("a draft is its writer's own, and keeps what he has said and chosen", async () => {
  await sandbox.signIn(phones.reporter)
  const { repair } = service.inHouse
  const voiceFiles = [{ viewPath: 'https://files/1.wav', archivePath: 'https://files/1.wav' }]
  const draft = {
    subCode: 0,
    assetId: 5001,
    haltFlag: '1',
    subtype: '2',
    faultDesc: '漏油',
    files: [],
    voiceFiles,
  }
  const id = await repair.post(draft)
  // The subtype was posted as the string '2' and comes back as a number, and the assetId comes
  // back with its device name.
  expect(await repair.getBrief({ id })).toMatchObject({
    subtype: 2,
    voiceFiles,
    deviceInfo: { assetId: 5001, deviceName: '数控车床 1号' },
  })
  const drafts = async () =>
    (await repair.getList({ accessMode: 2, state: 10, size: 99 })).records.map(row => row.id)
  expect(await drafts()).toContain(id)

  await sandbox.signIn(phones.manager)
  expect(await drafts()).not.toContain(id)
  await expect(repair.delete({ id })).rejects.toThrow('只能删除自己的草稿')
  await sandbox.signIn(phones.reporter)
  await repair.delete({ id })
  expect(await drafts()).not.toContain(id)
})

test('a second phone can do nothing more to an outside repair that has gone on', async () => {
  await sandbox.signIn(demoPhones.lightweight)
  const { records: orders } = await api.quicklyAllOrder({ size: 99 })
  // Searches the list fetched at the start, so states are those before any move, then loads the
  // details. With no order in the state, the lookup throws.
  const find = (state: number) => api.queryOrderInfo(orders.find(order => order.state === state)!.id)

  const { id, orderId = '', quotationInfos } = await find(703)
  const [offer, other] = quotationInfos!
  // Takes the second quotation, so that bargaining over the first must fail because the order is
  // assigned.
  await api.assignLightOrder(other!.id)
  const bargain = { orderId, quotationId: offer!.id, content: '500元' }
  await expect(api.quicklyBargain(bargain)).rejects.toThrow('该订单已指派')

  for (const move of ['start', 'finish']) await sandbox.control('out-repairs/move', { id, move })
  await api.quicklyCancelOrder({ id, cancelReason: '不修了', otherCancelReason: '' })
  await expect(api.acceptOutRepair({ id, checkStatus: 2 })).rejects.toThrow('该订单已取消')
  expect((await api.queryOrderInfo(id)).billInfos!.base).toMatchObject({ state: 99 })

  const rated = (await find(712)).orderId!
  const rating = {
    orderId: rated,
    attitude: 5,
    quality: 5,
    efficiency: 5,
    comment: '',
    tagIds: [],
    picFiles: [],
  }
  await api.lightweightRate(rating)
  await expect(api.lightweightRate({ ...rating, attitude: 1 })).rejects.toThrow('该订单已评价')
})

test('a customer keeps the device of his request, and knows when the repairman will be there', async () => {
  await sandbox.signIn(demoPhones.lightweight)
  const lathe = { deviceName: '数控车床', retailDeviceTypeId: 304, cncId: 603, saveDevice: true }
  const id = await api.postQuicklyOutRepair({ ...lathe, faultDesc: '主轴异响' } as api.RepairRequest)
  const { records: devices } = await api.getQuicklyDevices({ size: 99 })
  expect(devices.at(-1)).toMatchObject({
    deviceName: '数控车床',
    retailDeviceType: '数控车床',
    cncIdStr: '603',
  })

  await sandbox.control('out-repairs/move', { id, move: 'quote' })
  const [offer] = (await api.queryOrderInfo(id)).quotationInfos!
  // Worked out before the assignment: 90 minutes would add 5,400,000 ms. The check below allows
  // under a minute for the time between the two clock readings.
  const due = Date.now() + offer!.estimatedArrivalMinutes * 60_000
  await api.assignLightOrder(offer!.id)
  const { estimatedArrival } = await api.queryOrderInfo(id)
  expect(Math.abs(new Date(estimatedArrival!).getTime() - due)).toBeLessThan(60_000)

  await sandbox.signIn(demoPhones.admin, 'admin')
  await sandbox.control('out-repairs/move', { id, move: 'transfer' })
  const { records: messages } = await api.getAdminMesgList({ size: 1 })
  expect(messages).toMatchObject([{ sourceBillId: id, appRoute: 'outRepairDetail' }])
})

test('whoever is sent to help stands on the order as soon as that is approved', async () => {
  await sandbox.signIn(demoPhones.admin, 'admin')
  const { records } = await api.queryAssistList({ page: 1, limit: 99, state: 803 })
  const { orderHelpId } = records[0]!
  const { id } = await api.assistDetail({ id: orderHelpId })
  // Reads the order again on each call, so the same function shows the helpers before and after
  // the approval.
  const helpers = async () => (await api.queryAdminOrderInfo(id)).assistants!.map(({ realName }) => realName)
  expect(await helpers()).toEqual([])
  await sandbox.control('helpOrders/agree', { id: orderHelpId })
  expect(await helpers()).toHaveLength(2)
})
