import { namedGet, type Id, type PageResult, type Paging } from '../operation'
import type { UploadedFile } from '../types'
import type { DeviceAsset } from './device'
import type { AdminDevice } from './oversight'
import type { OutRepairRow } from './outRepair'

/* Products of manufacturers: the devices that they have sold */

export interface ManufacturerAsset {
  id: Id
  assetId?: Id
  /** Marks a product of its maker; without it `id` and `assetId` are those of the company's own device. */
  refAssetId?: Id
  /** The manufacturer, and the company that owns the device. */
  tenantId: Id
  refTenantId?: Id
  equFactoryId?: Id
  deviceName: string
  assetNumber?: string
  drawPath?: string
  createdTime?: string
  organName?: string
  typeName?: string
  deviceClass?: string
  equFactory?: string
  controlSystem?: string
  deviceModel?: string
  factoryNumber?: string
  productDate?: string
  /** End of the warranty, and whether it has passed. */
  deadline?: string
  beyond?: boolean
  /** JSON text of an object from extension field to value. */
  extra?: string
  archives?: (UploadedFile & { archiveName: string })[]
}

export interface ManufacturerAssetRow extends AdminDevice {
  /** The company that owns the device. */
  refCompanyName?: string
  assetNumber?: string
  typeName?: string
  productDate?: string
  /** End of the warranty. */
  deadline?: string
}

export interface ManufacturerAssetQuery extends Paging {
  searchName?: string
  /** Whose products to list. */
  organAccess?: boolean
  companyAccess?: boolean
  tenantAccess?: boolean
}

export interface ProductRepairQuery extends Paging {
  mftrAssetId: Id
  states?: Id[]
  repUserName?: string
  orderType?: Id
  startTime?: string
  endTime?: string
  queryRepExpEndTime?: boolean
}

const repairRecords = (address: `/${string}`) =>
  namedGet<PageResult<OutRepairRow>, ProductRepairQuery>(address)

export const queryManufacturerAssets = namedGet<PageResult<ManufacturerAssetRow>, ManufacturerAssetQuery>(
  '/device/api/manufacturerAsset/query/page',
)
export const getProductInfo = namedGet<ManufacturerAsset, Id>(
  '/device/api/manufacturerAsset/query/{arg}?toDevice=true',
)
/** The company's device that a product has become, by the product's id. */
export const getDeviceInfoByMftrAssetId = namedGet<DeviceAsset | null, Id>(
  '/device/api/deviceAsset/orep/mftrCodeScan/{arg}',
)

/* Out-repair orders of a product, as the owner, the manufacturer and the park operator see them */

export const getLightweightRepairRecordPage = repairRecords(
  '/out-repair/api/lightweight/repairOrder/app/deviceDetail/query/page',
)
export const getMftrRepairRecordPage = repairRecords('/out-repair/api/mftr/outRepairOrder/app/query/page')
export const getAdminMftrRepairRecordPage = repairRecords(
  '/out-repair/api/back/outRepairOrder/mftr/query/page',
)
