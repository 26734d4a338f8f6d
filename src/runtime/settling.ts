import { ref } from 'vue'

/** True for a moment after something has come up, gone or moved: a tap on its way was meant for what stood there before. */
export const isSettling = ref(false)

let latest = 0

/**
 * Takes off the taps of the next moment, as the second one of a double tap. Pages and all that lies over them do it by
 * themselves. A phone that is busy with what comes up hands over a tap late, but before the timer.
 */
export function settle(time = 350) {
  const call = ++latest
  isSettling.value = true
  requestAnimationFrame(() => setTimeout(() => call === latest && (isSettling.value = false), time))
}
