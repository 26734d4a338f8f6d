import type { Id, PersonalDevice } from '@/common/api'
import type { FaultReport } from './faultReport'
import { createTraits } from './useDeviceTraits'

/** The device that a provider is asked to come for, as a form holds it. */
export const createRequestedDevice = () => ({
  ...createTraits(),
  assetId: '' as Id,
  /** Its name, or that of its type. */
  deviceName: '',
  retailDeviceTypeId: '' as Id,
  /** The manufacturer's product that it is. */
  mftrAssetId: '' as Id,
  isOnWarranty: false,
})

export type RequestedDevice = ReturnType<typeof createRequestedDevice>

const traits = ['cncId', 'manufacturerId', 'deviceModel'] as const

/** Records, and addresses that carry them, have several words for nothing. */
const told = (value?: Id | null) => (['undefined', 'null', '-1'].includes(String(value)) ? '' : value!)

type Described =
  | 'assetId'
  | 'deviceName'
  | 'retailDeviceTypeId'
  | 'cncIdStr'
  | 'cnc'
  | 'manufacturerIdStr'
  | 'manufacturer'
  | 'deviceModel'
  | 'mftrAssetId'

/** A record, or the address of a page that tells the same. */
export type DeviceRecord = Partial<Pick<PersonalDevice, Described>> & { beyond?: boolean | string }

/** What a record says of a device, for the form. */
export function describeDevice({ beyond, ...record }: DeviceRecord): RequestedDevice {
  const cncId = told(record.cncIdStr)
  const manufacturerId = told(record.manufacturerIdStr)
  const device = {
    assetId: told(record.assetId),
    deviceName: String(told(record.deviceName)),
    retailDeviceTypeId: told(record.retailDeviceTypeId),
    mftrAssetId: told(record.mftrAssetId),
    isOnWarranty: String(beyond) === 'false',
    cncId,
    cnc: cncId ? String(told(record.cnc)) : '',
    manufacturerId,
    manufacturer: String(told(record.manufacturer)),
    deviceModel: String(told(record.deviceModel)),
  }
  return { ...device, known: traits.filter(trait => device[trait]) }
}

/** Puts a device into a form. What the person has said of the fault stays, but for whether the former machine is stopped. */
export function changeDevice<Device extends RequestedDevice>(
  device: Device,
  next: Partial<Device>,
  fault: FaultReport,
) {
  const formerMachine = device.assetId
  Object.assign(device, next)
  if (formerMachine && String(device.assetId) !== String(formerMachine)) fault.haltFlag = ''
}

/** The device as a request carries it. */
export const sendableDevice = ({
  assetId,
  deviceName,
  retailDeviceTypeId,
  mftrAssetId,
  cncId,
  manufacturerId,
  deviceModel,
}: RequestedDevice) => ({
  assetId,
  deviceName,
  retailDeviceTypeId,
  mftrAssetId,
  cncId,
  manufacturerId,
  deviceModel,
})
