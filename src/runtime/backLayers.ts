import { onBeforeUnmount, watch, type Ref } from 'vue'

interface Layer {
  page?: object
  close: () => void
}

/** What lies open over the pages and takes the back button first, the topmost last. */
const layers: Layer[] = []
let topPage: object | undefined

/** Told by the page stack: a page opened from a popup is left before the popup below it is closed. */
export const setTopPage = (page?: object) => void (topPage = page)

/** Closes the topmost layer over the top page; false when there is none. */
export function closeTopLayer() {
  const layer = layers.findLast(({ page }) => page === topPage)
  layer?.close()
  return Boolean(layer)
}

/** Makes the back button call `close` until the returned function is called. */
export function addBackLayer(close: () => void) {
  const layer = { page: topPage, close }
  layers.push(layer)
  return () => {
    const index = layers.indexOf(layer)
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
