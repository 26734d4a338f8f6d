import { enableAutoUnmount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { refusal, startTestBackend } from '@/common/testBackend'
import { openTestPage } from '@/common/testPage'
import tempCheck from '@/pages/index/device-detail/execute-check/temp-check.vue'

enableAutoUnmount(afterEach)
beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

it('lets somebody ask again who would lose a temporary check by leaving', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  const list = { tempPlanItems: [1, 2, 3].map(planItemId => ({ planItemId, part: `部位${planItemId}` })) }
  const answers: Record<string, unknown> = { '/temp/detail/list': refusal }
  startTestBackend(answers)
  const open = () =>
    openTestPage(tempCheck, '/pages/index/device-detail/execute-check/temp-check?id=1&planGroupId=2')
  expect((await open()).view.text()).toContain('不可以')

  answers['/temp/detail/list'] = list
  const { view, tap } = await open()
  await tap('提交')
  answers['/temp/detail/list'] = refusal
  await tap('提交')
  answers['/temp/detail/list'] = list
  await tap('重新加载')
  expect(view.text()).toContain('部位3')
})
