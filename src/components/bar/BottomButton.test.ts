import { mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import { isIgnoringTaps } from '@/runtime/ignoreTaps'
import { useLoginStore } from '@/store/modules/loginStore'
import BottomButton, { type BottomButtonOption } from './BottomButton.vue'
import { followTaps } from './useStrayTaps'

followTaps()

beforeEach(() => {
  isIgnoringTaps.value = false
  vi.useFakeTimers()
  setActivePinia(createPinia())
})
afterEach(() => void vi.useRealTimers())

const action = (title: string, more: Partial<BottomButtonOption> = {}) => ({ title, click: vi.fn(), ...more })
const open = (options: BottomButtonOption[]) => mount(BottomButton, { props: { options } })
const labels = (bar: ReturnType<typeof open>) => bar.findAll('button').map(button => button.text())

test('shows what state and permissions allow, the first action at the right', () => {
  useLoginStore().btnPermission = { 808: { id: 808 } }
  const bar = open([
    action('同意', { isShow: false }),
    action('提交', { isShow: true, permission: 808 }),
    action('转派', { isShow: true, permission: 809 }),
    action('取消', { isShow: undefined }),
    action('挂起'),
  ])
  expect(labels(bar)).toEqual(['挂起', '提交'])
  expect(bar.get('.van-button--primary').text()).toBe('提交')
})

test('shows nothing without an allowed action', () => {
  expect(
    open([action('提交', { permission: 1 })])
      .find('div')
      .exists(),
  ).toBe(false)
})

test('puts the fourth action into the menu', async () => {
  const options = ['A', 'B', 'C', 'D'].map(title => action(title))
  const bar = open(options)
  expect(labels(bar)).toEqual(['C', 'B', 'A', '⋯'])
  await bar.get('.more').trigger('click')
  await bar.get('[role=menuitem]').trigger('click')
  expect(options[3]!.click).toHaveBeenCalledOnce()
  expect(bar.find('[role=menuitem]').exists()).toBe(false)
})

test.each([
  ['takes off the taps that follow within a second', action('催促师傅'), 1],
  ['leaves taps alone that lead on one after the other', action('下一项', { isRepeatable: true }), 4],
])('%s', async (_, option, expected) => {
  const bar = open([option])
  const button = bar.get('.button')
  const settled: boolean[] = []
  for (const isKey of [false, false, true, false]) {
    // A spinner may take the tap by now.
    if (!isKey) dispatchEvent(new MouseEvent('pointerdown'))
    if (isKey || !button.classes('resting')) await button.trigger('click')
    settled.push(isIgnoringTaps.value)
    vi.advanceTimersByTime(600)
  }
  expect(option.click).toHaveBeenCalledTimes(expected)
  // What the first tap has opened takes the next one.
  expect(settled).toEqual([expected === 1, false, false, false])
  vi.advanceTimersByTime(1000)
  await button.trigger('click')
  expect(option.click).toHaveBeenCalledTimes(expected + 1)
})

test('takes no taps that began before it came up', async () => {
  const tap = (clientX: number) =>
    dispatchEvent(new MouseEvent('pointerdown', { clientX, clientY: innerHeight - 30 }))
  tap(100)
  const button = open([action('提交')]).get('.button')
  for (const [wait, x, isResting] of [
    [500, 100, true],
    [500, 110, true],
    [500, 300, false],
    [700, 100, false],
  ] as const) {
    vi.advanceTimersByTime(wait)
    tap(x)
    await nextTick()
    expect(button.classes('resting')).toBe(isResting)
  }
})

test('what moves is another button, and takes no tap at first', async () => {
  const bar = open([action('撤回'), action('取消')])
  const withdrawal = () => bar.findAll('.button').find(button => button.text() === '撤回')!.element
  const before = withdrawal()
  await bar.setProps({ options: [action('同意'), action('撤回')] })
  expect(withdrawal()).not.toBe(before)
})

test('a steady bar keeps the places of its buttons from the first to the last step', async () => {
  const steps = (index: number) => [
    action('提交', { isShow: index !== 1 }),
    action('下一项', { isShow: index < 2, isRepeatable: true }),
    action('上一项', { isShow: index > 0, isRepeatable: true }),
    action('申请转派'),
  ]
  const bar = mount(BottomButton, { props: { options: steps(0), steady: true } })
  const usable = () => bar.findAll('.button:not(:disabled)').map(button => button.text())
  const places = ['上一项', '下一项', '提交', '⋯']
  for (const [index, expected] of [
    ['下一项', '提交'],
    ['上一项', '下一项'],
    ['上一项', '提交'],
  ].entries()) {
    await bar.setProps({ options: steps(index) })
    expect(labels(bar)).toEqual(places)
    expect(usable()).toEqual(expected)
  }
})

test('leaves the field before it acts, so that what is typed there counts', async () => {
  const field = document.body.appendChild(document.createElement('input'))
  const leave = vi.fn()
  field.addEventListener('blur', leave)
  field.focus()
  const click = vi.fn()
  await open([action('提交', { click })])
    .get('button')
    .trigger('click')
  expect(leave).toHaveBeenCalledBefore(click)
})
