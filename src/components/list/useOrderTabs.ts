import { computed } from 'vue'
import { useKept, usePage } from '@/runtime'
import type { OrderTab } from './orderTable'

/** Which tab of a list is open, and which state below it; at first the ones with the names or codes of `start`. */
export function useOrderTabs(
  tabs: readonly OrderTab[],
  start: readonly (string | number | undefined)[] = [],
) {
  const { kept = {} } = usePage().page
  const index = useKept('tab', 0)
  const state = useKept<number | undefined>('state', undefined)
  const tab = computed(() => tabs[index.value])

  function open(next: number) {
    index.value = next
    state.value = tabs[next]?.states?.[0]?.value ?? tabs[next]?.state
  }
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

  if (kept.tab === undefined && kept.state === undefined) {
    open(0)
    start.forEach(show)
  }

  return { index, state, tab, open, show }
}
