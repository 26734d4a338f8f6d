import { flushPromises, mount } from '@vue/test-utils'
import { expect, vi } from 'vitest'
import { defineComponent, h, type Component } from 'vue'
import { navigateHelper, pageTable, usePageAnswer, type PageAnswers, type RouteKey } from '@/router'
import { answerPage as answer, getPages, navigateTo, reLaunch, startPages, topPage } from '@/runtime'
import FeedbackDialogs from '@/runtime/FeedbackDialogs.vue'
import PageStack from '@/runtime/PageStack.vue'

type Listeners = { [Key in keyof PageAnswers]?: (answer: PageAnswers[Key]) => void }

/** Lets what has begun come to its end, with fake timers also what waits for a moment. */
export const settle = (time = 1000) =>
  vi.isFakeTimers() ? vi.advanceTimersByTimeAsync(time) : flushPromises()

/** For tests: answers as the page `key` does, which somebody has just opened. */
export function answerPage<Key extends keyof PageAnswers>(key: Key, value: PageAnswers[Key]) {
  expect(topPage.value!.path).toBe(navigateHelper[key as RouteKey])
  answer(topPage.value!, value)
}

/** For tests: opens a page, with what it is handed, over one that hears its answers. */
export async function openTestPage(
  page: Component,
  address: string,
  listeners: Listeners = {},
  record?: unknown,
) {
  const below = defineComponent({
    setup() {
      for (const key of Object.keys(listeners) as (keyof PageAnswers)[])
        usePageAnswer(key, listeners[key] as (answer: unknown) => void)
      return () => null
    },
  })
  startPages({ pages: pageTable, tabPages: [], guard: () => undefined })
  const load = async (path: string) => (address.startsWith(path) ? page : below)
  const view = mount(() => [h(PageStack, { tabBar: below, load }), h(FeedbackDialogs)])
  reLaunch(navigateHelper.setting)
  await flushPromises()
  navigateTo(address, record)
  await settle()

  const buttons = () => view.findAll('button').filter(button => button.isVisible())
  /** Taps the first button with this text; what comes of that may still be on its way. */
  async function tapAtOnce(text: string) {
    const button = buttons().find(one => one.text().includes(text) || one.attributes('aria-label') === text)
    if (!button) throw new Error(`There is no button "${text}"`)
    // Right after a tap a button takes no other.
    if (button.classes('resting')) await vi.waitFor(() => expect(button.classes('resting')).toBe(false))
    await button.trigger('click')
    await flushPromises()
  }
  return {
    view,
    isOpen: () => getPages().length === 2,
    tapAtOnce,
    tap: async (text: string) => (await tapAtOnce(text), await settle()),
  }
}
