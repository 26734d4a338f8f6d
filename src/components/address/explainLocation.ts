import { offerLocationService } from '@/common/service'
import { quitApp } from '@/platform/appLifecycle'
import { canOpenSettings, getLocationState, openAppSettings } from '@/platform/permission'
import { showModal } from '@/runtime'

/** Says that the phone keeps its position to itself, and offers to change that where the app can lead there. */
export async function explainLocation(goOnText: string) {
  if ((await getLocationState()) === 'off') return offerLocationService()
  const { confirm } = await showModal({
    title: '提示',
    content: '无法获取您的位置信息，无法自动定位，请开启应用位置信息权限',
    showCancel: canOpenSettings,
    cancelText: goOnText,
    confirmText: canOpenSettings ? '关闭应用,去开启' : goOnText,
  })
  if (!confirm || !canOpenSettings) return
  await openAppSettings()
  await quitApp()
}
