import type { OutRepairDevice, RetailDeviceType } from '@/common/api'
import { createRequestedDevice, describeDevice } from '@/components/request/requestedDevice'
import type { LedgerDevice } from '@/components/request/useLedgerDevice'

/** A device of the company that providers are asked to repair. */
export const createCompanyDevice = () => ({
  ...createRequestedDevice(),
  /** Id of its record. */
  id: '' as LedgerDevice['id'],
  /** What the person sees of it. */
  name: '',
  assetNumber: '',
  mftrCompanyName: '',
  drawPath: '',
  /** It has no record: the company has named its type alone. */
  isQuickAdded: false,
  /** Its record doesn't say of which type it is. */
  lacksType: false,
  /** Providers may repair it. */
  isRepairable: true,
  /** Who repairs under warranty, where the company has a team of its own: the maker or the team. Nobody has said yet: null. */
  isForMaker: null as boolean | null,
})

export type CompanyDevice = ReturnType<typeof createCompanyDevice>

export const fromLedger = (record: LedgerDevice): CompanyDevice => ({
  ...createCompanyDevice(),
  ...describeDevice({
    assetId: record.assetId,
    // Providers want to know what kind of machine it is.
    deviceName: record.deviceType,
    retailDeviceTypeId: record.deviceTypeId,
    cncIdStr: record.controlSystemIdStr,
    cnc: record.controlSystem,
    manufacturerIdStr: record.equFactoryIdStr,
    // Its name alone can't be sent.
    manufacturer: record.equFactoryIdStr ? record.equFactory : '',
    deviceModel: record.deviceModel,
    mftrAssetId: record.mftrAssetId,
    beyond: record.beyond,
  }),
  id: record.id,
  name: record.deviceName,
  assetNumber: record.assetNumber,
  mftrCompanyName: record.mftrAssetId ? (record.mftrCompanyName ?? '') : '',
  drawPath: record.drawPath ?? '',
  lacksType: !record.deviceTypeId,
  isRepairable: record.repairEnable !== 0,
})

/** The device of the order that a request takes the place of. Its warranty is not asked again. */
export function fromOrder(record: OutRepairDevice): Partial<CompanyDevice> {
  // A machine without a record may be known by its type alone.
  const deviceName = record.deviceName ?? record.deviceType ?? ''
  const {
    mftrAssetId: _,
    isOnWarranty: _isOnWarranty,
    ...device
  } = describeDevice({
    ...record,
    deviceName,
    retailDeviceTypeId: record.deviceTypeId,
  })
  return {
    ...device,
    name: deviceName,
    assetNumber: record.assetNumber ?? '',
    drawPath: record.drawPath ?? '',
    isQuickAdded: !device.assetId,
    lacksType: !record.deviceTypeId,
  }
}

export const fromType = ({ id, dicName, drawPath = '' }: RetailDeviceType): CompanyDevice => ({
  ...createCompanyDevice(),
  retailDeviceTypeId: id,
  deviceName: dicName,
  name: dicName,
  drawPath,
  isQuickAdded: true,
})
