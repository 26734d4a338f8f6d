import { enableAutoUnmount, flushPromises } from '@vue/test-utils'
import { afterEach, expect, it, vi } from 'vitest'
import type { OutRepairView } from '@/common/service'
import { refusal, startTestBackend } from '@/common/testBackend'
import { openTestPage } from '@/common/testPage'
import { navigateHelper } from '@/router'
import { feedback } from '@/runtime'
import { useLoginStore } from '@/store/modules/loginStore'
import detail from './index.vue'
import { assetInfo, workRecords } from './modules/orderBlocks'
import { outRepairActions } from './modules/outRepairActions'
import { stateTip } from './modules/stateTip'

enableAutoUnmount(afterEach)
afterEach(() => void vi.useRealTimers())

const order = (fields: object) =>
  ({
    isFullRepair: false,
    isAfterSales: false,
    view: 'tamsel',
    quotationInfos: [],
    ...fields,
  }) as unknown as OutRepairView

const textOf = (fields: object) =>
  stateTip(order(fields))
    .map(part => (typeof part === 'string' ? part : `*${part.strong}*`))
    .join('')

it.each([
  ['nobody has offered yet', { state: 703 }, '您的维修需求已经推送给附近的维修师傅，请您耐心等待……'],
  [
    'the own team is asked',
    { state: 703, isFullRepair: true },
    '您的维修需求已经推送给企业的维修服务团队，请您耐心等待……',
  ],
  [
    'the maker pays',
    { state: 703, isAfterSales: true, quotationInfos: [{}] },
    /客户\*无需支付任何费用\*；.*由设备厂家支付$/s,
  ],
  [
    'a rectification is accepted by the customer',
    { state: 704, recExpEndTime: '2026-03-01', view: 'manufacturerTamsel' },
    '师傅已经完成整改服务，等待客户进行验收',
  ],
  [
    'a reason is text',
    { state: 718, hangInfo: { reason: '<b>等件</b>' } },
    '该维修订单已被挂起，挂起原因：<b>等件</b>',
  ],
  [
    'the platform has cancelled',
    { state: 716, serveRecord: { records: [{ state: 12 }] } },
    '平台已取消此服务订单',
  ],
])('says what a state means: %s', (_, fields, tip) => {
  if (typeof tip === 'string') expect(textOf(fields)).toBe(tip)
  else expect(textOf(fields)).toMatch(tip)
})

const shown = (rows: { title?: string; content?: unknown; show?: unknown }[]) =>
  rows.filter(row => !('show' in row) || row.show).map(({ title, content }) => [title, content])

it('tells of the work what there is, pictures before videos', () => {
  const files = [
    { archiveType: 'mp4', viewPath: 'a.mp4' },
    { archiveType: 'picture', viewPath: 'b.png' },
  ]
  const [repair, ...others] = workRecords(
    order({
      repairRecords: [{ picFiles: [{ viewPath: 'a.png' }], files, checkStatus: 2, remark: '仍有异响' }],
    }),
  )
  expect(others).toEqual([])
  expect(shown(repair!.rows)).toEqual([
    [undefined, [{ viewPath: 'a.png' }, files[1]]],
    [undefined, [files[0]]],
    ['验收结果', '不通过'],
    ['未通过原因', '仍有异响'],
  ])
  expect(shown(workRecords(order({ repExpEndTime: '明天' }))[0]!.rows)).toEqual([['预估完成时间', '明天']])
})

it('describes an installation by its kind, and a device without a maker by itself', () => {
  const titles = shown(
    assetInfo(order({ subType: 2, deviceInfo: { mftrAssetId: -1, repairTypes: ['主轴'] } })),
  )
  expect(titles).toContainEqual(['故障类别', '设备安装调试'])
  expect(titles.map(([title]) => title)).not.toContain('制造厂商')
})

it('accepts the work when the transfer has arrived since the order came on screen', async () => {
  const requests = startTestBackend({ '/billInfo/7': { state: 2 } })
  const { tamsel } = outRepairActions({
    askCheck: async () => ({}),
    cancel: async () => undefined,
    reviewTransfer: () => {},
  })
  const accept = tamsel.find(({ title }) => title === '验收通过')!
  await accept.run(order({ id: 1, billInfos: { base: { id: 7, state: 4 } } }), '')
  expect(requests.at(-1)).toMatchObject({
    line: 'PUT /out-repair/api/company/outRepairOrder/check',
    body: { id: 1, checkStatus: 1 },
  })
})

it('cancels an order, also for somebody who closes the popup meanwhile, and not for who turns back', async () => {
  const platformOrder = { id: 4, orderId: 4, state: 705, isFullRepair: false, quotationInfos: [] }
  const requests = startTestBackend({ '/company/outRepairOrder/queryOrderInfo/4': platformOrder })
  const sent = () => requests.filter(({ line }) => line.endsWith('/repairOrder/cancel'))
  const { view, tap } = await openTestPage(detail, `${navigateHelper.outRepairDetail}?id=4`)
  await vi.waitFor(() => expect(view.text()).toContain('申请取消'))
  const turnBack = () =>
    view
      .findAll('button')
      .find(button => button.text() === '取消')!
      .trigger('click')
  await tap('申请取消')
  await tap('问题已经解决了')
  await turnBack()
  await flushPromises()
  expect(feedback.toast?.text).not.toBe('操作成功')
  expect(sent()).toEqual([])

  await tap('申请取消')
  void tap('确定')
  await turnBack()
  await vi.waitFor(() => expect(feedback.toast?.text).toBe('操作成功'))
  expect(sent()).toHaveLength(1)
})

it('takes an offer only for the price that the person has agreed to', async () => {
  const offered = (totalPrice: number) => ({
    id: 4,
    state: 703,
    quotationInfos: [{ id: 41, state: 1, totalPrice, repairerCardVO: { realName: '顾明川' } }],
  })
  const given: Record<string, unknown> = { '/company/outRepairOrder/queryOrderInfo/4': offered(800) }
  const requests = startTestBackend(given)
  const sent = () => requests.filter(({ line }) => line.includes('/assign/postPay/41'))
  const { view, tap } = await openTestPage(detail, `${navigateHelper.outRepairDetail}?id=4`)
  await vi.waitFor(() => expect(view.text()).toContain('指 派'))
  await tap('指 派')
  expect(feedback.modals[0]!.title).toBe('顾明川 ￥800.00')
  // They talk on the phone before he agrees.
  given['/company/outRepairOrder/queryOrderInfo/4'] = offered(950)
  feedback.modals[0]!.answer({ confirm: true, value: '' })
  await vi.waitFor(() => expect(feedback.modals[0]?.title).toBe('顾明川 ￥950.00'))
  expect(sent()).toEqual([])
  feedback.modals[0]!.answer({ confirm: true, value: '' })
  await vi.waitFor(() => expect(sent()).toHaveLength(1))
})

it('shows an operator his side of an order, and takes away a decision that a colleague has made first', async () => {
  const handover = { id: 4, orderId: 4, state: 707, transferFlag: 1, transferReason: '路程太远' }
  const given: Record<string, unknown> = {
    '/back/outRepairOrder/queryOrderInfo/4': handover,
    '/transfer/refuse': refusal,
  }
  startTestBackend(given)
  const login = useLoginStore()
  login.setAppLoginType('admin')
  login.setBtnPermission({ 457: { id: 457 } })
  const { view, tap } = await openTestPage(detail, `${navigateHelper.outRepairDetail}?id=4`)
  await vi.waitFor(() => expect(view.text()).toContain('审核转单'))
  await tap('审核转单')
  await view.findAll('[role=radio]')[1]!.trigger('click')
  await view.get('textarea').setValue('没有别人了')
  given['/back/outRepairOrder/queryOrderInfo/4'] = { ...handover, transferFlag: 0 }
  await tap('确定')
  await vi.waitFor(() => expect(view.text()).not.toContain('审核转单'))
  expect(view.find('textarea').exists() && view.get('textarea').isVisible()).toBe(false)
})

it('asks once a minute for an order whose time is over, until the backend has moved it on', async () => {
  vi.useFakeTimers({ now: new Date('2026-05-06T10:00:00') })
  const unanswered = { id: 4, orderId: 4, state: 703, customerInfo: { createdTime: '2026-05-04 10:01:30' } }
  const given: Record<string, unknown> = { '/company/outRepairOrder/queryOrderInfo/4': unanswered }
  const requests = startTestBackend(given)
  const asked = () => requests.filter(({ line }) => line.includes('/queryOrderInfo/')).length
  const { view } = await openTestPage(detail, `${navigateHelper.outRepairDetail}?id=4`)
  await vi.advanceTimersByTimeAsync(85_000)
  expect([view.text().includes('1分钟后未接单'), asked()]).toEqual([true, 1])
  await vi.advanceTimersByTimeAsync(130_000)
  expect(asked()).toBe(4)
  given['/company/outRepairOrder/queryOrderInfo/4'] = { ...unanswered, state: 716 }
  await vi.advanceTimersByTimeAsync(600_000)
  expect([view.text().includes('后未接单'), asked()]).toEqual([false, 5])
})
