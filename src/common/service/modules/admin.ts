import * as api from '@/common/api'
import { companyStateMap } from '@/common/constant'
import { formatIndustryType, timeFormat } from '@/common/help'
import { getAreaName, loadRegionData } from '@/common/utils'
import { makeRows, placeRows } from '../ledgerRows'
import { addDisplay, rows } from '../display'
import { existing } from '../existing'

/* Companies and devices as operators see them. Each kind has server operations of its own. */

export const companyKinds = { formal: 1, trial: 2, individual: 3 } as const
export const deviceKinds = { ledger: 1, individual: 2, manufacturer: 3 } as const

/** Names of regions are "-" where their data can't be had. */
const withRegions = async <T>(answer: Promise<T>) => {
  const [result] = await Promise.all([answer, loadRegionData().catch(() => {})])
  return result
}

const isIndividual = (type?: api.Id) => Number(type) === companyKinds.individual

export async function getAdminCompanyList(query: api.AdminCompanyQuery) {
  const isLight = isIndividual(query.type)
  const ask = isLight ? api.getAdminPersonalCompanyList : api.getAdminCompanyList
  return addDisplay(await withRegions(ask({ ...query, delFlag: 1 })), company => ({
    type: query.type,
    title: company.companyCode,
    labelInfo: companyStateMap.label(company.state),
    contentList: rows({
      企业名称: company.companyName || '-',
      省市区: getAreaName(company.areaCode),
      联系人: company.contactPerson || (isLight ? '轻量用户' : '-'),
      联系方式: { type: 'phone', content: company.contactWay },
    }),
  }))
}

export async function getAdminCompanyDetail(params: api.ById & { type?: api.Id }) {
  const ask = isIndividual(params.type) ? api.getAdminPersonalCompanyDetail : api.getAdminCompanyDetail
  const company = existing(await withRegions(ask(params)), '企业')
  const time = (value?: string) => timeFormat(value, 'yyyy-mm-dd hh:MM:ss')
  return {
    ...company,
    detailInfo: rows({
      企业名称: company.companyName || '-',
      省市区: getAreaName(company.areaCode),
      详细地址: company.address || '-',
      行业: formatIndustryType(company.industry),
      企业联系人: company.contactPerson,
      联系方式: { type: 'phone', content: company.contactWay },
      创建人: company.createdBy,
      创建时间: time(company.createdTime),
      最后更新: time(company.updateTime),
    }),
  }
}

type AnyDevice = api.AdminDevice & Pick<api.ManufacturerAssetRow, 'refCompanyName' | 'productDate'>

/** What a device is told apart by, beside its name. */
const deviceRows: Record<number, (device: AnyDevice) => Record<string, string | undefined>> = {
  [deviceKinds.ledger]: device => ({ 设备分类: device.deviceType, 所属企业: device.companyName || '-' }),
  [deviceKinds.individual]: device => ({
    设备分类: device.deviceType,
    用户: device.contactPerson || '轻量用户',
    联系电话: device.contactWay || '-',
  }),
  [deviceKinds.manufacturer]: device => ({
    制造厂商: device.companyName || '-',
    所属企业: device.refCompanyName || '-',
    出厂日期: device.productDate || '-',
  }),
}

const deviceServers: Record<number, (query: api.AdminDeviceQuery) => Promise<api.PageResult<AnyDevice>>> = {
  [deviceKinds.ledger]: query => api.getAccessDeviceList(query),
  [deviceKinds.individual]: query => api.getPersonalDeviceList(query),
  [deviceKinds.manufacturer]: query =>
    api.queryManufacturerAssets({ ...query, organAccess: false, companyAccess: true, tenantAccess: false }),
}

export async function getAccessDeviceList(query: api.AdminDeviceQuery) {
  const type = Number(query.type ?? deviceKinds.ledger)
  return addDisplay(await deviceServers[type]!(query), device => ({
    type,
    title: device.deviceName,
    image: device.drawPath || '-',
    labelInfo: device.monitorFlag ? ({ title: '已监控', tone: 'blue' } as const) : undefined,
    contentList: rows(deviceRows[type]!(device)),
  }))
}

const ownRows = (device: api.AdminPersonalDevice) =>
  rows({
    设备名称: device.deviceName,
    设备编号: device.assetNumber,
    设备分类: device.retailDeviceType,
    数控系统: device.cnc,
    设备厂商: device.manufacturer,
    企业编号: device.companyCode,
    企业联系人: device.contactPerson,
    联系方式: { type: 'phone', content: device.contactWay },
  })

interface DeviceParams {
  id: api.Id
  tenantId: api.Id
  assetId: api.Id
  type?: api.Id
}

/** A device in full; `extra` holds what its company has added. */
export async function getAdminDeviceDetail({ id, tenantId, assetId, type }: DeviceParams) {
  const load = async () => {
    if (Number(type) === deviceKinds.individual) {
      const device = existing(await api.getPersonalDeviceDetail({ assetId }), '设备')
      return { ...device, extra: undefined, detailInfo: ownRows(device) }
    }
    const device = existing(await api.getAccessDeviceDetail({ id, tenantId }), '设备')
    return {
      ...device,
      detailInfo: [
        ...rows({ 设备名称: device.deviceName }),
        ...placeRows(device, true),
        ...makeRows(device, true),
      ],
    }
  }
  const device = await load()
  return {
    ...device,
    image: device.drawPath || '-',
    createInfo: rows({
      创建人: device.createdBy,
      创建时间: device.createdTime,
      最后更新: device.updateTime,
    }),
  }
}
