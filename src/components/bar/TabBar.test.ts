import { flushPromises, mount } from '@vue/test-utils'
import { createPinia } from 'pinia'
import { expect, test } from 'vitest'
import { bus } from '@/common/bus'
import { getPages, navigateBack, navigateTo, startPages, switchTab } from '@/runtime'
import PageStack from '@/runtime/PageStack.vue'
import TabBar from './TabBar.vue'

const [home, mine, detail] = ['pages/index/home/index', 'pages/user/mine/mine', 'pages/notice/notice-detail']

test('an announcement shows once, over the tab page in view', async () => {
  const pages = [home, mine, detail].map(path => ({ path: path! }))
  startPages({ pages, tabPages: [home!, mine!], guard: () => undefined })
  const app = mount(PageStack, {
    props: { load: () => Promise.resolve({ render: () => null }), tabBar: TabBar },
    global: { plugins: [createPinia()] },
    attachTo: document.body,
  })
  const shown = () => app.findAll('.notice').filter(popup => popup.isVisible())
  switchTab(`/${mine}`)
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
