import { enableAutoUnmount, flushPromises } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { AdminApproval } from '@/common/api'
import { lastQuery, startTestBackend } from '@/common/testBackend'
import { openTestPage } from '@/common/testPage'
import { navigateHelper } from '@/router'
import { topPage } from '@/runtime'
import approve from './index.vue'

enableAutoUnmount(afterEach)
beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

async function open(approvals: Partial<AdminApproval>[] = []) {
  const requests = startTestBackend({
    '/list/query/page/scope': { records: approvals, current: 1, pages: 1, total: approvals.length || 3 },
    '/statistic/scope': {
      toDoListAll: 12,
      toDoListPurchase: 5,
      toDoListStock: 7,
      toDoListRepairAssistant: 0,
    },
  })
  const { view, tap } = await openTestPage(approve, navigateHelper.adminApprove)
  return {
    view,
    tap,
    /** What the list was asked for last. */
    query: () => lastQuery(requests, '/page/scope'),
  }
}

it.each([
  [
    16,
    1,
    { subBillType: 2, auditPrice: 80, totalTruePrice: 90 },
    '备件采购-用印审批',
    { 审批金额: '￥80.00（线下采购）' },
  ],
  [
    16,
    1,
    { subBillType: 1, auditPrice: 80, totalTruePrice: 90 },
    '备件采购-请购审批',
    { 审批金额: '￥80.00' },
  ],
  [29, 9, { auditPrice: 80, totalTruePrice: 90 }, '备件采购收货', { 合计金额: '￥90.00' }],
  [22, 10, { userName: '栾承志' }, '备件出库', { 领用人: '栾承志', 领用原因: '-' }],
  [24, 1, { totalPrice: 250 }, '平台协助审批', { 金额: '￥2.50' }],
  [30, 1, {}, '平台协助审批', {}],
  [24, 5, { repUserName: '鲁定波' }, '转单审核', { 申请人: '鲁定波' }],
  [23, 1, undefined, '入库审批', { 申请人: '-' }],
])('shows kind %i in state %i with %j', async (typeId, state, extJson, title, expected) => {
  const { view } = await open([{ toDoListId: 1, typeId, state, extJson }])
  expect(view.get('.card-frame h3').text()).toBe(title)
  const labels = view.findAll('dt').map(label => label.text().slice(0, -1))
  const shown = Object.fromEntries(view.findAll('dd').map((value, index) => [labels[index], value.text()]))
  expect(shown).toMatchObject(expected)
  for (const amount of ['合计金额', '审批金额', '金额']) expect(amount in shown).toBe(amount in expected)
})

it('opens an order that is to hang by the id of its to-do', async () => {
  const { view } = await open([
    { toDoListId: 1, toDoId: 8, typeId: 35, state: 1, extJson: { id: 9, state: 707 } },
  ])
  await view.get('.card-frame').trigger('click')
  await flushPromises()
  expect(topPage.value).toMatchObject({
    entry: { name: 'outRepairDetail' },
    query: { id: '8', state: '707', sourceSystem: 'admin' },
  })
})

it('keeps the filters of each tab, and counts only what waits', async () => {
  const { view, tap, query } = await open()
  const tabs = () => view.findAll('.small [role=tab]').map(tab => tab.text())
  // The open category counts what the search has left.
  expect(tabs()).toEqual(['全部(3)', '采购(5)', '出入库(7)', '维修'])
  await view.get('input').setValue('樊景澄')
  await view.get('input').trigger('keypress', { keyCode: 13 })
  await tap('出入库')
  expect(query()).toMatchObject({ createdBy: '樊景澄', typeIds: '22,23', handleState: '2', sort: '1' })

  await tap('我处理的')
  expect(tabs()).toEqual(['全部', '采购', '出入库', '维修'])
  expect(query()).toMatchObject({ createdBy: '', handleState: '3' })
  await tap('排序')
  await tap('待办审批')
  expect(query()).toMatchObject({ createdBy: '樊景澄', typeIds: '22,23', handleState: '2', sort: '0' })
})
