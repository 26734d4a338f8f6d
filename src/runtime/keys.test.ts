import { enableAutoUnmount, mount } from '@vue/test-utils'
import { Calendar, Picker, Radio, RadioGroup, Switch } from 'vant'
import { afterEach, beforeAll, expect, it, vi } from 'vitest'
import { h, nextTick, ref, type VNode } from 'vue'
import { listenToKeys, showWork, type Page } from '.'
import PageLoading from './PageLoading.vue'
import { stack } from './openPages'

enableAutoUnmount(afterEach)
beforeAll(listenToKeys)

const draw = (render: () => VNode) => mount({ render }, { attachTo: document.body })

async function press(...keys: string[]) {
  for (const key of keys) {
    document.activeElement!.dispatchEvent(
      new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true }),
    )
    await nextTick()
  }
}

it('goes round the radio buttons by arrows, and past them by the tab key', async () => {
  const chosen = ref<number>()
  const choose = (value: number) => (chosen.value = value)
  const view = draw(() =>
    h(RadioGroup, { modelValue: chosen.value, 'onUpdate:modelValue': choose }, () =>
      [1, 2, 3].map(name => h(Radio, { name, disabled: name === 2 })),
    ),
  )
  const stops = () => view.findAll('[tabindex="0"]').map(({ element }) => element)
  const radios = view.findAll('[role=radio]').map(({ element }) => element as HTMLElement)
  await press('Tab')
  expect(stops()).toEqual([radios[0]])
  radios[0]!.focus()
  await press(' ')
  expect(chosen.value).toBe(1)
  await press('ArrowLeft')
  expect([chosen.value, document.activeElement]).toEqual([3, radios[2]])
  await press('Tab')
  expect(stops()).toEqual([radios[2]])
  await press('ArrowDown')
  expect(chosen.value).toBe(1)
  // The browser's way back.
  radios[0]!.dispatchEvent(new KeyboardEvent('keydown', { key: 'ArrowLeft', altKey: true, bubbles: true }))
  expect(chosen.value).toBe(1)
})

it('turns a wheel by arrows and takes what it shows by the enter key', async () => {
  const confirm = vi.fn<(choice: { selectedValues: number[] }) => void>()
  const columns = [1, 2, 3].map(value => ({ text: `${value}月`, value }))
  const view = draw(() => h(Picker, { columns, modelValue: [2], onConfirm: confirm }))
  await press('Tab')
  view.get<HTMLElement>('li[tabindex="0"]').element.focus()
  await press('ArrowUp', 'ArrowUp', 'ArrowDown', 'ArrowDown', 'Enter')
  await nextTick()
  expect(confirm.mock.calls.map(([{ selectedValues }]) => selectedValues)).toEqual([[3]])
})

it('looks for a day by arrows, and takes it by the enter key', async () => {
  const confirm = vi.fn<(day: Date) => void>()
  const [minDate, defaultDate] = [new Date(2026, 0, 1), new Date(2026, 2, 10)]
  const options = { poppable: false, showConfirm: false, switchMode: 'month', minDate, defaultDate } as const
  const view = draw(() => h(Calendar, { ...options, onConfirm: confirm }))
  await press('Tab')
  view.get<HTMLElement>('[role=gridcell][tabindex="0"]').element.focus()
  await press('ArrowDown', 'ArrowLeft')
  expect(confirm).not.toHaveBeenCalled()
  await press('Enter')
  expect(confirm).toHaveBeenCalledExactlyOnceWith(new Date(2026, 2, 16))
})

it('turns a switch by the space bar alone: a scanner ends each code with the enter key', async () => {
  const turn = vi.fn<(isOn: boolean) => void>()
  const view = draw(() => h(Switch, { 'onUpdate:modelValue': turn }))
  view.get<HTMLElement>('[role=switch]').element.focus()
  await press('Enter', 'Enter')
  expect(turn).not.toHaveBeenCalled()
  await press(' ')
  expect(turn).toHaveBeenCalledExactlyOnceWith(true)
})

it('presses nothing below the cover of a page that is at work, but for its title bar', async () => {
  const page = { id: '1' } as Page
  stack.value = [page]
  const pressed = vi.fn<(name: string) => void>()
  const name = (text: string) => h('button', { class: text, onClick: () => pressed(text) })
  const view = draw(() =>
    h('section', { class: 'page' }, [
      h('main', [h('header', { class: 'title-bar' }, name('back')), name('order')]),
      h(PageLoading, { page }),
    ]),
  )
  const pressAll = async () => {
    await nextTick()
    for (const button of view.findAll('button')) button.element.click()
  }
  let answer = () => {}
  const work = showWork(() => new Promise<void>(resolve => (answer = resolve)))
  await pressAll()
  expect(pressed.mock.calls).toEqual([['back']])
  answer()
  await work
  await pressAll()
  expect(pressed.mock.calls).toEqual([['back'], ['back'], ['order']])
  stack.value = []
})
