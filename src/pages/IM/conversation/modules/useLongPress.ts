interface Point {
  x: number
  y: number
}

/** After this time a finger means more than a tap. */
const patience = 450
/** A resting thumb rolls by some dots. */
const tremor = 10

/**
 * Listeners that hear a finger rest on something, and a right click. Phones tell of the former in different ways, some
 * not at all. The tap that ends a long press counts no more.
 */
export function useLongPress(press: (target: Element, point: Point) => void) {
  let timer: ReturnType<typeof setTimeout> | undefined
  let start: Point | undefined
  let hasPressed = false

  const cancel = () => clearTimeout(timer)

  return {
    touchstart({ target, touches }: TouchEvent) {
      cancel()
      hasPressed = false
      const { clientX: x, clientY: y } = touches[0]!
      start = { x, y }
      if (touches.length > 1) return
      timer = setTimeout(() => {
        hasPressed = true
        press(target as Element, { x, y })
      }, patience)
    },
    touchmove({ touches }: TouchEvent) {
      const { clientX, clientY } = touches[0]!
      if (start && Math.hypot(clientX - start.x, clientY - start.y) > tremor) cancel()
    },
    touchcancel: cancel,
    touchend(event: TouchEvent) {
      cancel()
      start = undefined
      if (hasPressed) event.preventDefault()
    },
    contextmenu(event: MouseEvent) {
      event.preventDefault()
      if (!start) press(event.target as Element, { x: event.clientX, y: event.clientY })
    },
  }
}
