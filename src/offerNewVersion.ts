import { checkUpgrade } from '@/platform/upgrade'
import { navigateHelper, openPage } from '@/router'
import { topPage } from '@/runtime'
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
    openPage('upgradePopup', { version, url })
  }
  return isNew
}
