import type { QueryRegion } from '@/common/api'
import { getLocation } from '@/platform/location'
import { canOpenSettings, isLocationEnabled, openLocationSettings } from '@/platform/permission'
import { describeLocation } from '@/platform/places'
import { storage } from '@/platform/storage'
import { showModal, untilPaused, usePage } from '@/runtime'
import { useCartStore } from '@/store/modules/cartStore'

const checkedKey = 'checkSystemEnableLocationTime'
const day = 86_400_000

/** Where the phone is; a municipality is its own city. */
async function findRegion(): Promise<QueryRegion | undefined> {
  const { province, city } = (await describeLocation(await getLocation()))?.region ?? {}
  if (typeof province !== 'string') return undefined
  const isOwnCity = typeof city !== 'string' || !city || city === province
  return { provinceName: province, cityName: isOwnCity ? '市辖区' : city }
}

/** Asks once a day whether the mall should show what is sold where the phone is. */
export function useRegionCheck(reload: () => void) {
  const { isOnTop } = usePage()
  const cart = useCartStore()

  async function offerSettings() {
    const { confirm } = await showModal({
      title: '提示',
      content: '请开启位置信息权限,否则无法获取定位信息',
      showCancel: canOpenSettings,
      confirmText: canOpenSettings ? '去开启' : '确定',
    })
    if (!confirm) return
    storage.set(checkedKey, 0)
    void openLocationSettings()
  }

  async function check() {
    if (Date.now() - (storage.get<number>(checkedKey) ?? 0) < day) return
    storage.set(checkedKey, Date.now())
    if (!(await isLocationEnabled())) {
      await untilPaused()
      return void (isOnTop() && offerSettings())
    }
    // Who can't be found keeps his region.
    const found = await findRegion().catch(() => undefined)
    if (!found) return
    const { provinceName, cityName, default: isDefault } = cart.currentLocation
    if (isDefault || (provinceName === found.provinceName && cityName === found.cityName))
      return cart.setCurrentLocation(found)
    await untilPaused()
    if (!isOnTop()) return
    const { confirm } = await showModal({
      title: '提示',
      content: `您的位置已切换到${found.provinceName}${found.cityName},是否切换当前所在地？`,
      confirmText: '切换',
    })
    if (!confirm) return
    cart.setCurrentLocation(found)
    reload()
  }
  void check()
}
