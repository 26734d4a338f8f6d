import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { typeKeys } from '@/common/testTyping'
import BasicInput from './BasicInput.vue'

it('shows a password that was typed, and no rest of a remembered one', async () => {
  const field = mount(BasicInput, {
    props: {
      type: 'password' as const,
      placeholder: '请输入密码',
      modelValue: 'remembered',
      'onUpdate:modelValue': (modelValue: string) => field.setProps({ modelValue }),
    },
  })
  const input = field.get('input')
  const eye = () => field.find('[aria-label=显示密码]')
  expect(eye().exists()).toBe(false)

  await input.trigger('beforeinput')
  expect(input.element.value).toBe('')
  await input.setValue('typed')
  await eye().trigger('click')
  expect(input.attributes('type')).toBe('text')
  await field.setProps({ modelValue: 'remembered' })
  expect(input.attributes('type')).toBe('password')
})

function open(type: 'password' | 'tel' | 'code', maxlength?: number) {
  const field = mount(BasicInput, {
    props: {
      type,
      maxlength,
      placeholder: '',
      modelValue: '',
      'onUpdate:modelValue': (modelValue: string) => field.setProps({ modelValue }),
    },
  })
  return { field, input: field.get('input') }
}

it('keeps the beginning of a shown password while a keyboard composes the rest', async () => {
  const { field, input } = open('password')
  await typeKeys(input, 'De')
  await field.get('[aria-label=显示密码]').trigger('click')
  await input.trigger('compositionstart')
  for (const word of ['m', 'mo']) {
    await input.trigger('beforeinput')
    input.element.value = `De${word}`
    await input.trigger('input', { isComposing: true })
    expect(input.attributes('type')).toBe('text')
    expect(field.props('modelValue')).toBe(`De${word}`)
  }
})

it.each([
  ['tel', 11, '+86 138 0000 0001', '13800000001'],
  ['code', 6, '【砺岚】验证码012345，5分钟内有效', '012345'],
] as const)('takes from the clipboard what a "%s" of %i digits needs', async (type, most, pasted, digits) => {
  const { field, input } = open(type, most)
  await input.setValue(pasted)
  expect(field.props('modelValue')).toBe(digits)
  // A key too many pushes no digit out.
  await typeKeys(input, '9')
  expect(input.element.value).toBe(digits)
})
