import { flushPromises } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { expect, test, vi } from 'vitest'
import { h } from 'vue'
import { openTestPage } from '@/common/testPage'
import { useRecordingClient } from '@/vesk/client/recordingClient'
import { toJson } from '@/vesk/json'
import GroupInfo from './GroupInfo.vue'

test('a group’s announcement is changed by who has seen it, and what he writes waits for the server', async () => {
  setActivePinia(createPinia())
  useRecordingClient({
    getUserId: () => 'me',
    getGroupInfo: () => toJson({ target: 'g1', name: '主轴组' }),
    getGroupMember: () => toJson({ memberId: 'me', type: 2 }),
  })
  vi.spyOn(console, 'error').mockReturnValue()
  let answer: object | undefined
  vi.stubGlobal('fetch', async () =>
    answer ? Response.json(answer) : Promise.reject(new TypeError('Failed')),
  )
  const page = { render: () => h(GroupInfo, { groupId: 'g1' }) }
  const { view, tap } = await openTestPage(page, '/pages/IM/conversation/GroupConversationInfoView')

  answer = { result: { text: '周四停机' } }
  await tap('加载失败，点击重试')
  await tap('周四停机')
  const box = () => view.get<HTMLTextAreaElement>('textarea')
  expect(box().element.value).toBe('周四停机')
  await box().setValue('周五停机')
  for (const unsaved of [undefined, { code: 1 }, {}]) {
    answer = unsaved
    await tap('保存')
    expect(box().element.value).toBe('周五停机')
    expect(view.text()).toContain('周四停机')
  }
  answer = { code: 0 }
  await tap('保存')
  await flushPromises()
  expect(view.text()).toContain('周五停机')
})
