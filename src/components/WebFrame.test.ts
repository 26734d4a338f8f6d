import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import WebFrame from './WebFrame.vue'

const frameOf = (src?: string) => mount(WebFrame, { props: { src } }).find('iframe')

it.each([undefined, '', 'javascript:alert(1)', 'data:text/html,x', 'file:///etc/hosts', '/own/page'])(
  'does not open %j',
  src => expect(frameOf(src).exists()).toBe(false),
)

it('lets a site keep its own storage, but not the app’s', () => {
  expect(frameOf('https://shop.example/').attributes('sandbox')).toContain('allow-same-origin')
  expect(frameOf(`${location.origin}/page`).attributes('sandbox')).not.toContain('allow-same-origin')
})
