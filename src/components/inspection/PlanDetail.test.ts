import { enableAutoUnmount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { h } from 'vue'
import { startTestBackend } from '@/common/testBackend'
import { openTestPage, settle } from '@/common/testPage'
import { navigateHelper } from '@/router'
import { feedback, topPage } from '@/runtime'
import { useLoginStore } from '@/store/modules/loginStore'
import type { InspectionType } from './families'
import PlanDetail from './PlanDetail.vue'

enableAutoUnmount(afterEach)
beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const me = 9
const names = { 3: 'checkDetail', 4: 'patrolDetail', 5: 'preserveDetail' } as const
const device = { useOrganId: 20, deviceName: '冲床', assetNumber: 'A-1' }
const groups = [{ planGroupId: 5, planId: 70, planGroupName: '班前', itemSum: 3 }]

interface Given {
  type?: InspectionType
  state?: number
  query?: string
  approver?: boolean
  items?: object[]
  answers?: object
}

async function open({ type = 3, state = 13, query = '', approver = false, items = [], answers }: Given) {
  const plan = { id: 7, planId: 70, planName: '日检', membType: 0, planGroups: groups }
  const people = approver ? [me] : []
  const given: Record<string, unknown> = {
    '/detail/7': { ...plan, state, planRefDevice: device },
    '/preservePlan/query/7': { ...plan, ...device, planState: state },
    '/20/7': { taskId: 't1', approveMan: people, preserveMan: people },
    '/page/detail': {
      toJSON() {
        const asked = requests.findLast(({ line }) => line.endsWith('/page/detail'))!
        const { size } = asked.body as { size: number }
        return { records: items.slice(0, size), current: 1, pages: Math.ceil(items.length / size) }
      },
    },
    ...answers,
  }
  const requests = startTestBackend(given)
  useLoginStore().setLoginInfo({ userInfo: { userId: me } })
  const page = { render: () => h(PlanDetail, { type }) }
  const { view, tap } = await openTestPage(page, `${navigateHelper[names[type]]}?id=7&${query}`)
  return {
    given,
    requests,
    tap,
    text: () => view.text(),
    offered: () => view.findAll('.bottom-button .van-button').map(button => button.text()),
  }
}

const transfer = 'state=5&applicantId=8&toDoListId=t5&taskItemIds=31,32'
const due = { taskItemId: 31, id: 1, part: '主轴', itemState: 34, resultState: -1 }
const done = { ...due, itemState: 35, resultState: 0 }

it.each<[name: string, given: Given, title: string, note: string | undefined, offered: string[]]>([
  ['a draft', { state: 10 }, '点检计划详情', undefined, []],
  ['a new check', { state: 11 }, '点检计划审批', '审批历史', ['拒绝', '同意']],
  ['a refused check', { state: 12 }, '点检计划详情', '审批历史', []],
  ['a new preservation', { type: 5, state: 11 }, '新建保养计划审批', '审批历史', ['拒绝', '同意']],
  ['a running patrol', { type: 4 }, '巡检计划详情', undefined, ['执行记录', '开始执行']],
  ['a disabled plan', { state: 14 }, '点检计划详情', undefined, []],
  ['a transfer', { query: transfer }, '点检计划转派审批', '转派申请中', ['拒绝', '同意']],
  [
    'a transfer that a message tells of',
    { query: 'transferFlag=1', state: 14 },
    '点检计划转派审批',
    '转派申请中',
    ['拒绝', '同意'],
  ],
  [
    'a handover that has been decided',
    { type: 4, query: transfer, approver: true, items: [{ ...due, itemState: 31 }] },
    '巡检计划转派审批',
    '转派已处理',
    [],
  ],
  [
    'a handover of the rest, behind what had been done before',
    { query: transfer, items: [...Array.from({ length: 5 }, () => done), due] },
    '点检计划转派审批',
    '转派申请中',
    ['拒绝', '同意'],
  ],
  [
    'a handover whose items have run out of time meanwhile',
    { query: transfer, approver: true, items: [{ ...due, itemState: 33 }] },
    '点检计划转派审批',
    '转派申请中',
    ['拒绝', '同意'],
  ],
  ['items to accept', { type: 5, query: 'taskItemIds=31', state: 11 }, '保养计划详情', '审批历史', []],
])('shows what can be done with %s', async (_, given, title, note, offered) => {
  const page = await open(given)
  expect(topPage.value).toMatchObject({ title })
  expect(topPage.value!.barButton?.text).toBe(note)
  expect(page.offered()).toEqual(offered)
})

it('approves a plan with the task of its own flow', async () => {
  const page = await open({ type: 4, state: 11 })
  page.given['/detail/7'] = { ...(page.given['/detail/7'] as object), state: 13 }
  await page.tap('同意')
  expect(page.requests).toContainEqual({
    line: 'PUT /patrol/api/patrol/plan/audit',
    body: { id: 7, taskId: 't1', approveStatus: 400 },
  })
  expect(page.offered()).toEqual(['执行记录', '开始执行'])
})

it.each([
  [{ query: transfer }, '您不是转派审批人'],
  [{ query: 'state=5', approver: true }, '没有待审批的任务项'],
])('says why a transfer can’t be decided', async (given, reason) => {
  const page = await open(given)
  await page.tap('拒绝')
  expect(feedback.toast?.text).toBe(reason)
  expect(page.requests.some(({ line }) => line.startsWith('PUT'))).toBe(false)
})

it('refuses a transfer for the items of the to-do, and goes home', async () => {
  const page = await open({ query: transfer, approver: true, items: [due] })
  await page.tap('拒绝')
  expect(page.requests).toContainEqual({
    line: 'PUT /check/api/check/transfer/audit',
    body: {
      id: 7,
      userId: me,
      approveStatus: 300,
      applicantId: '8',
      toDoListId: 't5',
      taskItemIds: ['31', '32'],
    },
  })
  expect(topPage.value!.path).toBe(navigateHelper.home)
})

it('hands the to-do on to the choice of a successor', async () => {
  const page = await open({ query: `${transfer}&type=24`, approver: true, items: [due] })
  await page.tap('同意')
  expect(topPage.value).toMatchObject({
    path: navigateHelper.employee,
    query: { id: '7', type: '3', taskItemIds: '31,32', applicantId: '8', toDoListId: 't5' },
  })
})

it.each<[InspectionType, object[], boolean]>([
  [3, [due], false],
  [3, [], true],
  [5, [], false],
])('of type %i shows the groups only where no items are asked for', async (type, items, shown) => {
  const page = await open({ type, query: 'taskItemIds=31', items })
  expect(page.text().includes('班前')).toBe(shown)
})

it('lets a confirmer accept what has been done, item by item', async () => {
  const items = [done, { ...done, id: 2, part: '导轨' }]
  const given = {
    type: 5,
    query: 'taskItemIds=31,32&toDoListId=t5',
    items,
    answers: { '/confirm': 0 },
  } as const
  expect((await open(given)).text()).not.toContain('确认完成')

  const page = await open({ ...given, approver: true })
  page.given['/page/detail'] = { records: [{ ...done, itemState: 36 }, items[1]] }
  await page.tap('不合格')
  expect(page.requests).toContainEqual({
    line: 'POST /preserve/api/preserveTaskItem/confirm',
    body: { id: 1, result: 1, toDoListId: 't5' },
  })
  expect(page.text().match(/确认完成/g)).toHaveLength(1)

  page.given['/confirm'] = 1
  await page.tap('确认完成')
  expect(page.requests.at(-1)!.body).toMatchObject({ id: 2, result: 0 })
  expect(feedback.toast?.text).toBe('该任务验收完成!')
  expect(topPage.value!.path).toBe(navigateHelper.setting)
})

it('knows of the second item that was accepted while the first one was being loaded afresh', async () => {
  const items = [done, { ...done, id: 2, part: '导轨' }]
  const page = await open({
    type: 5,
    query: 'taskItemIds=31,32',
    items,
    approver: true,
    answers: { '/confirm': 0 },
  })
  let answer!: (list: object) => void
  page.given['/page/detail'] = new Promise(resolve => (answer = resolve))
  await page.tap('确认完成')
  page.given['/page/detail'] = { records: items.map(item => ({ ...item, itemState: 32 })) }
  await page.tap('确认完成')
  answer({ records: [{ ...done, itemState: 32 }, items[1]] })
  await settle()
  expect(page.text()).not.toContain('待确认')
})

it('says that nothing is due', async () => {
  const page = await open({ answers: { '/execute/check': null } })
  await page.tap('开始执行')
  expect(feedback.toast?.text).toBe('没有待执行的任务')
})
