import { enableAutoUnmount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { watch } from 'vue'
import type { ApprovalFlowItem, PurchaseRequest } from '@/common/api'
import { refusal, startTestBackend } from '@/common/testBackend'
import { openTestPage, settle } from '@/common/testPage'
import SpareTypeSelect from '@/components/purchase/SpareTypeSelect.vue'
import { navigateHelper } from '@/router'
import { feedback, runHooks, topPage } from '@/runtime'
import { isIgnoringTaps } from '@/runtime/ignoreTaps'
import { useLoginStore } from '@/store/modules/loginStore'
import PurchaseDetail from './detail.vue'
// The page loads its tabs when they are opened: no test should have to wait for that.
import './modules/ApprovalList.vue'
import './modules/SpareInfo.vue'
import './modules/SureForm.vue'
import SureBill from './modules/sure-bill.vue'

enableAutoUnmount(afterEach)
beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const me = 9003

const record = (auditType: number, approveStatus: number, fields = {}): Partial<ApprovalFlowItem> => ({
  insId: auditType,
  auditType,
  approveStatus,
  createdName: '程若溪',
  auditVOS: [{ name: '程若溪', executed: true, taskId: 't7', approvedUsers: `${me}`, taskInstances: [] }],
  ...fields,
})

async function openApprovals(purchase: Partial<PurchaseRequest>, answers = {}) {
  const detail = { id: 7, purchaseId: 70, version: 2, products: [], notify: [me], ...purchase }
  const given: Record<string, unknown> = { '/query/detail/7': detail, ...answers }
  const requests = startTestBackend(given)
  useLoginStore().setLoginInfo({ userInfo: { userId: me, userName: '程若溪' } })
  const page = await openTestPage(PurchaseDetail, `${navigateHelper.purchaseOrderDetail}?id=7&tabKey=audit`)
  await vi.waitFor(() => expect(page.view.text()).toMatch(/合作供方/))
  await settle()
  return { ...page, given, requests }
}

const refused = record(1, 300)
it.each<[name: string, purchase: Partial<PurchaseRequest>, offered: string[]]>([
  [
    'what the mall has delivered to nobody yet',
    { state: 8020, purchaseFrom: 2, auditState: 0 },
    ['提交请购审批', '取消采购'],
  ],
  ['a paid bill whose approval was refused', { state: 8090, purchaseFrom: 3 }, ['提交请购审批']],
  ['a refused request that is priced again elsewhere', { state: 8090, purchaseFrom: 1 }, []],
  [
    'the seal for a supplier who is paid by himself',
    { state: 8020, purchaseFrom: 1, auditState: 20, paymentType: 2 },
    ['提交用印审批'],
  ],
  [
    'the seal once more, not the request that has passed',
    {
      state: 8090,
      purchaseFrom: 3,
      auditState: 20,
      paymentType: 2,
      auditRecords: [record(1, 400) as ApprovalFlowItem],
    },
    ['提交用印审批'],
  ],
  ['no seal for a partner', { state: 8020, purchaseFrom: 1, auditState: 20, paymentType: 1 }, []],
  [
    'the payment, again after a refusal',
    { state: 8060, purchaseFrom: 1, financeAuditState: 50, paymentType: 2 },
    ['提交付款审批'],
  ],
  [
    'the write-off',
    { state: 8040, purchaseFrom: 1, financeAuditState: 20, paymentType: 2 },
    ['提交核销审批'],
  ],
  [
    'nothing to others',
    { state: 8040, purchaseFrom: 1, financeAuditState: 20, paymentType: 2, notify: [4] },
    [],
  ],
])('offers to submit %s', async (_, purchase, offered) => {
  const { view } = await openApprovals({ auditRecords: [refused as ApprovalFlowItem], ...purchase })
  const bar = view.findAll('.bottom-button .button').map(button => button.text())
  expect(bar.toReversed()).toEqual(offered)
})

it('settles the task of the approval that is shown, in the old flow, too', async () => {
  // Its records may come without ids.
  const insId = undefined
  const running = record(1, 200, {
    insId,
    auditVOS: [{ name: '程若溪', executed: true, taskId: 't7', userName: `4,${me}` }],
  })
  const { tap, requests } = await openApprovals(
    { version: 1, state: 8020, billTypeId: 27 },
    { '/audit/query/history/27/7': { records: [{ ...refused, insId }, running] } },
  )
  await tap('同意')
  expect(requests.find(({ line }) => line.startsWith('PUT'))).toEqual({
    line: 'PUT /commodity/api/purchase/audit',
    body: expect.objectContaining({ id: 7, taskId: 't7', approveStatus: 400 }),
  })
})

it('keeps what an approver has written while he looks at the other tabs', async () => {
  const { view, tap } = await openApprovals({
    state: 8020,
    purchaseFrom: 1,
    auditRecords: [record(1, 200) as ApprovalFlowItem],
  })
  await view.get('textarea').setValue('数量偏多')
  await tap('备件需求')
  await vi.waitFor(() => expect(view.find('textarea').exists()).toBe(false))
  await tap('审批')
  await vi.waitFor(() => expect(view.get('textarea').element.value).toBe('数量偏多'))
})

it('sends no words about a settled step with the next one, though its answer got lost', async () => {
  const purchase = { state: 8020, purchaseFrom: 1, auditRecords: [record(1, 200) as ApprovalFlowItem] }
  const { view, given, tap } = await openApprovals(purchase, {
    '/auditNew': new TypeError('Failed to fetch'),
  })
  await view.get('textarea').setValue('数量偏多')
  const [step] = purchase.auditRecords[0]!.auditVOS!
  const next = record(1, 200, { auditVOS: [{ ...step, taskId: 't8' }] })
  given['/query/detail/7'] = { id: 7, purchaseId: 70, version: 2, ...purchase, auditRecords: [next] }
  await tap('同意')
  expect(view.get('textarea').element.value).toBe('')
})

it('says that the orders in the mall are unknown, and lets nobody tap beside the tabs as they come', async () => {
  const { view, given, tap } = await openApprovals(
    { state: 8040, purchaseFrom: 2, auditRecords: [refused as ApprovalFlowItem] },
    { '/list/online': new TypeError('Failed to fetch') },
  )
  expect(view.find('[role=tablist]').text()).not.toContain('线上订单')
  given['/list/online'] = [{ orderId: 1, orderNum: 'SC1', extOrderId: 'M1', channelId: 3, totalPrice: 5 }]
  const shield = vi.fn()
  watch(isIgnoringTaps, shield, { flush: 'sync' })
  await tap('加载失败，点击重试')
  expect(view.find('[role=tablist]').text()).toContain('线上订单')
  expect(shield).toHaveBeenCalled()
  expect(view.text()).not.toContain('加载失败')
})

it.each([
  ['shows the price that a customer has paid, whatever was typed before', { payTime: '2026-03-01' }, false],
  ['lets the price be typed that nobody has paid', null, true],
])('%s', async (_, bill, canPrice) => {
  const line = { id: 1, productName: '滤芯', productModel: 'L1', stockNum: 2, purchaseWay: 1, truePrice: 20 }
  const { view, tap } = await openApprovals(
    { state: 8090, purchaseFrom: 3, products: [line], auditRecords: [refused as ApprovalFlowItem] },
    { '/accountBill/query/70': bill },
  )
  await tap('备件需求')
  await vi.waitFor(() => expect(view.text()).toContain('滤芯'))
  expect(view.find('[placeholder=请填写含税单价]').exists()).toBe(canPrice)
  expect(view.text().includes('含税单价：￥20.00')).toBe(!canPrice)
  expect(view.text().includes('发送账单')).toBe(canPrice)
})

it('leaves a price as it is being typed, and rounds none but that for whoever sends it', async () => {
  const line = { id: 1, productName: '滤芯', productModel: 'L1', stockNum: 25, purchaseWay: 1, truePrice: 20 }
  const offer = { ...line, id: 2, productName: '垫片', stockNum: 2000, truePrice: 0.1249, quotationId: 5 }
  const purchase = { state: 8090, purchaseFrom: 1, totalTruePrice: 500, products: [line, offer] }
  const { view, tap, given, requests } = await openApprovals(purchase, {
    '/query/page/details': { records: [] },
    '/query/model/nodes': { auditVOS: [{ name: '程若溪', taskInstances: [] }] },
  })
  await tap('备件需求')
  await vi.waitFor(() => expect(view.text()).toContain('滤芯'))
  // Nobody asks any more what was refused.
  expect(view.text()).not.toContain('合计金额')
  const field = () => view.get<HTMLInputElement>('[placeholder=请填写含税单价]').element.value
  await view.get('[placeholder=请填写含税单价]').setValue('0.335')
  // A look at another app, and the purchase is overdue by some seconds more.
  Object.assign(given['/query/detail/7']!, { overdueTime: 9 })
  runHooks(topPage.value, 'show')
  await settle()
  expect(field()).toBe('0.335')
  await tap('提交请购审批')
  await tap('确认提交')
  expect(requests.find(({ line: sent }) => sent.endsWith('/putAuditNew'))?.body).toMatchObject({
    products: [
      { truePrice: 0.34, totalPrice: 8.5 },
      { truePrice: 0.1249, totalPrice: 249.8 },
    ],
  })
})

it.each([
  ['keeps how a supplier outside the mall is paid', 1, '2'],
  ['settles by the month what the mall delivers', 2, '1'],
])('%s when a refused purchase is submitted again', async (_, purchaseWay, paymentType) => {
  const line = { id: 1, productName: '滤芯', productModel: 'L1', stockNum: 2, purchaseWay, truePrice: 20 }
  const { view, tap, requests } = await openApprovals(
    {
      state: 8090,
      purchaseFrom: 1,
      paymentType: 2,
      products: [line],
      auditRecords: [refused as ApprovalFlowItem],
    },
    {
      '/query/page/details': { records: [] },
      '/query/model/nodes': { auditVOS: [{ name: '程若溪', taskInstances: [] }] },
    },
  )
  await tap('备件需求')
  await vi.waitFor(() => expect(view.text()).toContain('滤芯'))
  await tap('提交请购审批')
  await tap('确认提交')
  expect(requests.find(({ line }) => line.endsWith('/putAuditNew'))?.body).toMatchObject({ paymentType })
})

it.each([
  ['提交用印审批', { auditRecords: [record(1, 400)] }],
  ['撤回', { auditRecords: [record(1, 400), record(2, 200)], putAuditUserId: me }],
])('does no %s for an approval that has passed meanwhile', async (action, fields) => {
  const purchase = { state: 8020, purchaseFrom: 1, auditState: 20, paymentType: 2, ...fields }
  const { view, given, tap } = await openApprovals(purchase as Partial<PurchaseRequest>, {
    '/query/model/nodes': { auditVOS: [{ name: '程若溪', taskInstances: [] }] },
  })
  given['/query/detail/7'] = {
    ...(given['/query/detail/7'] as object),
    state: 8040,
    auditState: 40,
    auditRecords: [record(1, 400), record(2, 400), record(3, 200, { auditVOS: [] })],
  }
  await tap(action)
  expect(feedback.toast?.text).toBe('该单据已处理')
  expect(view.text()).not.toMatch(/确认提交|确认撤回/)
})

it('tracks one parcel after the other, also while the page still looks at the purchase again', async () => {
  const products = [1, 2].map(id => ({ id, productName: `滤芯${id}`, stockNum: 1, purchaseWay: 1 }))
  const purchase = { state: 8040, purchaseFrom: 1, auditRecords: [record(1, 400)], products }
  const { view, tap, given, requests } = await openApprovals(purchase as Partial<PurchaseRequest>)
  await tap('备件需求')
  await vi.waitFor(() => expect(view.text()).toContain('滤芯2'))
  const found = given['/query/detail/7']
  for (const index of [0, 1]) {
    given['/query/detail/7'] = found
    let answer = () => {}
    given['/purchase/track'] = new Promise<void>(resolve => (answer = resolve))
    await view.findAll('[placeholder=请输入物流公司及单号]')[index]!.setValue(`SF${index}`)
    const buttons = view.findAll('button').filter(button => button.text() === '提交跟踪')
    await buttons[index]!.trigger('click')
    await settle()
    given['/query/detail/7'] = new Promise(() => {})
    answer()
    await settle()
  }
  const sent = requests.filter(({ line }) => line.endsWith('/purchase/track')).map(({ body }) => body)
  expect(sent).toMatchObject([
    { products: [{ id: 1, transportOrder: 'SF0' }] },
    { products: [{ id: 2, transportOrder: 'SF1' }] },
  ])
})

it('keeps the parcel number that is corrected while the purchase loads afresh', async () => {
  const line = { id: 1, productName: '滤芯', stockNum: 1, purchaseWay: 1 }
  const purchase = { state: 8040, purchaseFrom: 1, auditRecords: [record(1, 400)], products: [line] }
  const { view, tap, given } = await openApprovals(purchase as Partial<PurchaseRequest>)
  await tap('备件需求')
  const number = () => view.get<HTMLInputElement>('[placeholder=请输入物流公司及单号]')
  await vi.waitFor(number)
  await number().setValue('SF1')
  const found = given['/query/detail/7'] as object
  let load = () => {}
  Object.defineProperty(given, '/purchase/track', {
    enumerable: true,
    get() {
      const tracked = { ...found, products: [{ ...line, transportOrder: 'SF1' }] }
      given['/query/detail/7'] = new Promise<object>(resolve => (load = () => resolve(tracked)))
      return undefined
    },
  })
  await tap('提交跟踪')
  await number().setValue('SF7')
  load()
  await settle()
  expect(number().element.value).toBe('SF7')
})

it('shows an offer as adopted when only the answer got lost', async () => {
  const offer = { quotationId: 5, supplierName: '恒沛', price: 20, state: 2002 }
  const line = { id: 1, deviceInfoId: 11, productName: '滤芯', stockNum: 1, quotationNum: 1 }
  startTestBackend({
    '/query/detail/7': { id: 7, purchaseId: 70, version: 2, state: 8010, notify: [me], products: [line] },
    get '/query/quotations'() {
      return [{ ...offer }]
    },
    get '/saveBatch'() {
      offer.state = 2003
      return new TypeError('Failed to fetch')
    },
  })
  useLoginStore().setLoginInfo({ userInfo: { userId: me } })
  const { view, tap } = await openTestPage(PurchaseDetail, `${navigateHelper.purchaseOrderDetail}?id=7`)
  await vi.waitFor(() => expect(view.text()).toContain('查看报价'))
  await tap('查看报价')
  await view.get('.offers .card-frame').trigger('click')
  await tap('选择录入')
  expect(view.get('.offers').text()).toContain('已采纳')
})

const billPage = '/pages/admin/order/modules/sure-bill?id=7&purchaseId=70'
const filter = {
  id: 1,
  productName: '滤芯',
  productModel: 'L1',
  stockNum: 3,
  truePrice: '10.01',
  purchaseWay: 1,
}
const openBill = (version = 1) =>
  openTestPage(
    SureBill,
    `${billPage}&version=${version}`,
    {},
    { products: [{ deviceInfoId: 11 }], offlineProducts: [filter] },
  )

it('sends no sum that was not on the bar when the finger came down', async () => {
  const answers: Record<string, unknown> = {
    '/list/online': [{ orderId: 1, extOrderId: 'M1', channelId: 3, totalPrice: 5 }],
  }
  const requests = startTestBackend(answers)
  const { tap, view } = await openBill()
  await settle()
  const sent = () => requests.find(({ line }) => line.endsWith('/sendAccountBill'))?.body
  const bar = view.get('.bottom-button')
  const tapBar = async () => {
    await bar.trigger('pointerdown')
    await field.trigger('blur')
    await tap('确认发送')
  }
  const field = view.get<HTMLInputElement>('[role=spinbutton]')
  // Too little: the field corrects it as soon as it is left.
  await field.setValue('0.5')
  await tapBar()
  expect(bar.text()).toContain('31.53')
  expect(sent()).toBeUndefined()
  // The supplier cancels.
  answers['/list/online'] = []
  await tapBar()
  expect(bar.text()).toContain('27.03')
  expect(sent()).toBeUndefined()
  await tapBar()
  expect(sent()).toMatchObject({ totalTruePrice: '27.03' })
})

it('keeps the sheet of a bill open when the backend refuses it', async () => {
  const answers: Record<string, unknown> = { '/sendAccountBill': refusal }
  const requests = startTestBackend(answers)
  const { tap, isOpen } = await openBill(2)
  await settle()
  await tap('确认发送')
  await tap('非合作供方付款')
  // Nobody knows whether the mall still delivers.
  answers['/list/online'] = refusal
  await tap('确认提交')
  expect(requests.some(({ line }) => line.endsWith('/sendAccountBill'))).toBe(false)
  delete answers['/list/online']
  await tap('确认提交')
  delete answers['/sendAccountBill']
  await tap('确认提交')
  expect(requests.at(-1)!.body).toMatchObject({ paymentType: '2', ccUserIds: [], totalTruePrice: '30.03' })
  expect(isOpen()).toBe(false)
})

it('bills every price by the same factor, rounded piece by piece', async () => {
  const requests = startTestBackend({
    '/list/online': [
      {
        orderId: 1,
        extOrderId: 'M1',
        channelId: 3,
        totalPrice: 19.99,
        commodities: [
          { itemId: 5, commodityName: '压线钳', price: 19.99, purchaseNumber: 1 },
          { itemId: 6, commodityName: '垫片', price: 0.004, purchaseNumber: 1000 },
        ],
      },
      // What the supplier has cancelled.
      { orderId: 2, extOrderId: 'M0', channelId: 3, status: 3, totalPrice: 19.99 },
    ],
  })
  const { tap, view } = await openBill()
  await settle()
  for (let step = 0; step < 3; step++) await tap('增加')
  // 13.01 × 3 + 25.99
  expect(view.get('.sum-bar').text()).toContain('65.02')
  await tap('确认发送')
  expect(requests.find(({ line }) => line.endsWith('/sendAccountBill'))?.body).toMatchObject({
    totalPrice: '50.02',
    totalTruePrice: '65.02',
    products: [{ deviceInfoId: 11 }],
    items: [
      {
        commodityName: '滤芯',
        purchaseNumber: 3,
        modelType: 'L1',
        purchaseWay: 1,
        price: 10.01,
        truePrice: 13.01,
      },
      { itemId: 5, purchaseWay: 2, extOrderId: 'M1', truePrice: '25.99' },
      { itemId: 6, truePrice: '0.0052' },
    ],
  })
})

it('confirms what the operator has changed and estimated, and leaves the rest of a spare alone', async () => {
  const asked = { productName: '轴承', productModel: '6205', stockNum: 4, picFiles: [] }
  const requests = startTestBackend({
    '/query/detail/7': {
      id: 7,
      purchaseId: 70,
      state: 8000,
      confirmUser: [me],
      products: [{ id: 71, ...asked, brand: '昆岭', fromProductId: 5, state: 8000 }],
    },
    '/destination/query/list': [{ destinationId: 3, name: '园区', isDefault: 1 }],
  })
  useLoginStore().setLoginInfo({ userInfo: { userId: me } })
  const { view, tap } = await openTestPage(PurchaseDetail, `${navigateHelper.purchaseOrderDetail}?id=7`)
  const fill = (placeholder: string, text: string) =>
    view.get(`[placeholder="${placeholder}"]`).setValue(text)
  for (const choice of ['通过', '紧急'])
    await view
      .findAll('.van-radio')
      .find(radio => radio.text() === choice)!
      .trigger('click')
  await tap('修改')
  await fill('请输入数量', '2')
  await tap('保存')
  view.getComponent(SpareTypeSelect).vm.$emit('update:modelValue', 40)
  view.getComponent(SpareTypeSelect).vm.$emit('update:name', '轴承-球轴承')
  await fill('请输入预估单价', '18.499')
  await fill('请输入建议渠道或链接', '原厂')
  await tap('采购单确认')

  expect(requests.find(({ line }) => line.startsWith('POST') && line.endsWith('/confirm'))?.body).toEqual({
    id: 7,
    state: '1',
    urgency: '2',
    remarks: '',
    destinationId: 3,
    products: [
      {
        id: 71,
        ...asked,
        stockNum: 2,
        deviceTypeId: 40,
        deviceTypeName: '轴承-球轴承',
        price: '18.50',
        suggestion: '原厂',
      },
    ],
  })
})
