/*
 * Polyfills for the oldest web views that the app runs in, Chrome 92 and iOS 15.4: phones without an app store keep the
 * one that they came with.
 */

type Test = (value: unknown, index: number, list: unknown[]) => unknown

const methods: Record<string, (this: unknown[], ...args: never[]) => unknown> = {
  toReversed() {
    const copy = [...this]
    copy.reverse()
    return copy
  },
  toSorted(compare?: (one: unknown, other: unknown) => number) {
    const copy = [...this]
    copy.sort(compare)
    return copy
  },
  toSpliced(...change: [start: number, count: number, ...items: unknown[]]) {
    const copy = [...this]
    copy.splice(...change)
    return copy
  },
  with(index: number, value: unknown) {
    const copy = [...this]
    copy.splice(index, 1, value)
    return copy
  },
  findLastIndex(test: Test) {
    let index = this.length - 1
    while (index >= 0 && !test(this[index], index, this)) index--
    return index
  },
  findLast(test: Test) {
    return this[this.findLastIndex(test)]
  },
}

for (const [name, value] of Object.entries(methods)) {
  if (!(name in Array.prototype))
    // oxlint-disable-next-line no-extend-native -- the standard's own methods, where they are missing
    Object.defineProperty(Array.prototype, name, { value, writable: true, configurable: true })
}

Object.hasOwn ??= (record, key) => Object.prototype.hasOwnProperty.call(record, key)

AbortSignal.timeout ??= milliseconds => {
  const controller = new AbortController()
  setTimeout(() => controller.abort(new DOMException('Timed out', 'TimeoutError')), milliseconds)
  return controller.signal
}

AbortSignal.prototype.throwIfAborted ??= function () {
  if (this.aborted) throw this.reason ?? new DOMException('Aborted', 'AbortError')
}
