import type * as api from '@/common/api'
import { rows } from './display'

/* What the ledger tells of a device. Operators see some more of it. */

export const placeRows = (device: api.DeviceAsset, isForOperators = false) =>
  rows({
    设备编号: device.assetNumber,
    使用部门: device.organName,
    设备分类: device.typeName,
    ...(isForOperators && { 平台设备分类: device.deviceType }),
    固定资产编码: device.assetCode,
    设备类别: device.deviceClass,
    责任人: device.responsible,
  })

export const makeRows = (device: api.DeviceAsset & Partial<api.AdminDeviceDetail>, isForOperators = false) =>
  rows({
    投产日期: device.productDate,
    ...(!isForOperators && { 使用年限: device.userYears }),
    出厂编号: device.factoryNumber,
    型号: device.deviceModel,
    ...(isForOperators && { '设备原值(元)': { type: 'amount', content: device.assetValue } }),
    数控系统: device.controlSystem,
    设备厂家: device.equFactory,
    ...(isForOperators && { 使用年限: device.useYears }),
  })
