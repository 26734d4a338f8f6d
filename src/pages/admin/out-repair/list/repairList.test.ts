import { enableAutoUnmount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { startTestBackend } from '@/common/testBackend'
import { openTestPage, settle } from '@/common/testPage'
import { storage } from '@/platform/storage'
import { navigateHelper } from '@/router'
import list from './index.vue'

enableAutoUnmount(afterEach)
beforeEach(() => {
  storage.clear()
  vi.useFakeTimers()
})
afterEach(() => void vi.useRealTimers())

async function open(query: Record<string, string>) {
  const requests = startTestBackend({})
  const { view, tap } = await openTestPage(
    list,
    navigateHelper.router(navigateHelper.adminOutRepairList, query),
  )
  return {
    tap,
    async search(text: string) {
      const input = view.get('input')
      await input.setValue(text)
      await view.get('form, .van-search').trigger('keypress', { keyCode: 13 })
      await input.trigger('keypress', { keyCode: 13 })
      await settle()
    },
    /** What the backend was asked for last, without what is empty. */
    asked() {
      const { line } = requests.findLast(request => request.line.includes('/query/page'))!
      const [path, text] = line.split('?')
      const { current: _, size: __, ...filters } = Object.fromEntries(new URLSearchParams(text))
      const given = Object.entries(filters).filter(([, value]) => value)
      return { inHouse: path!.includes('/repair/api/app/back'), ...Object.fromEntries(given) }
    },
  }
}

const outside = { inHouse: false, sortType: '1' }
const inside = { inHouse: true, sortType: '1' }

it('shows the late orders first, until the operator wants another order', async () => {
  storage.set('admin-out-repair-list', { index: 0, arrow: 'Up', name: '推荐', xfields: 'default' })
  const { asked, tap } = await open({ overdueLevel: '2' })
  expect(asked()).toEqual({ ...outside, overdueLevel: '2', sortType: '4' })
  await tap('推荐')
  expect(asked()).toMatchObject({ overdueLevel: '2', sortType: '2' })
  await tap('逾期')
  expect(asked()).toMatchObject({ sortType: '4' })
})

it('keeps the states of each tab', async () => {
  const { asked, tap } = await open({ states: '712,713', innerStates: '32,40' })
  expect(asked()).toEqual({ ...outside, states: '712,713' })
  await tap('内部维修')
  expect(asked()).toEqual({ ...inside, states: '32,40' })
  await tap('委外维修')
  expect(asked()).toEqual({ ...outside, states: '712,713' })
})

it('shows the orders of one company, until the operator searches himself', async () => {
  const { asked, tap, search } = await open({ currentTab: '1', tenantId: '7', searchName: '启衡' })
  expect(asked()).toEqual({ ...inside, tenantId: '7', searchName: '启衡' })
  await tap('委外维修')
  expect(asked()).toEqual(outside)
  await tap('内部维修')
  await search('砺岚')
  expect(asked()).toEqual({ ...inside, searchName: '砺岚' })
})
