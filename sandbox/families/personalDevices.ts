import * as api from '@/common/api'
import type { Backend } from '../backend'
import { codes, paged, refuse } from '../envelope'
import type { User } from '../world'
import { nameOf } from '../world/lookups'

/** The devices of individual customers. */
export function personalDevices({ world, serve }: Backend) {
  const devicesOf = (user: User) => world.personalDevices.filter(device => device.tenantId === user.tenantId)
  const find = (user: User, id: unknown) =>
    devicesOf(user).find(device => device.id === Number(id)) ?? refuse('设备不存在', codes.missing)

  serve(api.getQuicklyDevices, ({ user, sent }) =>
    paged(
      devicesOf(user).filter(
        ({ deviceName, assetNumber }) =>
          deviceName.includes(sent.deviceName ?? '') &&
          (!sent.assetNumber || assetNumber === sent.assetNumber),
      ),
      sent,
    ),
  )
  serve(api.getQuicklyDeviceInfo, ({ user, sent }) => find(user, sent.id))
  serve(
    api.getPersonalDeviceInfo,
    ({ user, sent }) => devicesOf(user).find(device => String(device.mftrAssetId) === sent.arg) ?? null,
  )
  serve(api.putQuicklyDevice, ({ user, sent }) => {
    if (!sent.deviceName?.trim()) refuse('请填写设备名称')
    const { cncId, manufacturerId, ...values } = sent
    Object.assign(find(user, sent.id), values, {
      id: Number(sent.id),
      cncIdStr: String(cncId),
      cnc: nameOf(cncId),
      manufacturerIdStr: String(manufacturerId),
      manufacturer: nameOf(manufacturerId),
    })
  })
}
