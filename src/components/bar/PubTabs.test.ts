import { mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { isIgnoringTaps } from '@/runtime/ignoreTaps'
import PubTabs from './PubTabs.vue'

it.each([
  ['takes off the tap under which a long row brings another tab', 500, true],
  ['lets people leaf through a short row at once', 300, false],
])('%s', async (_, scrollWidth, isShielded) => {
  vi.spyOn(HTMLElement.prototype, 'clientWidth', 'get').mockReturnValue(300)
  vi.spyOn(HTMLElement.prototype, 'scrollWidth', 'get').mockReturnValue(scrollWidth)
  isIgnoringTaps.value = false
  const row = mount(PubTabs, { props: { list: [{ name: '轴承' }, { name: '皮带' }] } })
  await row.findAll('button')[1]!.trigger('click')
  expect(isIgnoringTaps.value).toBe(isShielded)
})
