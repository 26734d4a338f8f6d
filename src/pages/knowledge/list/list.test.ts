import { enableAutoUnmount } from '@vue/test-utils'
import { afterEach, expect, it, vi } from 'vitest'
import { startTestBackend } from '@/common/testBackend'
import { openTestPage } from '@/common/testPage'
import list from './list.vue'

enableAutoUnmount(afterEach)

it.each([
  ['tagId=PLC&id=5&name=FX3U', { keywords: ' (all_hierarchy_tag_ids:"5") ', tagIds: ['5'] }],
  ['keywords=主轴', { keywords: '主轴 ', rawKeywords: '主轴', tagIds: [] }],
])('sends the words as typed, unless it was opened with a tag only: %s', async (query, sent) => {
  const requests = startTestBackend({ '/kldb/appsearch/search': { records: [] } })
  await openTestPage(list, `/pages/knowledge/list/list?${query}`)
  const search = () => requests.find(({ line }) => line.endsWith('/kldb/appsearch/search'))
  await vi.waitFor(() => expect(search()?.body).toEqual({ ...sent, current: 1, size: 10 }))
})
