import { expect, it } from 'vitest'
import {
  deepTransformTreeMap,
  flattenTreeToList,
  getParentId,
  getReparTypeName,
  getTypeName,
  initTreeList,
  listToTree,
  translateDataToTree,
} from './tree'

const repairTypes = [
  { id: 1, name: '机械', children: [{ id: 11, name: '主轴', children: [{ id: 111, name: '轴承' }] }] },
  { id: 2, name: '电气', children: [] },
]

it('maps every node to its place, under the names that the tree uses', () => {
  const tree = [
    { locationId: 'A', locationName: '一号库', children: [{ locationId: 'A1', locationName: '货架1' }] },
  ]
  const map = deepTransformTreeMap(tree, { id: 'locationId', name: 'locationName' })
  expect(map.A1).toMatchObject({
    id: 'A1',
    name: '货架1',
    totalName: '一号库-货架1',
    nameList: ['一号库', '货架1'],
    idList: ['A', 'A1'],
    locationId: 'A1',
  })
  expect(map.A!.children).toBeNull()
  expect(tree[0]!.children).toHaveLength(1)
})

it('lists nodes before their descendants', () => {
  expect(flattenTreeToList(repairTypes).map(({ id }) => id)).toEqual([1, 11, 111, 2])
})

it('builds the same tree from a flat list however often it is asked', () => {
  const list = [{ id: 2, parentId: '1' }, { id: 1, parentId: 0 }, { id: 3, parentId: 99 }, { parentId: 1 }]
  listToTree(list)
  expect(listToTree(list)).toEqual([
    { id: 1, parentId: 0, children: [{ id: 2, parentId: '1' }] },
    { id: 3, parentId: 99 },
  ])
})

it('removes empty lists of children at every depth', () => {
  expect(initTreeList([{ id: 1, children: [{ id: 2, children: [] }] }])).toEqual([
    { id: 1, children: [{ id: 2 }] },
  ])
})

it('names repair types by ids of either kind and skips unknown ones', () => {
  expect(getReparTypeName(['111', 9, 2], repairTypes)).toBe('轴承,电气')
  expect(getReparTypeName(null, repairTypes)).toBe('')
})

it('finds the way from a value to its root', () => {
  const tree = [{ value: 'B', label: '采矿业', children: [{ value: '06', label: '煤炭' }] }]
  expect(getParentId(tree, '06')!.map(({ value }) => value)).toEqual(['06', 'B'])
  expect(getTypeName(tree, '06')).toBe('采矿业-煤炭')
  expect(getTypeName(tree, '99')).toBeUndefined()
})

it('builds the tree of expertise from its roots', () => {
  const list = [
    { id: 5, parentId: '0', goodAtName: '机床' },
    { id: 6, parentId: 5, goodAtName: '车床' },
    { id: 7, parentId: 99, goodAtName: '停用' },
  ]
  expect(translateDataToTree(list)).toMatchObject([{ name: '机床', children: [{ name: '车床' }] }])
  expect(translateDataToTree(list)).toHaveLength(1)
})
