import { enableAutoUnmount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { ApprovalFlowItem, PurchaseRequest } from '@/common/api'
import { startTestBackend } from '@/common/testBackend'
import { openTestPage } from '@/common/testPage'
import { navigateHelper } from '@/router'
import { useLoginStore } from '@/store/modules/loginStore'
import PurchaseDetail from './detail.vue'
import SureBill from './modules/sure-bill.vue'

enableAutoUnmount(afterEach)
beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const me = 9003
const settle = () => vi.advanceTimersByTimeAsync(1500)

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
  const requests = startTestBackend({ '/query/detail/7': detail, ...answers })
  useLoginStore().setLoginInfo({ userInfo: { userId: me, userName: '程若溪' } })
  const page = await openTestPage(PurchaseDetail, `${navigateHelper.purchaseOrderDetail}?id=7&tabKey=audit`)
  // The tab's own file loads in its own time.
  await vi.waitFor(() => expect(page.view.text()).toMatch(/合作供方/))
  await settle()
  return { ...page, requests }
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
  const running = record(1, 200, {
    auditVOS: [{ name: '程若溪', executed: true, taskId: 't7', userName: `4,${me}` }],
  })
  const { tap, requests } = await openApprovals(
    { version: 1, state: 8020, billTypeId: 27 },
    { '/audit/query/history/27/7': { records: [running] } },
  )
  await tap('同意')
  await settle()
  expect(requests.find(({ line }) => line.startsWith('PUT'))).toEqual({
    line: 'PUT /commodity/api/purchase/audit',
    body: expect.objectContaining({ id: 7, taskId: 't7', approveStatus: 400 }),
  })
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
  await settle()
  await view.get('.offers .card-frame').trigger('click')
  await tap('选择录入')
  await settle()
  expect(view.get('.offers').text()).toContain('已采纳')
})

it('bills every price by the same factor, rounded piece by piece', async () => {
  const requests = startTestBackend({
    '/list/online': [
      {
        orderId: 1,
        extOrderId: 'M1',
        channelId: 3,
        totalPrice: 19.99,
        commodities: [{ itemId: 5, commodityName: '压线钳', price: 19.99, purchaseNumber: 1 }],
      },
    ],
  })
  const spare = {
    id: 1,
    productName: '滤芯',
    productModel: 'L1',
    stockNum: 3,
    truePrice: '10.01',
    purchaseWay: 1,
  }
  const key = '/pages/admin/order/modules/sure-bill'
  const { tap, view } = await openTestPage(
    SureBill,
    `${key}?id=7&purchaseId=70&version=1`,
    {},
    {
      products: [{ deviceInfoId: 11 }],
      offlineProducts: [spare],
    },
  )
  await settle()
  for (let step = 0; step < 3; step++) await tap('增加')
  // 13.01 × 3 + 25.99
  expect(view.get('.sum-bar').text()).toContain('65.02')
  await tap('确认发送')
  await settle()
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
    ],
  })
})
