import { enableAutoUnmount, mount } from '@vue/test-utils'
import { afterEach, expect, it, vi } from 'vitest'
import { nextTick } from 'vue'
import PageLoading from './PageLoading.vue'
import { feedback, showModal } from './feedback'
import { stack, type Page } from './openPages'
import { patience, showWork } from './work'

enableAutoUnmount(afterEach)
afterEach(() => {
  stack.value = []
  vi.useRealTimers()
})

it('covers the page from the tap on, shows the spinner after a moment, and leaves a question to the person', async () => {
  vi.useFakeTimers()
  const page = { id: '1' } as Page
  stack.value = [page]
  const view = mount(PageLoading, { props: { page } })
  const seen = async (time = 0) => {
    await vi.advanceTimersByTimeAsync(time)
    await nextTick()
    return view.find('.spinner').exists() ? 'spinner' : view.find('.loading').exists() ? 'cover' : 'page'
  }

  let answer = () => {}
  const answered = () => new Promise<void>(resolve => (answer = resolve))
  const work = showWork(async () => {
    await answered()
    await showModal({ content: '确定提交？' })
    await answered()
  })
  expect([await seen(), await seen(patience)]).toEqual(['cover', 'spinner'])
  answer()
  expect([await seen(), await seen(patience)]).toEqual(['page', 'page'])

  // What the question itself asks the backend for is work again.
  const check = showWork(answered)
  expect(await seen()).toBe('cover')
  answer()
  await check
  expect(await seen()).toBe('page')

  feedback.modals[0]!.answer({ confirm: true, value: '' })
  expect([await seen(patience - 1), await seen(1)]).toEqual(['cover', 'spinner'])
  stack.value = [page, { id: '2' } as Page]
  answer()
  await work
  expect(await seen()).toBe('page')
})
