import * as api from '@/common/api'
import type { Backend } from '../backend'
import { missing, paged, refuse } from '../envelope'
import type { User } from '../world'
import { readTraits } from '../world/personalDevices'

/** The devices of individual customers. */
export function personalDevices({ world, serve }: Backend) {
  const devicesOf = (user: User) => world.personalDevices.filter(device => device.tenantId === user.tenantId)
  const find = (user: User, id: unknown) =>
    devicesOf(user).find(device => device.id === Number(id)) ?? missing('设备')

  /** As operators see it, with its owner. */
  function withOwner(device: (typeof world.personalDevices)[number]) {
    const owner = world.companies.find(({ tenantId }) => tenantId === device.tenantId)
    const { companyCode, contactPerson, contactWay, createdTime, updateTime } = owner ?? {}
    return {
      ...device,
      deviceType: device.retailDeviceType,
      companyCode,
      contactPerson,
      contactWay,
      createdBy: contactPerson,
      createdTime,
      updateTime,
    }
  }

  serve([api.getQuicklyDevices, api.getPersonalDeviceList], ({ user, sent }) => {
    const { deviceName = '', assetNumber, searchName = '' } = sent as Partial<Record<string, string>>
    const devices = user.system === 'admin' ? world.personalDevices.map(withOwner) : devicesOf(user)
    return paged(
      devices.filter(
        one =>
          one.deviceName.includes(deviceName) &&
          (!assetNumber || one.assetNumber === assetNumber) &&
          ('contactWay' in one ? `${one.deviceName} ${one.contactWay}` : one.deviceName).includes(searchName),
      ),
      sent,
    )
  })
  serve(api.getPersonalDeviceDetail, ({ user, sent }) => {
    const device = world.personalDevices.find(({ assetId }) => String(assetId) === sent.assetId)
    if (user.system !== 'admin' || !device) missing('设备')
    return withOwner(device)
  })
  serve(api.getQuicklyDeviceInfo, ({ user, sent }) => {
    const { id: _, assetId: _assetId, deviceModel: _model, ...told } = find(user, sent.id)
    return told
  })
  serve(
    api.getPersonalDeviceInfo,
    ({ user, sent }) => devicesOf(user).find(device => String(device.mftrAssetId) === sent.arg) ?? null,
  )
  serve(api.putQuicklyDevice, ({ user, sent }) => {
    if (!sent.deviceName?.trim()) refuse('请填写设备名称')
    const { cncId, manufacturerId, ...values } = sent
    Object.assign(find(user, sent.id), values, readTraits({ cncId, manufacturerId }), { id: Number(sent.id) })
  })
}
