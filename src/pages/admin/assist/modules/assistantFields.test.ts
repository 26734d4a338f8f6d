import { enableAutoUnmount } from '@vue/test-utils'
import { afterEach, expect, it } from 'vitest'
import { h, reactive } from 'vue'
import { startTestBackend } from '@/common/testBackend'
import { answerPage, openTestPage } from '@/common/testPage'
import { navigateHelper } from '@/router'
import AssistantFields from './AssistantFields.vue'
import { readAssistants } from './assistants'

enableAutoUnmount(afterEach)

it('takes nobody twice, also among those whom the order has already', async () => {
  startTestBackend({})
  const assistants = reactive(readAssistants([{ userId: 5, nickname: '苗安然' }]))
  const page = { render: () => h(AssistantFields, { assistants, excluded: '', kind: 0 }) }
  const { tap } = await openTestPage(page, navigateHelper.adminAssistDetail)
  for (const userId of [5, 6, 6]) {
    await tap('选择维修员')
    answerPage('chooseRepairman', { id: userId + 100, userId })
    await Promise.resolve()
  }
  expect(assistants.inside.map(({ userId }) => userId)).toEqual([5, 6])
})
