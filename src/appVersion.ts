import * as api from '@/common/api'
import { appVersion, platform } from '@/platform/device'
import { storage } from '@/platform/storage'
import { checkUpgrade } from '@/platform/upgrade'
import { navigateHelper, openPage } from '@/router'
import { reLaunch, topPage } from '@/runtime'
import { useLoginStore } from '@/store/modules/loginStore'

/**
 * Offers the newest version of the app, and answers whether there is one that isn't installed. Nobody has asked for it
 * where `moment` is given: the offer waits for that.
 */
export async function offerNewVersion(moment?: () => Promise<unknown>) {
  const { setVersionInfo } = useLoginStore()
  const { code, version, url } = (await checkUpgrade()).result
  const isNew = code > 0
  setVersionInfo(isNew ? { latestVersion: version, appNeedUpdate: true } : { appNeedUpdate: false })
  // A reload has brought the offer back by itself.
  if (isNew && topPage.value?.path !== navigateHelper.upgradePopup) {
    await moment?.()
    openPage('upgradePopup', {}, { version, url })
  }
  return isNew
}

/** Asks for the newest version; one that the backend insists on takes the app to its update page. */
export async function getAppVersion() {
  const version = await api.getAppVersion({ appType: platform === 'ios' ? 2 : 1, appVersion })
  storage.set('versionInfo', version)
  useLoginStore().setVersionInfo(version)
  if (version.forceUpdate) reLaunch(navigateHelper.update)
  return version
}
