import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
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
