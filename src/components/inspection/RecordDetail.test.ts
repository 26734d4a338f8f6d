import { enableAutoUnmount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { h } from 'vue'
import { startTestBackend } from '@/common/testBackend'
import { openTestPage } from '@/common/testPage'
import { navigateHelper } from '@/router'
import { feedback, topPage } from '@/runtime'
import { useLoginStore } from '@/store/modules/loginStore'
import type { InspectionType } from './families'
import RecordDetail from './RecordDetail.vue'

enableAutoUnmount(afterEach)
beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

async function open(type: InspectionType, path: string, records: object[], answers: object) {
  const requests = startTestBackend({
    '/page/detail': { records },
    '/task/query/page': { records },
    ...answers,
  })
  useLoginStore().setLoginInfo({ userInfo: { userId: 9 } })
  const page = { render: () => h(RecordDetail, { type }) }
  const { view, tap } = await openTestPage(page, `${path}?id=31&planId=70`)
  return {
    requests,
    text: () => view.text(),
    tap,
  }
}

it('offers the acceptance of an execution to those whom it names', async () => {
  const waiting = { id: 1, taskItemId: 41, itemState: 35, resultState: 0 }
  const records = [
    { ...waiting, approveMan: [8] },
    { ...waiting, itemState: 32, approveMan: [9] },
    { ...waiting, id: 3, approveMan: ['9'] },
    { ...waiting, id: 4, approveMan: '8,9' },
  ]
  const page = await open(5, navigateHelper.preserveRecordDetail, records, { '/confirm': 1 })
  expect(page.text().match(/确认完成/g)).toHaveLength(2)
  await page.tap('确认完成')
  expect(page.requests).toContainEqual({
    line: 'POST /preserve/api/preserveTaskItem/confirm',
    body: { id: 3, result: 0 },
  })
  expect(feedback.toast?.text).toBe('该任务验收完成!')
  expect(topPage.value!.path).toBe(navigateHelper.setting)
})

it('measures the vibration of the very item that was executed', async () => {
  const point = { collectorId: 1, times: 3 }
  const page = await open(4, navigateHelper.patrolRecordDetail, [{ taskItemId: 41 }, { taskItemId: 42 }], {
    '/existence': true,
    '/interface': {},
    '/detail/41': { taskItemId: 41, assetId: 5, deviceCollectors: [point] },
  })
  await page.tap('振动数据')
  expect(topPage.value).toMatchObject({
    path: '/pages/blueTooth/collectData',
    query: { taskId: '41' },
    record: { assetId: 5, point },
  })
})
