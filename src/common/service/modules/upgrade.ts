import { checkUpgrade } from '@/platform/upgrade'
import { openPage } from '@/router'
import { useLoginStore } from '@/store/modules/loginStore'

/** Offers the newest version of the app, and answers whether there is one that isn't installed. */
export async function offerNewVersion() {
  const { setVersionInfo } = useLoginStore()
  const { code, version, url } = (await checkUpgrade()).result
  const isNew = code > 0
  setVersionInfo(isNew ? { latestVersion: version, appNeedUpdate: true } : { appNeedUpdate: false })
  if (isNew) openPage('upgradePopup', { version, url })
  return isNew
}
