import { onBeforeUnmount, watch, type Ref } from 'vue'

/** What lies open over the pages and takes the back button first, the topmost last. */
const layers: (() => void)[] = []

/** Closes the topmost layer; false when there is none. */
export function closeTopLayer() {
  const close = layers.at(-1)
  close?.()
  return Boolean(close)
}

/** Makes the back button call `close` until the returned function is called. */
export function addBackLayer(close: () => void) {
  layers.push(close)
  return () => {
    const index = layers.indexOf(close)
    if (index >= 0) layers.splice(index, 1)
  }
}

/** Makes the back button close what `show` opens instead of leaving the page. */
export function useBackLayer(show: Ref<boolean>) {
  let remove: (() => void) | undefined
  const stop = () => {
    remove?.()
    remove = undefined
  }
  watch(
    show,
    open => {
      stop()
      if (open) remove = addBackLayer(() => (show.value = false))
    },
    { immediate: true, flush: 'sync' },
  )
  onBeforeUnmount(stop)
}
