import { popup, type LatLngTuple, type LeafletMouseEvent, type Map as LeafletMap } from 'leaflet'
import type { Position } from './position'

/** The colour of a label, which is white without one. */
export type MarkerTone = 'blue' | 'grey' | 'violet' | 'purple' | 'coral'

export interface MapMarker {
  /** The same one stays on the map when it moves. Without a key its place in the list counts. */
  key?: string
  position: Position
  /** Without an icon the label itself stands on the position. */
  icon?: string
  /** Width and height of the icon in px; its foot stands on the position. */
  size?: readonly [width: number, height: number]
  /** The middle of the icon lies on the position, not its foot. */
  isCentred?: boolean
  label?: string
  /** What the icon means, where no label says it. */
  name?: string
  /** Behind the label, smaller. */
  state?: string
  tone?: MarkerTone
  /** Opens over the marker when it is tapped. */
  info?: string
}

interface Drawn<One> {
  one: One
  element: HTMLElement
  /** What it shows, to see whether that has changed. */
  content?: string
  isChosen?: boolean
  /** Its label would lie on another one. */
  isCovered?: boolean
  size?: { width: number; height: number }
}

export const toLatLng = ([longitude, latitude]: Position): LatLngTuple => [latitude, longitude]

/** Markers hold what others have written: as text it stays text. */
function textElement(tag: string, text: string) {
  const element = document.createElement(tag)
  element.textContent = text
  return element
}

/** About as high as a label is. */
const labelHeight = 28

/** How far beyond the edges of the map markers are drawn, in px. */
const margin = 200

const iconSize = ({ size = [30, 30] }: MapMarker) => size

function* drawContent(one: MapMarker) {
  const { icon, label, name = '', state } = one
  if (label) {
    const pill = textElement('span', label)
    if (state) pill.append(textElement('small', state))
    yield pill
  }
  if (icon) {
    const picture = new Image(...iconSize(one))
    picture.src = icon
    picture.alt = label ? '' : name
    yield picture
  }
}

function fill({ one, element }: Drawn<MapMarker>) {
  element.className = `map-marker ${one.tone ?? ''}`
  element.classList.toggle('bare', !one.icon)
  element.replaceChildren(...drawContent(one))
}

const measure = ({ offsetWidth: width, offsetHeight: height }: HTMLElement) => ({ width, height })

/**
 * The markers on a map. Each new list moves and changes those that are there. The map's library gives every marker a
 * layer of its own, which is too slow for hundreds that move: here they share one.
 */
export function createMarkers<One extends MapMarker>(map: LeafletMap, onTap: (one: One) => void) {
  const drawn = new Map<string, Drawn<One>>()
  const layer = document.createElement('div')
  layer.className = 'leaflet-zoom-hide'
  map.getPane('markerPane')!.append(layer)

  let middle = map.latLngToLayerPoint(map.getCenter())

  /** Those around the part of the map that can be seen, the chosen one first; the others cost no time. */
  function findNear() {
    middle = map.latLngToLayerPoint(map.getCenter())
    const reach = map.getSize().divideBy(2).add([margin, margin])
    const near = [...drawn.values()].flatMap(marked => {
      const { x, y } = map.latLngToLayerPoint(toLatLng(marked.one.position))
      const isNear = Math.abs(x - middle.x) < reach.x && Math.abs(y - middle.y) < reach.y
      if (!isNear) marked.element.remove()
      else if (!marked.element.isConnected) layer.append(marked.element)
      return isNear ? [{ marked, x, y }] : []
    })
    const rank = ({ isChosen, isCovered }: Drawn<One>) => (isChosen ? 0 : isCovered ? 2 : 1)
    return near.toSorted((one, other) => rank(one.marked) - rank(other.marked))
  }

  /** Where people stand close together, some show as dots until there is room for their names. */
  function place() {
    const taken: { x: number; top: number; width: number }[] = []
    const near = findNear()
    // All are measured before any is moved: the browser lays them out once. A page that still opens has no sizes yet.
    for (const { marked } of near) if (!marked.size?.height) marked.size = measure(marked.element)
    for (const { marked, x, y } of near) {
      const { one, element, isChosen } = marked
      const { width, height } = marked.size!
      const top = y - height + (one.isCentred ? iconSize(one)[1] / 2 : 0)
      marked.isCovered = taken.some(
        other =>
          Math.abs(other.x - x) < (other.width + width) / 2 &&
          top < other.top + labelHeight &&
          other.top < top + labelHeight,
      )
      if (one.label && !marked.isCovered) taken.push({ x, top, width })
      // Transforms would take the browser longer: each is a layer to it.
      element.style.left = `${x - width / 2}px`
      element.style.top = `${top}px`
      element.classList.toggle('chosen', Boolean(isChosen))
      element.classList.toggle('covered', marked.isCovered)
    }
  }
  map.on('zoom viewreset resize', place)
  map.on('move', () => {
    if (map.latLngToLayerPoint(map.getCenter()).distanceTo(middle) > margin / 2) place()
  })

  function add(key: string, one: One) {
    const element = document.createElement('button')
    element.type = 'button'
    element.dataset.key = key
    const added: Drawn<One> = { one, element }
    drawn.set(key, added)
    return added
  }

  function show(list: readonly One[], chosen?: string) {
    const gone = new Set(drawn.keys())
    list.forEach((one, index) => {
      const key = one.key ?? String(index)
      gone.delete(key)
      const marked = drawn.get(key) ?? add(key, one)
      marked.one = one
      marked.isChosen = key === chosen
      const { icon, size, label, name, state, tone } = one
      const content = JSON.stringify([icon, size, label, name, state, tone])
      if (marked.content === content) return
      marked.content = content
      marked.size = undefined
      fill(marked)
    })
    for (const key of gone) {
      drawn.get(key)!.element.remove()
      drawn.delete(key)
    }
    place()
  }

  /** Whether a tap on the map hit a marker. */
  function tap({ originalEvent }: LeafletMouseEvent) {
    const element = (originalEvent.target as HTMLElement).closest<HTMLElement>('.map-marker')
    const one = drawn.get(element?.dataset.key ?? '')?.one
    if (!one) return false
    if (one.info)
      popup({ closeButton: false, maxWidth: 220, offset: [0, -element!.offsetHeight] })
        .setLatLng(toLatLng(one.position))
        .setContent(textElement('span', one.info))
        .openOn(map)
    onTap(one)
    return true
  }

  return { show, tap, find: (key?: string) => drawn.get(key ?? '')?.one.position }
}
