import { expect, it, vi } from 'vitest'
import { toolsFor } from './companyTools'

const worker = { role: 'companyUser', permissions: { 784: { id: 784 } }, platform: 'android' } as const
const customer = { ...worker, role: 'privateUser' } as const

const has = (viewer: Parameters<typeof toolsFor>[0], tool: string) =>
  toolsFor(viewer, vi.fn()).some(({ tools }) => tools.some(({ name }) => name === tool))

it.each([
  ['出入库记录', 'the right to it', worker, { ...worker, permissions: {} }],
  ['出入库记录', 'a company', worker, customer],
  ['我的任务', 'a company', worker, customer],
  ['我的设备', 'devices of his own', customer, worker],
  ['连接设备', 'a phone that can talk to collectors', worker, { ...worker, platform: 'ios' }],
] as const)('offers %s only to those with %s', (tool, _, entitled, other) => {
  expect([has(entitled, tool), has(other, tool)]).toEqual([true, false])
})

it('offers to everybody what needs no right', () => {
  for (const viewer of [worker, customer]) expect(has({ ...viewer, permissions: {} }, '知识库')).toBe(true)
})
