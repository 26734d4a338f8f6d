import { enableAutoUnmount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { bus } from '@/common/bus'
import { refusal, startTestBackend } from '@/common/testBackend'
import { openTestPage, settle } from '@/common/testPage'
import { feedback, topPage } from '@/runtime'
import { useAuthStore } from '@/store/modules/authStore'
import { useLoginStore } from '@/store/modules/loginStore'
import repairDetail from './index.vue'

enableAutoUnmount(afterEach)
beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const me = 9
const mine = { userInfo: { userId: me, nickname: '周启衡' } }
const order = {
  id: 7,
  orderId: 10007,
  assetId: 5001,
  organId: 20,
  repNumber: 'WX7',
  deviceName: '数控车床',
  faultDesc: '异响',
}

async function open(fields: object, { query = 'type=6', isApprover = false, answers = {} } = {}) {
  const model = { taskId: 't1', approveUser: [me], approveMan: [me], checkMan: [me], disMan: [] }
  const given: Record<string, unknown> = {
    '/queryInfo/7': { ...order, ...fields },
    '/20/7': isApprover ? model : null,
    '/query/fault': { splitFlag: 2, scanFlag: 1 },
    ...answers,
  }
  const requests = startTestBackend(given)
  const permissions = { 753: { id: 753 }, 779: { id: 779 } }
  useAuthStore().setAuthList(permissions)
  useLoginStore().setBtnPermission(permissions)
  useLoginStore().setLoginInfo({ userInfo: { userId: me, tenantId: 2 } })
  const address = `/pages/index/repair/repairdetail/index?id=7&${query}`
  const { view, tap } = await openTestPage(repairDetail, address)

  const buttons = () =>
    view
      .findAll('.bottom-button .van-button')
      .map(button => button.text())
      .toReversed()
  return {
    view,
    given,
    requests,
    tap,
    /** The main button first, what the menu holds last. */
    async offered() {
      const more = view.find('.bottom-button .more')
      if (!more.exists()) return buttons()
      await more.trigger('click')
      return [...buttons(), ...view.findAll('[role=menuitem]').map(item => item.text())]
    },
  }
}

const menu = ['维修转外', '取消订单']
const work = ['申请协助', '申请挂起', '申请备件']

it.each<[name: string, fields: object, isApprover: boolean, title: string, offered: string[]]>([
  ['a draft', { state: 10 }, false, '维修单详情', ['编辑', '删除']],
  ['a new order', { state: 11 }, false, '新建维修单审批', []],
  ['a new order to decide on', { state: 11 }, true, '新建维修单审批', ['同意', '拒绝']],
  ['a refused order', { state: 12, comments: '重复' }, false, '维修单详情', ['编辑']],
  ['an approved order', { state: 37 }, true, '维修单待分配', ['指派维修员', '取消订单']],
  ['an order for somebody else', { state: 38 }, false, '维修单详情', menu],
  ['an order to start', { state: 38, ...mine }, false, '维修单详情', ['开始维修', ...work, ...menu]],
  ['running work', { state: 31, ...mine }, false, '维修单详情', ['维修完成', ...work, ...menu]],
  [
    'running work that is to hang',
    { state: 31, hangFlag: 1, ...mine },
    false,
    '维修单详情',
    ['维修完成', '申请协助', '申请备件', ...menu],
  ],
  [
    'a request to hang it to decide on',
    { state: 38, hangFlag: 1 },
    true,
    '维修单挂起待审批',
    ['同意挂起', '拒绝挂起', ...menu],
  ],
  [
    'a request for assistants to decide on',
    { state: 31, helpFlag: 1, assistantConfirms: [String(me)] },
    false,
    '维修单详情',
    ['维修转外', '拒绝协助', '同意协助', '取消订单'],
  ],
  ['an order that hangs', { state: 39 }, true, '维修单详情', ['指派维修员', '维修转外']],
  [
    'finished work to accept',
    { state: 35, checkMan: [me] },
    true,
    '维修单验收',
    ['维修成功', '维修失败', '取消订单'],
  ],
  ['a done order', { state: 32, ...mine, checkMan: [me] }, true, '维修单详情', []],
  ['a cancelled order', { state: 46, ...mine }, true, '维修单详情', []],
])('offers for %s what its state and the person allow', async (_, fields, isApprover, title, offered) => {
  const page = await open(fields, { isApprover })
  expect(topPage.value!.title).toBe(title)
  expect(await page.offered()).toEqual(offered)
})

it('speaks of maintenance and asks its operations for a maintenance order', async () => {
  const { offered, tap, requests } = await open({ state: 35, checkMan: [me] }, { query: 'type=7' })
  expect(topPage.value!.title).toBe('维护单验收')
  expect(await offered()).toEqual(['维护完成', '维护失败', '取消订单'])
  expect(requests.map(({ line }) => line)).toContain('POST /dmp-flowable/api/dmpFlow/selectBillModel/7/20/7')
  await tap('维护完成')
  expect(requests).toContainEqual({
    line: 'POST /repair/api/maintenance/check',
    body: { id: 7, checkStatus: 1 },
  })
})

it('sends a refusal with its reason and the task that it settles, and loads the order afresh', async () => {
  const changed = vi.fn()
  const stop = bus.on('changed', changed)
  const page = await open({ state: 11 }, { isApprover: true })
  await page.tap('拒绝')
  await page.tap('确定')
  expect(page.requests.some(({ line }) => line.startsWith('PUT'))).toBe(false)
  await page.view.get('textarea').setValue('设备已报废')
  page.given['/queryInfo/7'] = { ...order, state: 12, comments: '设备已报废' }
  await page.tap('确定')
  expect(page.requests).toContainEqual({
    line: 'PUT /repair/api/repair/audit',
    body: { id: 7, taskId: 't1', approveStatus: 300, remark: '设备已报废' },
  })
  expect(feedback.toast?.text).toBe('已关闭该维修申请!')
  expect(await page.offered()).toEqual(['编辑'])
  expect(changed.mock.calls).toEqual([[{ type: 6, id: '7' }]])
  stop()
})

it.each([
  [{ hangFlag: 1, helpFlag: 1 }, '申请协助', '当前维修单有审批中的挂起审批，请于审批完成后申请'],
  [{ helpFlag: 1 }, '申请协助', '已提交协助申请'],
  [{ helpNum: 5 }, '申请协助', '协助人已达上限'],
  [{ helpFlag: 1 }, '申请挂起', '当前维修单有审批中的协助审批，请于审批完成后申请'],
  [{ repairEnable: 0 }, '维修转外', '设备非白名单设备，无法申请报修！'],
])('with %o, %s is answered by its obstacle', async (fields, name, obstacle) => {
  const { offered, tap, requests } = await open({ state: 31, ...mine, ...fields })
  await offered()
  await tap(name)
  expect(feedback.toast?.text).toBe(obstacle)
  expect(requests.some(({ line }) => line.startsWith('PUT'))).toBe(false)
})

it('lets the repairman ask to hang the order once his call for help has been answered on another phone', async () => {
  const { view, given, tap } = await open({ state: 31, ...mine, helpFlag: 1 })
  given['/queryInfo/7'] = { ...order, state: 31, ...mine, helpFlag: 0 }
  await tap('申请挂起')
  expect(view.find('textarea').exists()).toBe(true)
})

it('shows the order before it knows what the person may do, and keeps both when that can no longer be asked', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  const { view, offered, given, tap } = await open({ state: 11 }, { answers: { '/20/7': refusal } })
  expect(view.text()).toContain('数控车床')
  expect(await offered()).toEqual([])
  given['/20/7'] = { taskId: 't1', approveUser: [me] }
  await tap('无法确认您能否审批')
  expect(await offered()).toEqual(['同意', '拒绝'])
  given['/20/7'] = refusal
  bus.emit('notified', undefined)
  await settle()
  expect(await offered()).toEqual(['同意', '拒绝'])
})

it.each([
  [null, '维修单不存在或已删除'],
  [refusal, refusal.mesg],
])('says that there is no such order when the backend answers %o', async (answer, words) => {
  vi.spyOn(console, 'error').mockReturnValue()
  const { view } = await open({}, { answers: { '/queryInfo/7': answer } })
  expect(view.get('.empty-state').text()).toBe(words)
})

it('offers nothing on the strength of a role in an earlier state', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  const { offered, given } = await open({ state: 38, hangFlag: 1 }, { isApprover: true })
  given['/queryInfo/7'] = { ...order, state: 39 }
  given['/20/7'] = refusal
  bus.emit('notified', undefined)
  await settle()
  expect(await offered()).toEqual(['维修转外'])
})

it('asks again for what the inspections have found on the machine', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  const path = '/patrol/task/item/history/record/query/page'
  const { view, given, tap } = await open({ state: 13 }, { answers: { [path]: new TypeError('offline') } })
  given[path] = { records: [{ id: 1, part: '电气柜', annotation: '接线松动' }] }
  await tap('加载失败，点击重试')
  expect(view.text()).toContain('接线松动')
})
