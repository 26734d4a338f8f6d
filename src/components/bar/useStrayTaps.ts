import { ref, shallowRef, watch } from 'vue'

/*
 * Somebody who sees nothing happen taps on in the same place. All of these taps are meant for what the first one has hit,
 * whatever stands there by now.
 */

interface Place {
  x: number
  y: number
}

const latest = shallowRef({ x: 0, y: 0, time: -Infinity })
/** The number of the latest series of quick taps in one place. */
const series = ref(0)
const isTapping = ref(false)
let pause: ReturnType<typeof setTimeout> | undefined

const isNear = (one: Place, other: Place) => Math.hypot(one.x - other.x, one.y - other.y) < 40

function followTap({ clientX: x, clientY: y, timeStamp: time }: PointerEvent) {
  // A busy phone hands over a tap late: what counts is when it was made.
  if (time - latest.value.time > 600 || !isNear({ x, y }, latest.value)) series.value++
  latest.value = { x, y, time }
  isTapping.value = true
  clearTimeout(pause)
  pause = setTimeout(() => (isTapping.value = false), 600)
}
/** A mouse goes elsewhere before it clicks there. */
function followPointer({ clientX: x, clientY: y }: PointerEvent) {
  if (!isNear({ x, y }, latest.value)) isTapping.value = false
}

/** Begins with the app: a bar has to know of the taps that were made before it came up. */
export function followTaps() {
  addEventListener('pointerdown', followTap, true)
  addEventListener('pointermove', followPointer, true)
}

/** For the buttons at the foot of a page, known by their titles: tells which taps on them were meant for something before. */
export function useStrayTaps(titles: () => readonly string[]) {
  /** The series under which these buttons have come up. */
  const seriesBefore = ref<number>()
  watch(
    () => titles().join(),
    () => (seriesBefore.value = latest.value.y > innerHeight - 100 ? series.value : undefined),
    { immediate: true },
  )

  /** The button that was tapped last, until a second has passed without another tap there. */
  const tapped = ref<string>()
  let place: Place = latest.value
  let timer: ReturnType<typeof setTimeout> | undefined

  function hold(title: string) {
    tapped.value = title
    clearTimeout(timer)
    timer = setTimeout(() => (tapped.value = undefined), 1000)
  }

  /** A spinner or another page may lie over the button by now. */
  watch(latest, tap => tapped.value && isNear(tap, place) && hold(tapped.value), { flush: 'sync' })

  return {
    /** The button has come up under a thumb that goes on tapping. */
    isNew: () => isTapping.value && series.value === seriesBefore.value,
    isTapped: (title: string) => tapped.value === title,
    /** Holds back the next taps on a button, or goes on doing so. */
    take(title: string) {
      if (tapped.value !== title) place = latest.value
      hold(title)
    },
  }
}
