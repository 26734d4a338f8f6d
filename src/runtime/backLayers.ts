import { watch } from 'vue'
import { topPage } from './openPages'
import { settle } from './settling'

interface Layer {
  /** The page that it covers; none when it lies over the whole app. */
  page?: object
  close: () => void
}

/** What lies open over the pages and takes the back button first, the topmost last. */
const layers: Layer[] = []

let layerOpened = () => {}

/** Tells the page stack of every layer that opens. */
export const onLayerOpen = (listener: () => void) => void (layerOpened = listener)

/** Closes the topmost layer over the page; false when there is none. A layer of a page below waits there. */
export function closeTopLayer(page?: object) {
  const layer = layers.findLast(open => !open.page || open.page === page)
  layer?.close()
  return Boolean(layer)
}

/**
 * Makes the back button call `close` until the returned function is called. What is seen coming up or going takes off the
 * taps that were meant for what stood there before.
 */
export function addBackLayer(close: () => void, page?: object, isSeen = true) {
  const layer = { page, close }
  layers.push(layer)
  layerOpened()
  if (isSeen) settle()
  return () => {
    const index = layers.indexOf(layer)
    if (index < 0) return
    layers.splice(index, 1)
    if (isSeen) settle()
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
