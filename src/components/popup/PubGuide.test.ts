import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it } from 'vitest'
import { h } from 'vue'
import { storage } from '@/platform/storage'
import { reLaunch, startPages } from '@/runtime'
import PageStack from '@/runtime/PageStack.vue'
import PubGuide from './PubGuide.vue'

enableAutoUnmount(afterEach)
beforeEach(() => storage.remove('tour'))

const step = (title: string) => ({ el: `.${title}`, title, tips: '' })

/** A page with some of the elements that the guide wants to show. */
async function open(elements: string[], titles: string[]) {
  const guide = { name: 'tour', guideList: titles.map(step) }
  const page = () => [...elements.map(name => h('b', { class: name })), h(PubGuide, { step: guide })]
  startPages({ pages: [{ path: 'home' }], tabPages: [], guard: () => undefined })
  reLaunch('/home')
  const view = mount(PageStack, {
    props: { load: async () => ({ render: page }), tabBar: {} },
    attachTo: document.body,
  })
  await flushPromises()
  return {
    text: () => view.find('.pub-guide').exists() && view.get('.pub-guide').text(),
    next: () => view.get('.pub-guide .next').trigger('click'),
  }
}

it('shows what is there, step by step, and only once', async () => {
  const titles = ['scan', 'missing', 'report', 'gone']
  const guide = await open(['scan', 'report'], titles)
  expect(guide.text()).toMatch(/操作指导（1\/4）scan.*跳过.*下一步/)
  await guide.next()
  expect(guide.text()).toMatch(/操作指导（3\/4）report完成/)
  await guide.next()
  expect(guide.text()).toBe(false)
  expect((await open(['scan'], titles)).text()).toBe(false)
})

it('comes another time when the page has nothing to show yet', async () => {
  expect((await open([], ['scan'])).text()).toBe(false)
  expect((await open(['scan'], ['scan'])).text()).toContain('完成')
})
