import type { PersonalDevice, RepairRequest } from '@/common/api'
import { devicePicture } from './devices'
import { idOf, nameOf } from './lookups'
import type { User } from './users'

type Seed = [deviceName: string, type: string, model: string, organName: string, remark: string, cnc?: string]

const seeds: Seed[] = [
  ['二手数控车床', '数控车床', 'CK6140', '车间一', '主轴换过轴承', 'YS-900E'],
  ['小型空压机', '螺杆空压机', 'KY-7.5', '车间一', '', '无数控系统'],
  ['台式钻床', '摇臂钻床', 'Z4116', '车间二', '', '无数控系统'],
  ['立式加工中心', '立式加工中心', 'VMC850', '车间二', '白班使用'],
]

type OwnDevice = PersonalDevice & { id: number; assetId: number; tenantId: number }

/** Devices that individual customers keep in the app themselves. */
export const createPersonalDevices = (users: User[]): OwnDevice[] =>
  users
    .filter(user => user.userType === '2')
    .flatMap((user, owner) =>
      seeds.map(([deviceName, retailDeviceType, deviceModel, organName, remark, cnc], index) => ({
        id: 9701 + owner * 100 + index,
        assetId: 9751 + owner * 100 + index,
        tenantId: user.tenantId,
        assetNumber: `GR${String(index + 1).padStart(4, '0')}`,
        deviceName,
        deviceModel,
        retailDeviceType,
        retailDeviceTypeId: idOf(retailDeviceType),
        // One whose picture nobody has taken yet.
        drawPath: index === 1 ? undefined : devicePicture(retailDeviceType),
        cnc,
        cncIdStr: cnc && String(idOf(cnc)),
        organName,
        remark,
        // One that the company has built, and answers for.
        mftrAssetId: index === 3 ? 8801 : -1,
        beyond: index !== 3,
      })),
    )

/** Forms send the ids of what a record also has the names of. */
export const readTraits = ({ cncId, manufacturerId }: Pick<RepairRequest, 'cncId' | 'manufacturerId'>) => ({
  cncIdStr: String(cncId),
  cnc: nameOf(cncId),
  manufacturerIdStr: String(manufacturerId),
  manufacturer: nameOf(manufacturerId),
})

/** Keeps the device that somebody has described in a request for a repair. */
export function keepDevice(devices: OwnDevice[], { tenantId }: User, request: RepairRequest) {
  const { deviceName, deviceModel, retailDeviceTypeId = '', mftrAssetId } = request
  const id = Math.max(9700, ...devices.map(device => device.id)) + 1
  const number = devices.filter(device => device.tenantId === tenantId).length + 1
  devices.push({
    id,
    assetId: id + 50,
    tenantId,
    assetNumber: `GR${String(number).padStart(4, '0')}`,
    deviceName,
    deviceModel,
    retailDeviceType: nameOf(retailDeviceTypeId) ?? deviceName,
    retailDeviceTypeId,
    drawPath: devicePicture(deviceName),
    ...readTraits(request),
    mftrAssetId: mftrAssetId || -1,
    beyond: true,
  })
}
