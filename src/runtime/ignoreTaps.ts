import { ref } from 'vue'

/** True for a moment after something has come up, gone or moved: a tap on its way was meant for what stood there before. */
export const isIgnoringTaps = ref(false)

let latest = 0

/**
 * Drops the taps of the next moment, as the second one of a double tap. Pages and all that lies over them do it by
 * themselves. A phone that is busy with what comes up hands over a tap late, but before the timer.
 */
export function ignoreTaps(time = 350) {
  const call = ++latest
  isIgnoringTaps.value = true
  requestAnimationFrame(() => setTimeout(() => call === latest && (isIgnoringTaps.value = false), time))
}

/** For a screen of the phone's own, which takes a moment to come up: a second tap would open another one. */
export const awaitPhoneScreen = () => ignoreTaps(1000)
