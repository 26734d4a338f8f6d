const scrolls = (element: Element) => /auto|scroll/.test(getComputedStyle(element).overflowY)

/** The area that scrolls an element. */
export function scrollParent(element: Element) {
  let parent = element.parentElement
  while (parent && !scrolls(parent)) parent = parent.parentElement
  return parent ?? document.documentElement
}

/** Whether a touch on `target` is meant for `area`, and not for a layer over it or a smaller area that scrolls itself. */
export function belongsTo(area: Element, target: Element) {
  for (let element: Element | null = target; element; element = element.parentElement) {
    if (element === area) return true
    const scrollsItself = element.scrollHeight > element.clientHeight && scrolls(element)
    if (scrollsItself || getComputedStyle(element).position === 'fixed') return false
  }
  return false
}
