/** What a window loses beside a keyboard, such as to a browser's address bar. */
const smallest = 120

let width = 0
let fullHeight = 0

/**
 * Tells how much of the window the soft keyboard takes, now and whenever that changes; 0 while it is closed. The phone
 * makes the window lower by just that.
 */
export function watchKeyboard(listen: (height: number) => void) {
  function measure() {
    const isTyping = document.activeElement?.matches('input, textarea')
    if (!isTyping || innerWidth !== width || innerHeight > fullHeight) {
      width = innerWidth
      fullHeight = innerHeight
    }
    const lost = fullHeight - innerHeight
    listen(lost > smallest && matchMedia('(pointer: coarse)').matches ? lost : 0)
  }
  // Measuring at once would force a layout of a page that is still being rendered.
  requestAnimationFrame(() => setTimeout(measure))
  addEventListener('resize', measure)
  return () => removeEventListener('resize', measure)
}
