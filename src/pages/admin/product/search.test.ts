import { enableAutoUnmount, flushPromises } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { lastQuery, startTestBackend } from '@/common/testBackend'
import { openTestPage, settle } from '@/common/testPage'
import MallSearch from '@/components/mall/MallSearch.vue'
import search from './search.vue'

enableAutoUnmount(afterEach)
beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

it('forgets category and brand with the next keyword, and shows them as long as they hold', async () => {
  const answers: Record<string, unknown> = {
    '/query/aggregations': { categories: [{ id: '7', name: '气缸' }], brands: ['汇岑自动化'] },
    '/page/remote': { records: [], current: 1, pages: 1, total: 0 },
  }
  const requests = startTestBackend(answers)
  const address = '/pages/admin/product/search?keywords=气缸'
  const { view, tap } = await openTestPage(search, address)
  const asked = () => lastQuery(requests, '/page/remote')
  await view.get('.categories [role=tab]').trigger('click')
  await tap('筛选')
  await tap('汇岑自动化')
  // Nothing of it is that cheap.
  answers['/query/aggregations'] = {}
  await view.get('[placeholder=最高价]').setValue('1')
  await tap('确定')
  expect(asked()).toMatchObject({ keywords: '气缸', categoryIds: '7', brands: '汇岑自动化' })
  expect(view.get('.categories [aria-selected=true]').text()).toBe('气缸')

  view.getComponent(MallSearch).vm.$emit('search', '轴承')
  await flushPromises()
  await settle()
  expect(asked()).toMatchObject({ keywords: '轴承', categoryIds: '', brands: '' })
})
