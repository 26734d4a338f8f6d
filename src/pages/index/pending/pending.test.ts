import { enableAutoUnmount, flushPromises } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { bus } from '@/common/bus'
import { startTestBackend } from '@/common/testBackend'
import { openTestPage, settle } from '@/common/testPage'
import { navigateHelper } from '@/router'
import { navigateBack, navigateTo, topPage } from '@/runtime'
import pending from './index.vue'

enableAutoUnmount(afterEach)
beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const tasksOf = (typeId: number) =>
  ['车床', '冲床'].map((name, index) => ({
    taskId: index + 1,
    typeId,
    repNumber: `R${index + 1}`,
    state: 1,
    extJson: { planName: name, deviceName: name, planId: 70, assetId: 5 },
  }))

async function open(typeId: number, answers = {}) {
  const page = { records: tasksOf(typeId), current: 1, pages: 1 }
  const given: Record<string, unknown> = { '/task/query/page': page, ...answers }
  const requests = startTestBackend(given)
  const picker = await openTestPage(pending, `${navigateHelper.pendingList}?typeId=${typeId}`)
  const cards = () => picker.view.findAll('.card-frame h3').map(title => title.text())
  return { ...picker, page, given, requests, cards }
}

it('starts an inspection in its only group, and drops it from the list once it is done', async () => {
  const due = { '/execute/check': true, '/execute/groups': [{ id: 51, planGroupId: 9 }] }
  const { tap, page, cards } = await open(4, due)
  expect(cards()).toEqual(['车床', '冲床'])
  await tap('开始执行')
  expect(topPage.value).toMatchObject({
    entry: { name: 'executePatrolPro' },
    query: { id: '1', planId: '70', assetId: '5', planGroupId: '9', planItemId: '51' },
  })

  page.records.shift()
  navigateBack()
  await flushPromises()
  expect(cards()).toEqual(['冲床'])
})

it('shows on a slow line that it looks for the groups of a task', async () => {
  let answer!: (groups: object[]) => void
  const groups = new Promise(resolve => (answer = resolve))
  const { tap, view } = await open(4, { '/execute/check': true, '/execute/groups': groups })
  await tap('开始执行')
  await settle()
  expect(view.find('.page .spinner').exists()).toBe(true)
  answer([{ id: 51, planGroupId: 9 }])
  await settle()
  expect(topPage.value!.entry.name).toBe('executePatrolPro')
})

it('lets nobody record a repair that he has not begun beside the device', async () => {
  const { tap, view } = await open(6, { '/1/execute/check': true, '/query/fault': { scanFlag: 2 } })
  await tap('开始执行')
  expect(topPage.value?.entry.name).toBe('pendingList')
  expect(view.text()).toContain('请先扫描二维码完成打卡')
})

it('opens the record of a repair that has begun, and keeps its card until the order waits for somebody else', async () => {
  const { tap, view, page, cards } = await open(6)
  expect(view.find('.sort').exists()).toBe(false)
  await tap('开始执行')
  expect(topPage.value).toMatchObject({ entry: { name: 'submitRepair' }, query: { id: '1', planId: '70' } })

  navigateBack()
  navigateTo(navigateHelper.repairDetail)
  bus.emit('changed', { type: 6, id: 1 })
  await flushPromises()
  expect(cards()).toEqual(['车床', '冲床'])
  page.records.shift()
  bus.emit('changed', { type: 6, id: 1 })
  await flushPromises()
  expect(cards()).toEqual(['冲床'])
})

it('asks about the order that was started last, whichever is answered last', async () => {
  const begin = { '/1/execute/check': true, '/2/execute/check': true }
  let answer!: (config: object) => void
  const answers = { ...begin, '/query/fault': new Promise(resolve => (answer = resolve)) as unknown }
  const { tap, view, given, requests } = await open(6, answers)
  await tap('开始执行')
  given['/query/fault'] = { scanFlag: 1 }
  await view.findAll('.quiet-button')[1]!.trigger('click')
  await settle()
  answer({ scanFlag: 1 })
  await settle()
  await tap('确认')
  const started = requests.filter(({ line }) => line.endsWith('/receive')).map(({ body }) => body)
  expect(started).toEqual([expect.objectContaining({ id: 2 })])
})

it('sorts by name only while asked to', async () => {
  const { tap, requests } = await open(3)
  for (const sorted of [true, false]) {
    await tap('按名称排序')
    await vi.advanceTimersByTimeAsync(400)
    expect(requests.at(-1)!.line.includes('xorders=asc&xfields=b.title_pinyin')).toBe(sorted)
  }
})
