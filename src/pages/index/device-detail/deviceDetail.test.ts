import { enableAutoUnmount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { lastQuery, startTestBackend } from '@/common/testBackend'
import { openTestPage, settle } from '@/common/testPage'
import { feedback, navigateBack, navigateTo, topPage } from '@/runtime'
import deviceDetail from './index.vue'

enableAutoUnmount(afterEach)
beforeEach(() => {
  vi.useFakeTimers()
  // Some of these answers fail.
  vi.spyOn(console, 'error').mockReturnValue()
})
afterEach(() => void vi.useRealTimers())

const todo = (typeId: number | string, taskId: number, extJson?: object) => ({ typeId, taskId, extJson })
const pageOf = (...records: object[]) => ({ records, current: 1, pages: 1, total: records.length })

async function open(query = 'id=3&assetId=5', answers: Record<string, unknown> = {}) {
  const given: Record<string, unknown> = {
    '/deviceAsset/query/3': { id: 3, assetId: 5, deviceName: '数控车床', state: 13, extra: '{broken' },
    ...answers,
  }
  const requests = startTestBackend(given)
  const { view, tap } = await openTestPage(deviceDetail, `/pages/index/device-detail/index?${query}`)
  return {
    view,
    given,
    requests,
    tap,
    asked: (path: string) => lastQuery(requests, path),
  }
}

it('shows the device and what waits for the user there', async () => {
  const { view } = await open(undefined, {
    '/to/do/task/query/page': pageOf(
      todo('4', 41, { planId: 7, planName: '周巡检', planItem: 3 }),
      todo(6, 61, { desc: '主轴异响', dueTime: '2026-03-01 10:00' }),
    ),
  })
  const todos = view.findAll('.todos > *').map(card => card.text())
  expect(todos).toEqual([
    expect.stringMatching(/^巡检.*周巡检.*待执行项目：3/),
    expect.stringMatching(/^维修.*主轴异响.*03-01 10:00/),
  ])
  expect(view.text()).toContain('数控车床')
})

it('asks nothing about a device that the address does not name', async () => {
  const { view, requests } = await open('id=3&assetId=x')
  expect(feedback.toast?.text).toBe('未识别到设备信息，请重试')
  expect([requests, topPage.value!.barButton]).toEqual([[], undefined])
  expect(view.text()).toContain('暂无数据')
})

it.each([0, 1])('offers nothing to begin on a device that has been deleted, on tab %i', async currentTab => {
  await open(`id=3&assetId=5&currentTab=${currentTab}`)
  expect(topPage.value!.barButton).toBeDefined()
  await open(`id=3&assetId=5&currentTab=${currentTab}`, { '/deviceAsset/query/3': undefined })
  expect(topPage.value!.barButton).toBeUndefined()
})

const submitPage = expect.stringContaining('submitrepair') as string

it.each<[name: string, answer: unknown, page: unknown]>([
  ['has begun already', false, submitPage],
  ['can not be asked for', new Error('offline'), expect.stringContaining('device-detail')],
])('a repair that %s needs no deadline', async (_, answer, page) => {
  const { tap } = await open(undefined, {
    '/to/do/task/query/page': pageOf(todo(6, 61, {})),
    '/61/execute/check': answer,
  })
  await tap('开始执行')
  expect(topPage.value!.path).toEqual(page)
})

it('a repair that nobody has begun starts with its deadline', async () => {
  const { tap, requests } = await open(undefined, {
    '/to/do/task/query/page': pageOf(todo(7, 71, {})),
    '/maintenance/71/execute/check': true,
  })
  await tap('开始执行')
  expect(topPage.value!.path).toContain('device-detail')
  await tap('确认')
  const sent = requests.find(({ line }) => line === 'POST /repair/api/maintenance/receive')
  expect(sent?.body).toEqual({
    id: 71,
    repExpEndTime: expect.stringMatching(/^\d{4}-\d\d-\d\d \d\d:[03]0$/),
  })
  expect(topPage.value).toMatchObject({ path: submitPage, query: { type: '7', id: '71', assetId: '5' } })
})

it('every tab of the records lists its own kind', async () => {
  const { tap, requests } = await open()
  await tap('维保记录')
  const asked = ['preserve', 'check', 'patrol', 'repair', 'out-repair']
  for (const [index, name] of ['保养', '点检', '巡检', '维修', '委外维修'].entries()) {
    await tap(name)
    expect(requests.at(-1)!.line).toMatch(new RegExp(`^GET /${asked[index]}/.*assetId=5`))
  }
})

it('finds among the records what has been done meanwhile', async () => {
  const path = '/check/plan/record/query/page'
  const { given, view } = await open('id=3&assetId=5&currentTab=1&currentSecondTab=1', {
    [path]: pageOf(),
  })
  navigateTo('/pages/user/setting/setting')
  given[path] = pageOf({ id: 1, planId: 2, planName: '临时点检' })
  navigateBack()
  await settle()
  expect(view.text()).toContain('临时点检')
})

it('opens at the orders that it was asked for, until the person wants all of them', async () => {
  const path = '/out-repair/app/repair/record'
  const { tap, asked } = await open('id=3&assetId=5&currentTab=1&currentSecondTab=4&states=703,708')
  expect(asked(path)).toMatchObject({ assetId: '5', states: '703,708', startTime: '', current: '1' })
  await tap('筛选')
  await tap('待接单')
  await tap('待整改')
  await tap('确定')
  expect(asked(path)).toMatchObject({ assetId: '5', states: '' })
  await tap('维修')
  await tap('委外维修')
  expect(asked(path)).toMatchObject({ states: '703,708' })
})

it('offers another try for the chart alone that got lost', async () => {
  const { tap, given, view } = await open(undefined, {
    '/maintenanceTaskData': [{ billType: 6, completeNum: 3 }],
    '/faultType': { faultNums: [{ faultType: '异响', num: 1 }] },
    '/faultLevel': new Error('offline'),
  })
  expect(view.text()).toMatch(/维修任务.*故障类型.*异响.*故障等级\s*加载失败，点击重试/s)
  given['/faultLevel'] = { faultNums: [{ faultLevel: '紧急', num: 1 }] }
  await tap('加载失败')
  expect(view.text()).toMatch(/维修任务.*故障等级.*紧急/s)
})

it('asks for the live state as long as somebody sees it', async () => {
  const { tap, given, view, requests } = await open(undefined, {
    '/monitor/statistic/3': { runState: 42, currentFlag: '1' },
    '/healthState/3': { deviceScore: 39 },
  })
  const count = () => requests.filter(({ line }) => line.includes('/monitor/statistic')).length
  await tap('预警监控')
  await tap('监控数据')
  expect(view.text()).toMatch(/39分\s*危 险.*在线智能监测仪未接入振动监测仪.*工作中设备运行状态/)

  const { toast } = feedback
  given['/monitor/statistic/3'] = new Error('offline')
  await settle(20_000)
  expect(count()).toBe(3)
  expect(feedback.toast).toBe(toast)
  expect(view.text()).toContain('工作中')

  navigateTo('/pages/user/setting/setting')
  await settle(60_000)
  expect(count()).toBe(3)
  navigateBack()
  await settle()
  expect(count()).toBe(4)
  await tap('预警数据')
  await settle(60_000)
  expect(count()).toBe(4)
})
