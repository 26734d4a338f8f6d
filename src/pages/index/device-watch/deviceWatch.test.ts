import { enableAutoUnmount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { lastQuery, startTestBackend } from '@/common/testBackend'
import { openTestPage } from '@/common/testPage'
import { navigateHelper } from '@/router'
import deviceWatch from './index.vue'

enableAutoUnmount(afterEach)
beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

it('opens with the filter of a figure, which the panel shows and can change', async () => {
  const device = { id: 1, assetId: 2, deviceName: '车床', state: 13, onlineFlag: 51, runState: 42 }
  const requests = startTestBackend({ '/query/page': { records: [device], total: 1, pages: 1, current: 1 } })
  const path = navigateHelper.router(navigateHelper.deviceList, {
    runState: 42,
    monitorFlag: 1,
    state: 13,
    organId: 7,
    organName: '磨削车间',
  })
  const { view, tap } = await openTestPage(deviceWatch, path)
  const asked = () => lastQuery(requests)
  const paging = { current: '1', size: '10' }
  expect(asked()).toEqual({ runState: '42', monitorFlag: '1', state: '13', organId: '7', ...paging })
  expect(view.text()).toContain('共1台')
  expect(view.findAll('dd').map(value => value.text())).toEqual(['-', '-', '正常', '离线'])

  await tap('筛选')
  const chosen = view.findAll('[aria-pressed=true]').map(choice => choice.text())
  expect(chosen).toEqual(['工作中', '启用', '是', '磨削车间'])
  await tap('启用')
  await tap('磨削车间')
  await tap('否')
  await tap('确定')
  expect(asked()).toEqual({ runState: '42', monitorFlag: '0', ...paging })
  await tap('筛选')
  await tap('重置')
  expect(asked()).toEqual(paging)
})
