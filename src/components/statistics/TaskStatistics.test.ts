import { enableAutoUnmount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { startTestBackend } from '@/common/testBackend'
import { openTestPage, settle } from '@/common/testPage'
import { navigateHelper } from '@/router'
import { navigateBack, navigateTo, runHooks, topPage } from '@/runtime'
import { useLoginStore } from '@/store/modules/loginStore'
import TaskStatistics from './TaskStatistics.vue'

enableAutoUnmount(afterEach)
beforeEach(() => void vi.useFakeTimers({ now: new Date('2026-03-04T10:00:00') }))
afterEach(() => void vi.useRealTimers())

it('counts the user’s tasks of today, and again whenever he comes back', async () => {
  const requests = startTestBackend({ '/maintenanceTaskData': [{ billType: 6, completeNum: 3 }] })
  useLoginStore().userInfo = { userId: 15, organId: 8 }
  const { view, tap } = await openTestPage(TaskStatistics, navigateHelper.myTask)
  const days = () => requests.map(({ body }) => (body as { startTime: string }).startTime.slice(0, 10))
  await settle()
  expect(view.findAll('.card-frame h3').map(title => title.text())).toEqual(['维修任务'])
  expect(requests[0]!.body).toEqual({
    startTime: '2026-03-04 00:00:00',
    endTime: '2026-03-04 23:59:59',
    organIds: [8],
    queryType: 2,
    assetOrUsers: [15],
    format: 'showValue',
  })

  await tap('今天')
  await tap('本月')
  // The list is pulled down.
  runHooks(topPage.value, 'show')
  await settle()
  for (const _ of [1, 2]) {
    navigateTo(navigateHelper.setting)
    await settle()
    navigateBack()
    await settle()
  }
  expect(days()).toEqual(['2026-03-04', '2026-03-01', '2026-03-01', '2026-03-04', '2026-03-04'])
})
