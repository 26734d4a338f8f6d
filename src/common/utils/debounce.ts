/**
 * A function that runs `run` once its calls have paused for `wait` milliseconds, with the arguments of the last one.
 * `immediate` runs the first call of a burst at once and ignores the others.
 */
export function debounce<Args extends unknown[]>(
  run: (...args: Args) => void,
  wait: number,
  immediate = false,
) {
  let timer: ReturnType<typeof setTimeout> | undefined
  return (...args: Args) => {
    const isFirst = timer === undefined
    clearTimeout(timer)
    timer = setTimeout(() => {
      timer = undefined
      if (!immediate) run(...args)
    }, wait)
    if (immediate && isFirst) run(...args)
  }
}
