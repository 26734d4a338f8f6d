import { config, enableAutoUnmount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { startTestBackend } from '@/common/testBackend'
import type { MapMarker, Position } from '@/components/map/MapView.vue'
import { openTestPage } from '@/common/testPage'
import { feedback, navigateBack, toast } from '@/runtime'
import repairmanMap from './map.vue'

enableAutoUnmount(afterEach)
beforeEach(() => {
  vi.useFakeTimers()
  config.global.stubs = { MapView: true }
})
afterEach(() => {
  config.global.stubs = {}
  vi.useRealTimers()
})

async function open() {
  const answers: Record<string, unknown> = {
    '/position/9': '120.5,31.31',
    '/destination/query/list': [
      { isDefault: 0, companyPosition: '1,2' },
      { isDefault: 1, companyPosition: '120.5,31.3' },
    ],
  }
  const requests = startTestBackend(answers)
  const { view } = await openTestPage(repairmanMap, '/pages/components/repairman-card/map', {}, { userId: 9 })
  const asked = () => requests.filter(({ line }) => line.includes('/position/')).length
  const shown = () =>
    view.getComponent({ name: 'MapView' }).props() as { line: Position[]; markers: MapMarker[] }
  return { answers, asked, shown }
}

it('shows how far the repairman is from the company until he can no longer be found', async () => {
  const { answers, asked, shown } = await open()
  expect(shown().line).toEqual([
    [120.5, 31.31],
    [120.5, 31.3],
  ])
  expect(shown().markers.map(({ label }) => label)).toEqual([undefined, '1.11km'])
  answers['/position/9'] = ''
  await vi.advanceTimersByTimeAsync(10_000)
  expect(feedback.toast?.text).toBe('暂无维修员定位')
  await vi.advanceTimersByTimeAsync(20_000)
  expect(asked()).toBe(2)
  expect(shown().markers).toHaveLength(2)
})

it('says nothing on the page that the person has gone back to', async () => {
  const { answers } = await open()
  answers['/position/9'] = ''
  toast('已保存')
  vi.advanceTimersByTime(10_000)
  navigateBack()
  await vi.advanceTimersByTimeAsync(100)
  expect(feedback.toast?.text).not.toBe('暂无维修员定位')
})
