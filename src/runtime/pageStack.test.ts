import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { defineComponent, h, ref, type Ref } from 'vue'
import PageStack from './PageStack.vue'
import { feedback, showLoading, showModal } from './feedback'
import { getPages, leftPages, topPage } from './openPages'
import { goBack, keep, navigateBack, navigateTo, reLaunch, startPages } from './pageStack'
import { answerPage, onPageHide, onPageShow, useAnswer, useBackLayer, usePage } from './page'
import { isIgnoringTaps } from './ignoreTaps'

enableAutoUnmount(afterEach)
beforeEach(() => void vi.spyOn(console, 'error').mockImplementation(() => {}))

/** Starts on the page "home", over which further pages of the given makes can be opened by name. */
async function start(setups: Record<string, () => void>) {
  startPages({
    pages: ['home', ...Object.keys(setups)].map(path => ({
      path,
      title: path,
      overlay: path === 'dialog' || undefined,
    })),
    tabPages: [],
    guard: () => undefined,
  })
  reLaunch('/home')
  const load = async (path: string) => {
    const name = path.slice(1)
    return defineComponent({ setup: () => setups[name]?.(), render: () => h('p', `content of ${name}`) })
  }
  const draw = () => mount(PageStack, { props: { load, tabBar: {} }, attachTo: document.body })
  const view = draw()
  await flushPromises()
  return {
    view,
    /** What a reload does: the pages are built anew. */
    async reload() {
      view.unmount()
      const reloaded = draw()
      await flushPromises()
      return reloaded
    },
    shown: () =>
      view
        .findAll('main')
        .find(page => page.isVisible())!
        .text(),
    async open(name: string) {
      navigateTo(`/${name}`)
      await flushPromises()
    },
  }
}

it('offers another try for a page that fails, and spares the others', async () => {
  let attempts = 0
  const { view, shown, open } = await start({
    fragile() {
      if (!attempts++) throw new Error('No data')
    },
  })
  await open('fragile')
  expect(shown()).toContain('页面出错了')
  await view.get('.page-notice button').trigger('click')
  await flushPromises()
  expect(shown()).toBe('content of fragile')
  navigateBack()
  await flushPromises()
  expect(shown()).toBe('content of home')
})

it('leaves a page whatever its hooks do, and forgets them with it', async () => {
  const calls: string[] = []
  const hook = (name: string) => () => {
    calls.push(name)
    throw new Error(name)
  }
  const { view, shown, open } = await start({
    stubborn() {
      onPageShow(hook('show'))
      onPageHide(hook('hide'))
    },
  })
  await open('stubborn')
  const { hooks } = topPage.value!
  navigateBack()
  await flushPromises()
  expect(calls).toEqual(['show', 'hide'])
  expect(shown()).toBe('content of home')
  expect(view.findAll('main')).toHaveLength(1)
  expect(Object.values(hooks).filter(({ size }) => size)).toEqual([])
})

it('tells a page that it has come up when a dialog has been quicker', async () => {
  const onShow = vi.fn()
  await start({ list: () => onPageShow(onShow), dialog: () => {} })
  navigateTo('/list')
  navigateTo('/dialog')
  await flushPromises()
  expect(onShow).toHaveBeenCalledOnce()
})

it('shows no form again whose work was done while another page covered it', async () => {
  let leavePage!: ReturnType<typeof usePage>['leavePage']
  const { open, shown } = await start({ form: () => ({ leavePage } = usePage()), message: () => {} })
  await open('form')
  await open('message')
  await leavePage()
  await flushPromises()
  expect(shown()).toBe('content of message')
  navigateBack()
  await flushPromises()
  expect(shown()).toBe('content of home')
})

it('closes by the escape key a page that lies over another one, and no other', async () => {
  const { open } = await start({ list: () => {}, dialog: () => {} })
  await open('list')
  await open('dialog')
  const escape = () => {
    document.body.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', bubbles: true }))
    return topPage.value!.title
  }
  expect([escape(), escape()]).toEqual(['list', 'list'])
})

it('gives the back button to what lies over the page in view', async () => {
  const popups: Record<string, Ref<boolean>> = {}
  const popup = () => {
    const isOpen = ref(false)
    useBackLayer(isOpen)
    popups[usePage().page.title] = isOpen
  }
  const { open } = await start({ list: popup, detail: popup })
  await open('list')
  await open('detail')
  popups.detail!.value = true
  // What the page below has been waiting for arrives late.
  popups.list!.value = true
  const back = () => [goBack(), topPage.value!.title, popups.list!.value, popups.detail!.value]
  expect(back()).toEqual([true, 'detail', true, false])
  expect(back()).toEqual([true, 'list', true, false])
  expect(back()).toEqual([true, 'list', false, false])
  expect(back()).toEqual([true, 'home', false, false])
  expect(goBack()).toBe(false)
})

it.each([
  ['comes up or goes', true],
  ['only waits for the back button', false],
])('takes off the tap that was meant for what stood there before something %s', async (_, isSeen) => {
  vi.useFakeTimers()
  const isOpen = ref(false)
  const { open } = await start({ list: () => useBackLayer(isOpen, isSeen) })
  await open('list')
  await vi.advanceTimersByTimeAsync(1000)
  for (const state of [true, false]) {
    isOpen.value = state
    expect(isIgnoringTaps.value).toBe(isSeen)
    await vi.advanceTimersByTimeAsync(400)
    expect(isIgnoringTaps.value).toBe(false)
  }
  vi.useRealTimers()
})

it('hears an answer once, after what had been entered before a reload is back', async () => {
  const heard: unknown[] = []
  let restore = () => {}
  const { open } = await start({
    picker: () => {},
    form() {
      usePage().page.restored = new Promise<void>(resolve => (restore = resolve))
      useAnswer('/picker', answer => heard.push(answer))
    },
  })
  await open('form')
  const pages = getPages()
  await open('picker')
  const left = topPage.value!
  navigateBack()
  await open('picker')
  const picker = topPage.value!
  answerPage(left, 'too late')
  expect(topPage.value).toBe(picker)
  answerPage(picker, 'chosen')
  answerPage(picker, 'chosen twice')
  expect(getPages()).toEqual(pages)
  await flushPromises()
  expect(heard).toEqual([])
  restore()
  await flushPromises()
  expect(heard).toEqual(['chosen'])
})

it('returns to its place as its content comes after a reload, until somebody touches it', async () => {
  const { view, reload } = await start({})
  const place = view.get('main')
  place.element.scrollTop = 500
  await place.trigger('scroll')
  await expect.poll(() => history.state.pages[0].top).toBe(500)

  const { element } = (await reload()).get('main')
  async function grow() {
    element.scrollTop = 80
    element.append(document.createElement('p'))
    await flushPromises()
    return element.scrollTop
  }
  expect([await grow(), await grow()]).toEqual([500, 500])
  // It may not reach as far any more.
  element.scrollTop = 80
  element.dispatchEvent(new Event('pointerdown', { bubbles: true }))
  await expect.poll(() => history.state.pages[0].top).toBe(80)
  expect(await grow()).toBe(80)
})

it('keeps the last of many changes without writing each: a browser refuses the next page after too many', async () => {
  const { open } = await start({ list: () => {} })
  await open('list')
  const write = vi.spyOn(history, 'replaceState')
  for (let letter = 1; letter <= 100; letter++) keep(topPage.value!, 'word', letter)
  await expect.poll(() => history.state.pages[1].kept?.word).toBe(100)
  expect(write.mock.calls.length).toBeLessThan(20)

  keep(topPage.value!, 'word', 'last')
  // The phone stops the clock of an app that nobody sees, and may close it.
  vi.spyOn(document, 'hidden', 'get').mockReturnValue(true)
  document.dispatchEvent(new Event('visibilitychange'))
  await flushPromises()
  expect(history.state.pages[1].kept.word).toBe('last')
})

it('takes a question away with the page that asked, as if it had been dismissed', async () => {
  const { open } = await start({ form: () => {} })
  await open('form')
  const answer = showModal({ content: '确定返回?' })
  showLoading('正在上传...')
  expect(feedback.loadings.at(-1)!.page).toBe(topPage.value!.id)
  await open('home')
  expect(feedback.modals).toHaveLength(1)
  reLaunch('/home')
  expect(await answer).toEqual({ confirm: false, value: '' })
  expect(feedback.modals).toEqual([])
})

it.each([
  ['another way to the same record', 'order?source=back&id=7', 'order?id=7&tabKey=audit', true],
  ['another kind of id', 'order?id=7', 'order?id=7&idType=purchaseId', false],
  ['another kind of record', 'order?type=1&id=7', 'order?type=2&id=7', false],
  ['a list with other filters', 'order?state=1', 'order', false],
])(
  'looks whether a page that the end of a session has closed is the same: %s',
  async (_, left, address, isSame) => {
    const { open } = await start({ order: () => {} })
    leftPages.value = [{ url: `/${left}`, kept: { remark: '偏多' } }]
    await open(address)
    expect(Boolean(topPage.value!.kept)).toBe(isSame)
    leftPages.value = []
  },
)
