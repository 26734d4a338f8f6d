import { flushPromises, mount } from '@vue/test-utils'
import { beforeEach, expect, it, vi } from 'vitest'
import WebFrame from './WebFrame.vue'

beforeEach(
  () =>
    void vi.stubGlobal(
      'fetch',
      vi.fn(async () => new Response()),
    ),
)

const frameOf = (src?: string) => mount(WebFrame, { props: { src } }).find('iframe')

it.each([undefined, '', 'javascript:alert(1)', 'data:text/html,x', 'file:///etc/hosts', '/own/page'])(
  'does not open %j',
  src => expect(frameOf(src).exists()).toBe(false),
)

it('lets a site keep its own storage, but not the app’s', () => {
  expect(frameOf('https://shop.example/').attributes('sandbox')).toContain('allow-same-origin')
  expect(frameOf(`${location.origin}/page`).attributes('sandbox')).not.toContain('allow-same-origin')
})

it('says that a page has not come, and tries again', async () => {
  vi.mocked(fetch).mockRejectedValueOnce(new TypeError('offline'))
  const frame = mount(WebFrame, { props: { src: 'https://shop.example/' } })
  await flushPromises()
  expect(frame.find('iframe').exists()).toBe(false)
  await frame.get('button').trigger('click')
  await flushPromises()
  expect(frame.find('iframe').exists()).toBe(true)
})
