import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { defineComponent } from 'vue'
import CountTextArea from './CountTextArea.vue'
import CountVoiceArea from './CountVoiceArea.vue'

it('counts a text that is longer than the limit, and asks for a missing one', async () => {
  const field = mount(CountTextArea, { props: { modelValue: '字'.repeat(35), showWarn: true } })
  expect(field.get('.count').text()).toBe('35/30')
  expect(field.find('[aria-invalid=true]').exists()).toBe(false)

  await field.setProps({ modelValue: null })
  expect(field.get('.count').text()).toBe('0/30')
  expect(field.get('[aria-invalid=true]').attributes('placeholder')).toBe('请输入失败原因')
})

const VoiceButton = defineComponent({ emits: ['getVoiceText'], template: '<i />' })

it('puts spoken text right behind the typed one, as far as there is room', async () => {
  const field = mount(CountVoiceArea, {
    props: { modelValue: '主轴' },
    global: { stubs: { VoiceButton } },
  })
  await field.getComponent(VoiceButton).vm.$emit('getVoiceText', '异响')
  expect(field.emitted('update:modelValue')).toEqual([['主轴异响']])
  expect(field.emitted('getVoiceText')).toEqual([['主轴异响']])

  await field.setProps({ modelValue: '刀库', maxlength: 3 })
  await field.getComponent(VoiceButton).vm.$emit('getVoiceText', '异响')
  expect(field.emitted('getVoiceText')!.at(-1)).toEqual(['刀库异'])
})
