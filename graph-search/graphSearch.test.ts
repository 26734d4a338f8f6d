import { flushPromises, mount } from '@vue/test-utils'
import neo4j from 'neo4j-driver'
import { expect, test, vi } from 'vitest'
import { arrange } from './arrange'
import { openDatabase } from './database'
import NodeInfo from './NodeInfo.vue'
import { attributeRows } from './provider'
import { readSearch, storeSearch } from './searchParams'
import { settings } from './settings'
import type { Attributes, GraphNode } from './source'

test.each([
  [
    'the attributes of its label, with a dash for what is missing',
    { name: 'C1', 部件: '泵', 部件id: 0, x: 1 },
    '部件',
    { 部件id: '-', 部件: '泵' },
  ],
  [
    'all it has, for an unknown label',
    { 地址: '苏州', name: 'C1', 面积: 40 },
    '仓库',
    { 地址: '苏州', 面积: '40' },
  ],
])('a node shows %s', (_, attributes, label, shown) => {
  const rows = attributeRows(attributes, label)
  expect(rows).toEqual(Object.entries(shown).map(([key, value]) => ({ key, value })))
})

test.each([
  [null, { name: settings.defaultModel, code: '' }],
  ['{"code":"4005"}', { name: settings.defaultModel, code: '4005' }],
  ['{"name":""}', { name: '', code: '' }],
  ['{"name":', { name: settings.defaultModel, code: '' }],
])('the stored search %s starts with %o', (stored, search) => {
  localStorage.clear()
  if (stored !== null) localStorage.setItem('graphSearch.searchParams', stored)
  expect(readSearch()).toEqual(search)
  storeSearch(search)
  expect(readSearch()).toEqual(search)
})

const node = (label: string, name: string, id = name): GraphNode => ({ id, label, attributes: { name } })
const model = (name: string, ...codes: GraphNode[]) => ({ model: node('产品型号', name), codes })

test('codes stand around their model in order, and models around the one code that they share', () => {
  const code = (name: string, id?: string) => node('故障代码', name, id)
  const star = (drawing: ReturnType<typeof arrange>) =>
    drawing.links.map(({ source, target }) => `${drawing.nodes[source].name} ${drawing.nodes[target].name}`)

  const own = arrange([model('M1', code('20'), code('3'), code('3', 'another')), model('M2')])
  expect(star(own)).toEqual(['M1 3', 'M1 20'])
  expect(own.nodes.find(({ name }) => name === '3')!.values).toHaveLength(2)
  expect(own.nodes.map(({ name }) => name)).toContain('M2')

  expect(star(arrange([model('M1', code('3')), model('M2', code('3'))]))).toEqual(['3 M1', '3 M2'])
})

test('hundreds of codes keep clear of each other', () => {
  const { nodes } = arrange([
    model('M', ...Array.from({ length: 300 }, (_, id) => node('故障代码', `${id}`))),
  ])
  const distances = nodes.flatMap((one, index) =>
    nodes.slice(index + 1).map(other => Math.hypot(one.x - other.x, one.y - other.y)),
  )
  expect(Math.min(...distances)).toBeGreaterThan(52)
})

const full = { 故障代码: '7', 说明: '过热' }

test.each([
  ['a fuller one of its name', [full, {}], '过热'],
  ['whatever it has itself', [{ 说明: '过热' }], '过热'],
  ['its label, for want of more', [{}], '故障代码'],
  ['itself alone, when it is full', [{ 故障代码: '7', 说明: '断线' }], '过热', full],
])('a node shows %s', async (_, found, text, attributes: Attributes = {}) => {
  const nodes = found.map((attributes, id) => ({ ...node('故障代码', '7', `${id}`), attributes }))
  const source = { findModels: vi.fn(), findNodes: vi.fn().mockResolvedValue(nodes) }
  const own = { ...node('故障代码', '7'), attributes }
  const drawn = { label: '故障代码', name: '7', values: [own], isHub: false, x: 0, y: 0 }
  const view = mount(NodeInfo, { props: { node: drawn, source } })
  await flushPromises()
  expect(view.findAll('dl')).toHaveLength(1)
  expect(view.findAll('dd').map(value => value.text())).toContain(text)
})

test('what a node is called cannot change a query', async () => {
  const executeQuery = vi.fn().mockResolvedValue({ records: [] })
  vi.spyOn(neo4j, 'driver').mockReturnValue({ executeQuery } as never)
  const source = openDatabase({ url: 'bolt://db', user: 'reader', password: '' })
  await source.findNodes('部件`) DETACH DELETE (n) //', "x' OR 1=1", 3)
  await source.findModels({ name: "M'}) //", code: '' }, 10)

  const [nodes, models] = executeQuery.mock.calls
  expect(nodes[0]).toContain('(node:`部件``) DETACH DELETE (n) //` {name: $name})')
  expect(nodes[1]).toMatchObject({ name: "x' OR 1=1" })
  expect(models[0]).not.toContain('//')
  expect(models[1]).toMatchObject({ name: "M'}) //" })
})
