import { computed, ref } from 'vue'
import type { OrderTab } from './orderTable'

/** Which tab of a list is open, and which state below it. */
export function useOrderTabs(tabs: readonly OrderTab[]) {
  const index = ref(0)
  const state = ref<number>()
  const tab = computed(() => tabs[index.value])

  function open(next: number) {
    index.value = next
    state.value = tabs[next]?.states?.[0]?.value ?? tabs[next]?.state
  }
  open(0)

  /** Opens the tab of this name, or the state by its name or code; anything else changes nothing. */
  function show(wanted?: string | number) {
    for (const [place, { name, states = [], state: own }] of tabs.entries()) {
      const found = states.find(({ text, value }) => text === wanted || String(value) === String(wanted))
      const isMeant = name === wanted || (own !== undefined && String(own) === String(wanted))
      if (!found && !isMeant) continue
      open(place)
      if (found) state.value = found.value
      return
    }
  }

  return { index, state, tab, open, show }
}
