import type { GraphNode, ModelCodes } from './source'

/** What the graph shows as one: all nodes of the same label and name, as of a code that two makers use. */
export interface DrawnNode {
  label: string
  name: string
  values: GraphNode[]
  isHub: boolean
  /** Its place in the drawing, in pixels. */
  x: number
  y: number
}

export interface Drawing {
  nodes: DrawnNode[]
  /** Indexes of the nodes that they join. */
  links: { source: number; target: number }[]
}

/** Room for one node on a ring, and from ring to ring. */
const nodeRoom = 60
const firstRing = 86

/** Places on rings around a centre, each clockwise from the top, and the radius that they take. */
export function rings(count: number) {
  const radii: number[] = []
  for (let room = 0; room < count;) {
    const radius = firstRing + radii.length * nodeRoom
    radii.push(radius)
    room += Math.floor((2 * Math.PI * radius) / nodeRoom)
  }
  let left = count
  let lengthLeft = radii.reduce((sum, radius) => sum + radius, 0)
  const places = radii.flatMap(radius => {
    // All rings are filled alike; the last one takes what is left.
    const onRing = Math.round((left * radius) / lengthLeft)
    left -= onRing
    lengthLeft -= radius
    return Array.from({ length: onRing }, (_, index) => {
      const angle = (2 * Math.PI * index) / onRing
      return { x: radius * Math.sin(angle), y: -radius * Math.cos(angle) }
    })
  })
  return { places, radius: (radii.at(-1) ?? 0) + nodeRoom / 2 }
}

type NamedNodes = [name: string, values: GraphNode[]]

const nameOf = (node: GraphNode) => String(node.attributes.name ?? '')
const { compare } = new Intl.Collator('zh-CN', { numeric: true })

/** Each name once, in order, with its different nodes. */
function groupByName(nodes: GraphNode[]): NamedNodes[] {
  const byName = new Map<string, Map<string, GraphNode>>()
  for (const node of nodes) {
    const name = nameOf(node)
    byName.set(name, (byName.get(name) ?? new Map()).set(node.id, node))
  }
  return [...byName]
    .map(([name, values]): NamedNodes => [name, [...values.values()]])
    .toSorted(([one], [other]) => compare(one, other))
}

/** A star for each model, with its codes around it; where the codes are fewer, each of them with its models. */
function findStars(models: ModelCodes[]) {
  const hubs = groupByName(models.map(({ model }) => model))
  const codes = groupByName(models.flatMap(model => model.codes))
  const isTurned = codes.length > 0 && codes.length < hubs.length
  return (isTurned ? codes : hubs).map(hub => {
    const isHub = (node: GraphNode) => nameOf(node) === hub[0]
    const spokes = isTurned
      ? models.filter(({ codes }) => codes.some(isHub)).map(({ model }) => model)
      : models.filter(({ model }) => isHub(model)).flatMap(({ codes }) => codes)
    return { hub, spokes: groupByName(spokes) }
  })
}

/** Draws the stars in rows. */
export function arrange(models: ModelCodes[]): Drawing {
  const drawing: Drawing = { nodes: [], links: [] }
  const add = ([name, values]: NamedNodes, isHub: boolean, x: number, y: number) =>
    drawing.nodes.push({ label: values[0].label, name, values, isHub, x, y }) - 1

  const stars = findStars(models)
  const perRow = Math.ceil(Math.sqrt(stars.length))
  let [left, top, bottom] = [0, 0, 0]
  stars.forEach(({ hub, spokes }, index) => {
    if (index % perRow === 0) [left, top] = [0, bottom]
    const { places, radius } = rings(spokes.length)
    const source = add(hub, true, left + radius, top + radius)
    spokes.forEach((spoke, place) => {
      const { x, y } = places[place]
      drawing.links.push({ source, target: add(spoke, false, left + radius + x, top + radius + y) })
    })
    left += 2 * radius
    bottom = Math.max(bottom, top + 2 * radius)
  })
  return drawing
}
