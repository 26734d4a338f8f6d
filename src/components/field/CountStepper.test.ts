import { flushPromises, mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { typeKeys } from '@/common/testTyping'
import CountStepper from './CountStepper.vue'

function mountStepper(modelValue: number | undefined, max: number) {
  const stepper = mount(CountStepper, {
    props: {
      modelValue,
      max,
      min: 0,
      'onUpdate:modelValue': (value: unknown) => stepper.setProps({ modelValue: value as number }),
    },
  })
  const input = stepper.get('input')
  return { stepper, input, entered: () => (stepper.emitted('update:modelValue') ?? []).flat() }
}

it.each([2, 0])(
  'leaves a number of 5 alone when only %i are left, until the person counts down',
  async left => {
    const { stepper, input, entered } = mountStepper(5, 9)
    await stepper.setProps({ max: left })
    await input.trigger('focus')
    await input.trigger('blur')
    await stepper.get('[aria-label=增加]').trigger('click')
    expect(entered()).toEqual([])
    expect(input.element.value).toBe('5')

    await stepper.get('[aria-label=减少]').trigger('click')
    await flushPromises()
    expect(entered()).toEqual([left])
    expect(Number(input.element.value)).toBe(left)
  },
)

it('takes no typed number beyond its limit, however often it is typed', async () => {
  const { input, entered } = mountStepper(1, 999)
  for (const _ of [1, 2]) {
    await input.setValue('1200')
    await flushPromises()
    expect(input.element.value).toBe('999')
  }
  expect(entered()).toEqual([999])
})

it.each([
  // Who empties the field has not said anything yet, and who makes 20 of 10 doesn't want 0.
  ['⌫⌫', 10],
  ['⌫⌫12', 12],
  ['⌫⌫08', 8],
  ['⌫⌫0', 0],
  ['⌫⌫12.00', 12],
  ['⌫⌫50', 22],
])('has a number in place of 10 when the keys are %s', async (keys, left) => {
  const { stepper, input, entered } = mountStepper(10, 22)
  await typeKeys(input, keys)
  expect(entered()).not.toContain(0)
  await input.trigger('blur')
  expect(stepper.props('modelValue')).toBe(left)
  expect(Number(input.element.value)).toBe(left)
})

it('begins with the first key where nothing has been chosen', async () => {
  const { stepper, input, entered } = mountStepper(0, 22)
  await input.trigger('focus')
  await input.trigger('blur')
  expect(entered()).toEqual([])
  await typeKeys(input, '5')
  expect(stepper.props('modelValue')).toBe(5)
})

it('says nothing of a number that it has only been given', async () => {
  const { stepper, entered } = mountStepper(8, 14)
  await stepper.setProps({ modelValue: 3, max: 3 })
  await stepper.setProps({ max: 14 })
  expect(entered()).toEqual([])
})
