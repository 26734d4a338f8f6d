import { computed } from 'vue'
import { useKept } from '@/runtime'
import type { OrderTab } from './orderTable'

/** An open tab, and the state that is open below it. */
interface Place {
  index: number
  state?: number
}

/** Which tab of a list is open, and which state below it; at first the ones with the names or codes of `start`. */
export function useOrderTabs(
  tabs: readonly OrderTab[],
  start: readonly (string | number | undefined)[] = [],
) {
  const beginningOf = (index: number): Place => ({
    index,
    state: tabs[index]?.states?.[0]?.value ?? tabs[index]?.state,
  })

  /** The tab of this name, or the state by its name or code. */
  function find(wanted?: string | number): Place | undefined {
    for (const [index, { name, states = [], state: own }] of tabs.entries()) {
      const found = states.find(({ text, value }) => text === wanted || String(value) === String(wanted))
      if (found) return { index, state: found.value }
      if (name === wanted || (own !== undefined && String(own) === String(wanted))) return beginningOf(index)
    }
    return undefined
  }

  const first = start.reduce<Place>((place, wanted) => find(wanted) ?? place, beginningOf(0))
  const place = useKept('place', first)

  return {
    index: computed(() => place.value.index),
    state: computed({
      get: () => place.value.state,
      set: state => (place.value = { ...place.value, state }),
    }),
    tab: computed(() => tabs[place.value.index]),
    open: (index: number) => void (place.value = beginningOf(index)),
    /** Anything else than the name or code of a tab or state changes nothing. */
    show: (wanted?: string | number) => void (place.value = find(wanted) ?? place.value),
  }
}
