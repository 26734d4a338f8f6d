import { enableAutoUnmount, flushPromises } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { lastQuery, startTestBackend } from '@/common/testBackend'
import { openTestPage } from '@/common/testPage'
import { navigateHelper } from '@/router'
import { topPage } from '@/runtime'
import faults from './index.vue'

enableAutoUnmount(afterEach)
beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

async function open(query: string) {
  const records = [6, 13, 7].map((billType, index) => ({ billType, orderId: 70 + index, deviceName: '车床' }))
  const requests = startTestBackend({
    '/query/page/fault': { records, current: 1, pages: 3, total: 23 },
    '/faultRecord/query/page': { records, current: 1, pages: 1, total: 3 },
  })
  const { view, tap } = await openTestPage(faults, `${navigateHelper.sevenDay}?${query}`)
  return {
    view,
    tap,
    asked: () => lastQuery(requests, '/faultRecord/'),
  }
}

it('lists the orders of a period by their stage', async () => {
  const { view, tap, asked } = await open('type=list&startTime=2026-02-02&endTime=2026-03-04')
  expect(view.text()).toContain('维修工单列表')
  expect(view.text()).toContain('故障数: 23条')
  const period = { startTime: '2026-02-02 00:00:00', endTime: '2026-03-04 23:59:59' }
  expect(asked()).toMatchObject({ ...period, states: '', sortType: '1', deviceName: '' })
  await tap('筛选')
  await tap('已完结')
  await tap('确定')
  expect(asked()).toMatchObject({ ...period, states: '710,711,712,32,713,40,714,716' })
  await tap('排序')
  expect(asked()).toMatchObject({ ...period, sortType: '2' })
})

it('lists the user’s own reports without a period, and opens what has a page', async () => {
  const { view, asked } = await open('type=myRepair')
  expect(view.text()).toContain('我的报修')
  expect(asked()).toMatchObject({ startTime: '', endTime: '', searchName: '' })
  const cards = view.findAll('.card-frame')
  await cards[2]!.trigger('click')
  expect(topPage.value?.entry.name).toBe('sevenDay')
  await cards[1]!.trigger('click')
  await flushPromises()
  expect(topPage.value).toMatchObject({ entry: { name: 'outRepairDetail' }, query: { id: '71' } })
})
