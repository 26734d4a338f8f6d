import { expect, it, vi } from 'vitest'
import { navigateHelper } from '@/router'
import { toolsFor } from './companyTools'

const permissions = (...ids: number[]) => Object.fromEntries(ids.map(id => [id, { id }]))
const everything = permissions(778, 780, 781, 783, 784, 807)
const own = ['我的任务', '我的报修']
const services = ['推广', '联系客服', '意见反馈', '平台专家']
const spares = ['采购明细', '备件申请', '出入库记录', '备件库存']

it.each([
  [
    'a company user with every right',
    { role: 'companyUser', permissions: everything, platform: 'android' },
    [['我的产品', ...own, '地址管理', '连接设备', '知识库'], services, ['我的服务商'], spares],
  ],
  [
    'a company user without rights',
    { role: 'companyUser', permissions: {}, platform: 'web' },
    [[...own, '地址管理', '连接设备', '知识库'], services, [], []],
  ],
  [
    'a company user with one right',
    { role: 'companyUser', permissions: permissions(784), platform: 'ios' },
    [[...own, '地址管理', '知识库'], services, [], ['出入库记录']],
  ],
  [
    'a lightweight user, whatever the rights',
    { role: 'privateUser', permissions: everything, platform: 'android' },
    [['我的设备', '地址管理', '连接设备', '知识库'], services, [], []],
  ],
] as const)('offers its tools to %s', (_, viewer, names) => {
  const grids = toolsFor(viewer, vi.fn())
  expect(grids.map(({ tools }) => tools.map(({ name }) => name))).toEqual(names)
  expect(grids[1]!.tools.map(({ to }) => to)).toContain(navigateHelper.feedback)
})
