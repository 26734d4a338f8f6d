import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { afterEach, expect, test, vi } from 'vitest'
import { bus } from '@/common/bus'
import { startTestBackend } from '@/common/testBackend'
import { getPages, navigateBack, navigateTo, startPages, switchTab } from '@/runtime'
import PageStack from '@/runtime/PageStack.vue'
import TabBar from './TabBar.vue'

const [home, mine, detail] = ['pages/index/home/index', 'pages/user/mine/mine', 'pages/notice/notice-detail']

enableAutoUnmount(afterEach)

async function open(answers: Record<string, unknown> = {}) {
  startTestBackend(answers)
  const pages = [home, mine, detail].map(path => ({ path: path! }))
  startPages({ pages, tabPages: [home!, mine!], guard: () => undefined })
  const app = mount(PageStack, {
    props: { load: () => Promise.resolve({ render: () => null }), tabBar: TabBar },
    attachTo: document.body,
  })
  switchTab(`/${mine}`)
  await flushPromises()
  return app
}

test('an announcement shows once, over the tab page in view', async () => {
  const app = await open()
  const shown = () => app.findAll('.notice').filter(popup => popup.isVisible())
  navigateTo(`/${detail}?id=1`)
  await flushPromises()
  bus.emit('notice', { notificationId: 7, popupImage: 'notice.png', state: 1, type: 1 })
  await flushPromises()
  expect(shown()).toHaveLength(0)

  navigateBack()
  await flushPromises()
  expect(shown()).toHaveLength(1)
  await shown()[0]!.get('.picture').trigger('click')
  expect(getPages().at(-1)!.url).toBe(`/${detail}?id=7`)

  switchTab(`/${home}`)
  await flushPromises()
  expect(shown()).toHaveLength(0)
})

test('counts what is unread whenever a tab comes up', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const answers: Record<string, unknown> = { queryUnreadMsgNumById: new TypeError('Failed to fetch') }
  const app = await open(answers)
  const badge = () => app.find('.van-badge').exists() && app.get('.van-badge').text()
  expect(badge()).toBe(false)

  answers.queryUnreadMsgNumById = 31
  switchTab(`/${home}`)
  await flushPromises()
  expect(badge()).toBe('31')
})
