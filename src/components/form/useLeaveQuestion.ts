import { ref, watch, type Ref } from 'vue'
import { navigateBack, showModal, useBackLayer } from '@/runtime'

/** Makes the back button ask first while going back would cost the person something, which `giveUp` then forgets. */
export function useLeaveQuestion(
  isNeeded: Readonly<Ref<boolean>>,
  content: string,
  giveUp: () => unknown,
  stay = '继续填写',
) {
  const isHeld = ref(false)
  useBackLayer(isHeld, false)
  watch(isNeeded, needed => (isHeld.value = needed), { immediate: true })

  watch(isHeld, async held => {
    if (held || !isNeeded.value) return
    const { confirm } = await showModal({
      title: '提示',
      content,
      confirmText: '返回',
      cancelText: stay,
      danger: true,
    })
    if (!confirm) return void (isHeld.value = isNeeded.value)
    giveUp()
    navigateBack()
  })
}
