import { enableAutoUnmount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { DeviceWarning } from '@/common/api'
import { startTestBackend } from '@/common/testBackend'
import { openTestPage, settle } from '@/common/testPage'
import earlyWarning from '@/pages/index/early-warning/index.vue'
import { navigateHelper } from '@/router'
import { feedback, topPage } from '@/runtime'
import { isIgnoringTaps } from '@/runtime/ignoreTaps'
import { useAuthStore } from '@/store/modules/authStore'

enableAutoUnmount(afterEach)
beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const warning = (type: number, taskItemId: number, collectorStatus?: number): DeviceWarning => ({
  id: 3,
  assetId: 5,
  deviceName: '车床',
  collectorName: '主轴',
  collectorId: 9,
  date: '2026-03-04 08:30:00',
  type,
  taskItemId,
  collectorStatus,
})

async function open(records: DeviceWarning[]) {
  const overview = { records, slight: 1, mid: 0, serious: 0 }
  const requests = startTestBackend({ '/query/warnInfo': overview, '/monitor/total': { 42: 7 } })
  const page = await openTestPage(earlyWarning, navigateHelper.earlyWarning)
  return {
    ...page,
    overview,
    cards: () => page.view.findAll('.card-frame').slice(3),
    requests,
    handled: () => requests.filter(({ line }) => line.startsWith('PUT')).map(({ body }) => body),
  }
}

it('tells each warning by its source, and lets only those of collectors be ignored', async () => {
  const { view, cards } = await open([warning(1, 1, 3), warning(1, 2), warning(2, 3, 3), warning(3, 4, 3)])
  const levels = cards().map(card => [
    card.findAll('dd')[1]!.text(),
    card
      .findAll('button')
      .map(button => button.text())
      .join(),
  ])
  expect(levels).toEqual([
    ['重度预警', '忽略,处理'],
    ['正常', '忽略,处理'],
    ['异常', '处理'],
    ['报警', '处理'],
  ])
  // States without devices are missing from the answer.
  expect(view.findAll('.figure-row')[0]!.text()).toBe('7工作中0离线0待机0异常0停机')
})

it('takes out an ignored warning, and shields the next one from a double tap', async () => {
  const { overview, tapAtOnce, cards, handled } = await open([warning(1, 11, 1), warning(1, 12, 1)])
  overview.records = [warning(1, 12, 1)]
  await tapAtOnce('忽略')
  expect(isIgnoringTaps.value).toBe(true)
  await settle()
  expect(handled()).toEqual([{ taskItemId: 11, assetId: 5, collectorId: 9, operationStatus: 1 }])
  expect(cards()).toHaveLength(1)
})

it('reports the alarm of a machine as it was raised', async () => {
  const { tap } = await open([{ ...warning(3, 11, 3), faultInfo: '1024 主轴过热' }])
  useAuthStore().setAuthList({ 751: { id: 751 } })
  await tap('处理')
  await tap('报修')
  expect(topPage.value!.query.faultDesc).toContain('故障预警等级：报警，\n报警信息：1024 主轴过热，')
})

it('hands a warning on to the order that reports it', async () => {
  const { tap, handled } = await open([warning(1, 11, 2)])
  const report = async () => {
    await tap('处理')
    await tap('报修')
  }
  useAuthStore().setAuthList({})
  await report()
  expect(feedback.toast?.text).toBe('未开通权限,请联系管理员')
  useAuthStore().setAuthList({ 751: { id: 751 } })
  await report()
  const query = { assetId: '5', taskItemId: '11', collectorId: '9' }
  expect(topPage.value).toMatchObject({ path: navigateHelper.newRepair, query })
  expect(topPage.value!.query.faultDesc).toBe(
    '系统监控预警故障：\n故障项点：主轴，\n故障预警等级：中度预警，\n发生时间：2026-03-04 08:30:00',
  )
  expect(handled()).toEqual([])
})

it('counts the warnings of the days that it names', async () => {
  vi.setSystemTime('2026-03-31T08:30:00')
  const { tap, requests } = await open([])
  await tap('预警统计')
  const asked = requests.filter(({ line }) => /warnTrend|top/.test(line)).map(({ line }) => line)
  expect(asked).toHaveLength(2)
  for (const line of asked) expect(line).toContain('startDate=2026-03-01+00%3A00%3A00&endDate=2026-03-31')
})
