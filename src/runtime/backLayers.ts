import { watch } from 'vue'
import { coverFocus } from './keys'
import { topPage } from './openPages'
import { ignoreTaps } from './ignoreTaps'

interface Layer {
  /** The page that it covers; none when it lies over the whole app. */
  page?: object
  close: () => void
  isSeen: boolean
}

/** What lies open over the pages and takes the back button first, the topmost last. */
const layers: Layer[] = []

let layerOpened = () => {}

/** Tells the page stack of every layer that opens. */
export const onLayerOpen = (listener: () => void) => void (layerOpened = listener)

/** How many layers are to be seen over the page on top. */
export const countLayers = () =>
  layers.filter(({ page, isSeen }) => isSeen && (!page || page === topPage.value)).length

const findTop = (page?: object) => layers.findLast(open => !open.page || open.page === page)

/** Whether something lies over the page. */
export const isCovered = (page?: object) => Boolean(findTop(page))

/** Closes the topmost layer over the page; false when there is none. A layer of a page below waits there. */
export function closeTopLayer(page?: object) {
  const layer = findTop(page)
  layer?.close()
  return Boolean(layer)
}

/**
 * Makes the back button call `close` until the returned function is called. What is seen coming up or going takes off the
 * taps that were meant for what stood there before.
 */
export function addBackLayer(close: () => void, page?: object, isSeen = true) {
  const layer = { page, close, isSeen }
  layers.push(layer)
  layerOpened()
  const returnFocus = isSeen ? coverFocus() : undefined
  if (isSeen) ignoreTaps()
  return () => {
    const index = layers.indexOf(layer)
    if (index < 0) return
    layers.splice(index, 1)
    if (isSeen) ignoreTaps()
    returnFocus?.()
  }
}

/** The same for what covers the whole screen. It closes also when another page comes up, as after a sign-out. */
export function addScreenLayer(close: () => void) {
  const removeLayer = addBackLayer(close)
  const stopWatching = watch(topPage, close)
  return () => {
    removeLayer()
    stopWatching()
  }
}
