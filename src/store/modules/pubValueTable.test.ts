import { expect, it, vi } from 'vitest'
import { refusal, startTestBackend } from '@/common/testBackend'
import { usePubValueTable } from './pubValueTable'

it('asks for a lookup tree once, unless somebody insists', async () => {
  const tree = [{ id: 1, dicName: '机床', children: [{ id: 2, dicName: '车床', children: [] }] }]
  const answers: Record<string, unknown> = { 'deviceType/query/all': tree }
  const requests = startTestBackend(answers)
  const table = usePubValueTable()
  await table.initDeviceTypeTree()
  expect(await table.initDeviceTypeTree()).toBe(table.deviceTypeTree)
  expect(requests).toHaveLength(1)
  expect(table.deviceTypeTree[0]!.children).toEqual([{ id: 2, dicName: '车床' }])
  expect(table.deviceTypeMap[2]!.totalName).toBe('机床-车床')

  answers['deviceType/query/all'] = refusal
  await expect(table.initDeviceTypeTree(true)).rejects.toMatchObject(refusal)
  expect(table.deviceTypeTree).toHaveLength(1)
})

it('asks for fault types anew, and again for a tag without children', async () => {
  const requests = startTestBackend({ 'repairType/refs/7': [{ id: 3, name: '主轴' }], 'tags/tree': {} })
  const table = usePubValueTable()
  await table.initFaultTypeTree({ id: 7 })
  await table.initFaultTypeTree({ id: 7 })
  await table.initFaultTypeTree({ isUpdate: false })
  await table.initCncSystemTree()
  await table.initCncSystemTree()
  expect(requests.map(({ line }) => line.split('/').at(-1))).toEqual(['7', '7', 'tree', 'tree'])
  expect(table.cncSystemTree).toEqual([])
})

it('keeps the fault types of the device that was asked for last', async () => {
  startTestBackend({})
  const answers: Record<string, () => void> = {}
  vi.stubGlobal('fetch', (url: string) => {
    const id = new URL(url).pathname.split('/').at(-1)!
    return new Promise(resolve => {
      answers[id] = () => resolve(Response.json({ code: '000000', data: [{ id, name: id }] }))
    })
  })
  const table = usePubValueTable()
  const [first, second] = [table.initFaultTypeTree({ id: 1 }), table.initFaultTypeTree({ id: 2 })]
  answers[1]!()
  answers[2]!()
  for (const tree of await Promise.all([first, second])) expect(tree).toEqual([{ id: '2', name: '2' }])
})
