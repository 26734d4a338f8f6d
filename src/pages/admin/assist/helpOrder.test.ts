import { enableAutoUnmount } from '@vue/test-utils'
import { afterEach, expect, it, vi } from 'vitest'
import { bus } from '@/common/bus'
import { refusal, startTestBackend } from '@/common/testBackend'
import { openTestPage } from '@/common/testPage'
import { navigateHelper } from '@/router'
import { getPages, navigateBack, navigateTo } from '@/runtime'
import { useLoginStore } from '@/store/modules/loginStore'
import detail from './detail.vue'
import list from './index.vue'
// The tabs load when they are opened, which takes a while the first time.
import './modules/ApprovalForm.vue'
import './modules/AssistInfo.vue'

enableAutoUnmount(afterEach)

const me = 9003

/** An approval that waits for one person. That it runs, only the order says. */
const waitingFor = (userId: number) => ({
  approveStatus: 100,
  createdName: '程若溪',
  createdTime: '2026-03-01 08:00:00',
  auditVOS: [
    {
      name: '纪北辰',
      approvedUserName: '纪北辰',
      executed: true,
      taskId: 't1',
      auditTime: '2026-03-02',
      approved: true,
    },
    { name: '苗安然', executed: true, taskId: 't2', userName: `${userId}` },
  ],
})

async function open(answers: Record<string, unknown>, tabkey = 'audit') {
  const given: Record<string, unknown> = {
    '/query/info/7': { orderHelpId: 7, state: 803, billTypeId: 36, supplyUserName: '樊景澄' },
    '/query/handle/info/7': { money: 120000, supplierName: '恒沛工业服务有限公司' },
    '/audit/query/list/36/7': waitingFor(me),
    '/audit/query/history/36/7': { records: [waitingFor(me)] },
    ...answers,
  }
  startTestBackend(given)
  useLoginStore().setLoginInfo({ userInfo: { userId: me } })
  const { view, tap } = await openTestPage(
    detail,
    navigateHelper.router(navigateHelper.adminAssistDetail, { id: 7, tabkey }),
  )
  const finds = (text: string) => vi.waitFor(() => expect(view.text()).toContain(text))
  return { view, given, tap, finds }
}

it('asks the next approver as soon as it is his turn, and names who has begun', async () => {
  const { view, given, finds } = await open({ '/audit/query/list/36/7': waitingFor(1) })
  await finds('程若溪2026-03-01 08:00:00已发起')
  expect(view.text()).not.toContain('确认审批')
  given['/audit/query/list/36/7'] = waitingFor(me)
  bus.emit('notified', undefined)
  await finds('确认审批')
})

it('lets an approver decide while the earlier approvals can not be loaded', async () => {
  const { given, tap, finds } = await open({ '/audit/query/history/36/7': new TypeError('Failed to fetch') })
  await finds('确认审批')
  await finds('加载失败')
  given['/audit/query/history/36/7'] = { records: [waitingFor(me), { createdName: '乔以安', auditVOS: [] }] }
  await tap('重新加载')
  await finds('乔以安')
})

it('shows an operator the repair as an operator sees it', async () => {
  const { tap } = await open({ '/query/info/7': { orderHelpId: 7, state: 804, id: 57, repNumber: 'WW57' } })
  await tap('WW57')
  expect(getPages().at(-1)).toMatchObject({
    path: navigateHelper.outRepairDetail,
    query: { id: '57', sourceSystem: 'admin' },
  })
})

it('says that what was done could not be loaded, where somebody would write or decide on it', async () => {
  const { view, given, tap, finds } = await open({ '/query/handle/info/7': refusal }, 'online-info')
  await finds('加载失败')
  expect(view.text()).not.toContain('协助处理')
  given['/query/handle/info/7'] = { money: 120000 }
  await tap('重新加载')
  await finds('1200.00')
})

it('shows where the order stands when a colleague has confirmed it first', async () => {
  const { view, given, tap, finds } = await open(
    { '/query/info/7': { orderHelpId: 7, state: 801, assistantConfirms: [me] }, '/update/refuse': refusal },
    '',
  )
  await finds('协助确认')
  await view.findAll('[role=radio]')[1]!.trigger('click')
  await view.get('input[placeholder=请输入拒绝原因]').setValue('人手不足')
  given['/query/info/7'] = { orderHelpId: 7, state: 802 }
  await tap('协助确认')
  await finds('待处理')
})

it('lists all orders about a repair, and as many as before when the operator comes back', async () => {
  class ImmediateObserver {
    constructor(private tell: (entries: object[]) => void) {}
    observe = () => this.tell([{ isIntersecting: true }])
    disconnect() {}
  }
  vi.stubGlobal('IntersectionObserver', ImmediateObserver)
  const orders = Array.from({ length: 12 }, (_, index) => ({
    id: 8001,
    orderHelpId: index,
    helpNumber: `XZ${index}`,
  }))
  const requests = startTestBackend({
    '/query/page/1/10': { current: 1, records: orders.slice(0, 10) },
    '/query/page/2/10': { current: 2, records: orders.slice(10) },
    '/query/page/1/20': { current: 1, records: orders },
  })
  const { view } = await openTestPage(list, navigateHelper.adminAssistList)
  const showsAll = () => vi.waitFor(() => expect(view.findAll('.item')).toHaveLength(12))
  await showsAll()
  navigateTo(navigateHelper.feedback)
  navigateBack()
  await vi.waitFor(() => expect(requests).toHaveLength(3))
  await showsAll()
})
