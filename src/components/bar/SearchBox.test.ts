import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import SearchBox from './SearchBox.vue'

it('searches for the whole word, also while the keyboard holds it open, and for no blanks', async () => {
  const box = mount(SearchBox, {
    attachTo: document.body,
    props: { modelValue: '', 'onUpdate:modelValue': modelValue => box.setProps({ modelValue }) },
  })
  const input = box.get('input')
  input.element.focus()
  await input.trigger('compositionstart')
  input.element.value = ' BJ44'
  await input.trigger('input')
  expect(box.props('modelValue')).toBe('')
  // Leaving the field ends the word.
  input.element.addEventListener('blur', () => input.element.dispatchEvent(new Event('compositionend')), true)
  await input.trigger('keypress', { keyCode: 13 })
  expect(box.emitted('search')).toEqual([['BJ44']])
  expect(input.element.value).toBe('BJ44')
})
