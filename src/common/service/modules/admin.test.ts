import { expect, it } from 'vitest'
import { startTestBackend } from '@/common/testBackend'
import type { DisplayRow } from '../display'
import { getAccessDeviceList, getAdminCompanyList, getAdminDeviceDetail } from './admin'

const page = (record: object) => ({ records: [record], total: 1, pages: 1, size: 10, current: 1 })
const shown = (rows: readonly DisplayRow[] = []) =>
  Object.fromEntries(rows.map(({ title, content }) => [title, content]))

it.each([
  ['a formal company', 1, '/system-backstage/api/company/query/page', '-'],
  ['an individual customer', 3, '/system-backstage/api/personalCompany/query/page', '轻量用户'],
])('asks for %s where it is kept, by its city', async (_, type, path, contact) => {
  const requests = startTestBackend({ 'query/page': page({ companyCode: 'QY1', state: '16' }) })
  const { records } = await getAdminCompanyList({ type, areaCode: '320412' })
  expect(requests[0]!.line).toBe(`GET ${path}?type=${type}&areaCode=3204&delFlag=1`)
  expect(records[0]).toMatchObject({ title: 'QY1', type, labelInfo: { title: '已过期' } })
  expect(shown(records[0]!.contentList)).toMatchObject({ 企业名称: '-', 省市区: '-', 联系人: contact })
})

it.each([
  [1, '/device/api/sysBack/query/page', { 设备分类: '车床', 所属企业: '-' }],
  [2, '/device/api/personalDevice/query/page', { 设备分类: '车床', 用户: '轻量用户', 联系电话: '-' }],
  [3, '/device/api/manufacturerAsset/query/page', { 制造厂商: '-', 所属企业: '-', 出厂日期: '-' }],
])('tells devices of kind %i apart', async (type, path, expected) => {
  const requests = startTestBackend({ 'query/page': page({ deviceName: 'CK6140', deviceType: '车床' }) })
  const { records } = await getAccessDeviceList({ type })
  expect(requests[0]!.line).toContain(path)
  expect(records[0]).toMatchObject({ title: 'CK6140', image: '-', labelInfo: undefined })
  expect(shown(records[0]!.contentList)).toEqual(expected)
})

it('finds the device of an individual customer by its own number', async () => {
  const requests = startTestBackend({ 'assetId/9751': { deviceName: '台钻', cnc: '无' } })
  const device = await getAdminDeviceDetail({ id: 1, tenantId: 2, assetId: 9751, type: '2' })
  expect(requests).toHaveLength(1)
  expect(shown(device.detailInfo)).toMatchObject({ 设备名称: '台钻', 数控系统: '无' })
})
