import { computed, onBeforeUnmount, ref, watch } from 'vue'
import { watchKeyboard } from '@/platform/keyboard'
import { storage } from '@/platform/storage'
import { ignoreTaps, useBackLayer } from '@/runtime'

type Panel = 'emoji' | 'more'

const heightKey = 'keyboardHeight'
/** A keyboard comes within this time, if the phone has one. */
const patience = 600

/**
 * What opens below the input, in the place of the keyboard and as high as that: the input stays where it is when the one
 * follows the other.
 */
export function usePanels() {
  const panel = ref<Panel>()
  const keyboardHeight = ref(storage.get<number>(heightKey) ?? 300)
  const currentKeyboardHeight = ref(0)
  const isAwaited = ref(false)
  let timer: ReturnType<typeof setTimeout> | undefined

  const unwatch = watchKeyboard(height => {
    currentKeyboardHeight.value = height
    if (!height) return
    isAwaited.value = false
    if (height === keyboardHeight.value) return
    keyboardHeight.value = height
    storage.set(heightKey, height, { until: 'uninstall' })
  })
  onBeforeUnmount(() => {
    unwatch()
    clearTimeout(timer)
  })

  const isOpen = computed({ get: () => Boolean(panel.value), set: () => (panel.value = undefined) })
  useBackLayer(isOpen, false)
  // Whoever chats taps sooner than elsewhere.
  watch(isOpen, () => ignoreTaps(250))

  return {
    panel,
    /** What the keyboard doesn't fill already. */
    height: computed(() =>
      panel.value || isAwaited.value ? Math.max(0, keyboardHeight.value - currentKeyboardHeight.value) : 0,
    ),
    toggle(wanted: Panel) {
      panel.value = panel.value === wanted ? undefined : wanted
      // The keyboard makes room.
      if (panel.value) (document.activeElement as HTMLElement | null)?.blur()
    },
    /** The text box has the focus: the room stays until the keyboard fills it. */
    giveWay() {
      if (!panel.value) return
      panel.value = undefined
      isAwaited.value = matchMedia('(pointer: coarse)').matches
      clearTimeout(timer)
      timer = setTimeout(() => (isAwaited.value = false), patience)
    },
  }
}
