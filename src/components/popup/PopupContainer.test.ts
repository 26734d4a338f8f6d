import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { defineComponent, nextTick, ref } from 'vue'
import PopupContainer, { usePopup, type Popup } from './PopupContainer.vue'

function open(maskClick?: boolean) {
  const show = ref(true)
  let popup: Popup | undefined
  const Shell = defineComponent({ setup: () => void (popup = usePopup()), template: '<p />' })
  const page = mount(
    defineComponent({
      components: { PopupContainer, Shell },
      setup: () => ({ show, maskClick }),
      template: '<PopupContainer v-model:show="show" :mask-click="maskClick"><Shell /></PopupContainer>',
    }),
  )
  return { show, popup: popup!, tapMask: () => page.get('.van-overlay').trigger('click') }
}

it.each([
  { maskClick: undefined, stays: false },
  { maskClick: false, stays: true },
])('stays open at a tap beside it: $stays', async ({ maskClick, stays }) => {
  const { show, tapMask } = open(maskClick)
  await tapMask()
  expect(show.value).toBe(stays)
})

it('stays open when its content closes and opens it at once', async () => {
  const { show, popup } = open()
  popup.close()
  popup.open()
  await nextTick()
  expect(show.value).toBe(true)
})
