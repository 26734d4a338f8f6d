type Key = string | number

/** A node of the backend's lookup trees. */
export interface TreeNode {
  id: Key
  name?: string
  /** The name of a device type. */
  dicName?: string
  children?: TreeNode[] | null
  /** False: pickers offer only what lies below. */
  isCheck?: boolean
  /** Set on a node whose children are not searched. */
  user?: unknown
}

/** A node as pickers take it. */
export interface ValueNode {
  value: string
  label: string
  children?: ValueNode[] | null
}

/** A node without its children and with its place in the tree: names and ids run from the root down to it. */
export type TreeMapEntry<T extends object = TreeNode> = Omit<T, 'id' | 'name' | 'children'> & {
  id: Key
  name: string
  totalName: string
  nameList: string[]
  idList: Key[]
  children: null
}

/** Which fields of a node hold what, where they bear other names than these. */
interface TreeKeys {
  id?: string
  pid?: string
  name?: string
  children?: string
}

const read = (node: object, key: string) => (node as Record<string, unknown>)[key]

const childrenOf = <T extends object>(node: T, key = 'children') => (read(node, key) ?? []) as T[]

/** The nodes from the root down to the first one, depth first, with this id; a number equals its text. */
export function findPath<T extends object>(tree: readonly T[], id: Key, keys: TreeKeys = {}): T[] {
  for (const node of tree) {
    if (String(read(node, keys.id ?? 'id')) === String(id)) return [node]
    const below = findPath(childrenOf(node, keys.children), id, keys)
    if (below.length) return [node, ...below]
  }
  return []
}

/** The names of the ids that the tree knows, joined by ",". */
export function joinNames<T extends object>(tree: readonly T[], ids: readonly Key[], keys: TreeKeys = {}) {
  const nodes = ids.flatMap(id => findPath(tree, id, keys).at(-1) ?? [])
  return nodes.map(node => read(node, keys.name ?? 'name')).join(',')
}

/** Every node of a tree by its id. */
export function deepTransformTreeMap<T extends object>(tree: readonly T[], keys: TreeKeys = {}) {
  const { id = 'id', name = 'name', children = 'children' } = keys
  const map: Record<string, TreeMapEntry<T>> = {}
  const add = (nodes: readonly T[], names: string[], ids: Key[]) => {
    for (const node of nodes) {
      const nameList = [...names, read(node, name) as string]
      const idList = [...ids, read(node, id) as Key]
      const entry = {
        ...node,
        id: idList.at(-1)!,
        name: nameList.at(-1)!,
        totalName: nameList.join('-'),
        nameList,
        idList,
        [children]: null,
      }
      map[entry.id] = entry as unknown as TreeMapEntry<T>
      add(childrenOf(node, children), nameList, idList)
    }
  }
  add(tree, [], [])
  return map
}

/** Every node of a tree, each one before its descendants. */
export function flattenTreeToList<T extends object>(tree: readonly T[], keys: TreeKeys = {}): T[] {
  return tree.flatMap(node => [node, ...flattenTreeToList(childrenOf(node, keys.children), keys)])
}

/** Hangs the items of a flat list under their parents, in place; an item without a parent in the list is a root. */
export function listToTree<T extends object>(list: readonly T[], keys: TreeKeys = {}) {
  const { id = 'id', pid = 'parentId', children = 'children' } = keys
  const items = list.filter(item => read(item, id))
  const byId = new Map(items.map(item => [String(read(item, id)), item]))
  const below = new Map<T, T[]>()
  const roots = items.filter(item => {
    const parent = byId.get(String(read(item, pid)))
    if (parent) below.set(parent, [...(below.get(parent) ?? []), item])
    return !parent
  })
  for (const [parent, nodes] of below) Object.assign(parent, { [children]: nodes })
  return roots
}

/** Removes empty lists of children, in place: a picker would offer an empty column for them. */
export function initTreeList<T extends { children?: T[] | null }>(tree: T[]) {
  for (const node of tree) {
    if (node.children?.length) initTreeList(node.children)
    else delete node.children
  }
  return tree
}

const valueKeys = { id: 'value', name: 'label' }

/** The nodes from the one with this value up to its root. */
export function getParentId(tree: readonly ValueNode[], value: Key) {
  const path = findPath(tree, value, valueKeys)
  return path.length ? path.toReversed() : undefined
}

/** The labels from the root down to the node with this value, joined by "-". */
export function getTypeName(tree: readonly ValueNode[], value: Key) {
  const path = findPath(tree, value, valueKeys)
  return path.length ? path.map(node => node.label).join('-') : undefined
}

interface Expertise {
  id: Key
  parentId?: Key | null
  goodAtName: string
}

export type ExpertiseNode<T extends Expertise = Expertise> = T & {
  name: string
  children?: ExpertiseNode<T>[]
}

/** The tree of the repairmen's fields of expertise. */
export function translateDataToTree<T extends Expertise>(list: readonly T[]) {
  const tree = listToTree(list.map((item): ExpertiseNode<T> => ({ ...item, name: item.goodAtName })))
  return tree.filter(({ parentId }) => !Number(parentId))
}

/** The names of repair types. */
export const getReparTypeName = (ids?: readonly Key[] | null, tree: readonly TreeNode[] = []) =>
  joinNames(tree, ids ?? [])
