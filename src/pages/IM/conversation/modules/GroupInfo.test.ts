import { flushPromises } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { expect, test, vi } from 'vitest'
import { h } from 'vue'
import { openTestPage } from '@/common/testPage'
import { feedback } from '@/runtime'
import { useRecordingClient } from '@/vesk/client/recordingClient'
import { toJson } from '@/vesk/json'
import GroupInfo from './GroupInfo.vue'

test('a manager changes today’s announcement, and replaces no words of somebody else that he hasn’t seen', async () => {
  setActivePinia(createPinia())
  useRecordingClient({
    getUserId: () => 'me',
    getGroupInfo: () => toJson({ target: 'g1', name: '主轴组' }),
    getGroupMember: () => toJson({ memberId: 'me', type: 2 }),
  })
  vi.spyOn(console, 'error').mockReturnValue()
  let text: string | undefined
  let saved: { code?: number } | undefined
  vi.stubGlobal('fetch', async (url: string, { body }: RequestInit) => {
    const isQuestion = url.endsWith('/get_group_announcement')
    if (!isQuestion && saved?.code === 0) text = (JSON.parse(body as string) as { text: string }).text
    const answer = isQuestion ? text && { result: { text } } : saved
    return answer ? Response.json(answer) : Promise.reject(new TypeError('Failed'))
  })
  const page = { render: () => h(GroupInfo, { groupId: 'g1' }) }
  const { view, tap } = await openTestPage(page, '/pages/IM/conversation/GroupConversationInfoView')

  text = '周三停机'
  await tap('加载失败，点击重试')
  text = '周四停机'
  await tap('周三停机')
  const box = () => view.get<HTMLTextAreaElement>('textarea')
  expect(box().element.value).toBe('周四停机')
  await box().setValue('周五停机')
  for (saved of [undefined, { code: 1 }, {}]) {
    await tap('保存')
    expect(box().element.value).toBe('周五停机')
    expect(view.text()).toContain('周四停机')
  }

  saved = { code: 0 }
  text = '周四停机，戴安全帽'
  await tap('保存')
  expect(feedback.modals[0]!.content).toBe(text)
  feedback.modals[0]!.answer({ confirm: true, value: '' })
  await flushPromises()
  expect(text).toBe('周四停机，戴安全帽')
  await tap('保存')
  expect(text).toBe('周五停机')
  expect(view.text()).toContain('周五停机')
})
