import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { typeKeys } from '@/common/testTyping'
import { feedback } from '@/runtime'
import EasyInput from './EasyInput.vue'

type Type = 'number' | 'digit' | 'tel'

function open(type: Type, modelValue = '') {
  const field = mount(EasyInput, {
    props: {
      type,
      maxlength: 11,
      modelValue,
      'onUpdate:modelValue': value => field.setProps({ modelValue: value as string }),
    },
  })
  return { field, input: field.get('input'), value: () => field.props('modelValue') }
}

it.each<[Type, string, string]>([
  ['tel', '138 0000 0001', '13800000001'],
  ['tel', '+86 138-0000-0001', '13800000001'],
  ['tel', '１３８００００００００', '13800000000'],
  ['tel', '方志衡 13800000001 转 5', '13800000001'],
  ['number', '12.000000000', '12'],
  ['number', '1,200', '1200'],
  ['number', '１２个', '12'],
  ['digit', '12。5', '12.5'],
  ['digit', '¥12,800,000', '12800000'],
  ['digit', '￥１２．５０ 元', '12.50'],
])('in a field for a "%s" takes a pasted %s for %s', async (type, pasted, meant) => {
  const { input, value } = open(type)
  await input.setValue(pasted)
  expect([value(), input.element.value]).toEqual([meant, meant])
})

it.each<[Type, string, string]>([
  ['number', '12.5', '请输入整数'],
  ['digit', '3-5', '请输入数字'],
  ['digit', '1.5万', '请输入数字'],
  ['digit', 'BJ440002', '请输入数字'],
  ['digit', '128,000,000,000', '最多输入11位'],
  ['tel', '13800000001 13900000001', '最多输入11位'],
])('in a field for a "%s" leaves a pasted %s out, and says why', async (type, pasted, reason) => {
  const { input, value } = open(type, '7')
  await input.setValue(pasted)
  expect([value(), input.element.value]).toEqual(['7', '7'])
  expect(feedback.toast?.text).toBe(reason)
})

it.each<[Type, string, string]>([
  ['number', '12.5', '12'],
  ['number', '12.00', '12'],
  ['digit', '.', ''],
  ['tel', '+8613800000001', '13800000001'],
  ['tel', '138000000012⌫3', '13800000003'],
  ['tel', '86101234', '86101234'],
])('in a field for a "%s" reads the keys %s as %s', async (type, keys, meant) => {
  const { input, value } = open(type)
  await typeKeys(input, keys)
  await input.trigger('blur')
  expect([value(), input.element.value]).toEqual([meant, meant])
})

it('still replaces the selected number after a wrong key', async () => {
  const { input } = open('number', '12')
  const { element } = input
  element.value = '-'
  await input.trigger('input', { data: '-' })
  expect([element.value, element.selectionStart, element.selectionEnd]).toEqual(['12', 0, 2])
})
