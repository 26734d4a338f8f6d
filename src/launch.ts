import { watch } from 'vue'
import { onSessionExpired } from '@/common/api/http'
import { offerNewVersion } from '@/appVersion'
import { watchAppLifecycle, watchBackButton, watchBackSwipe } from '@/platform/appLifecycle'
import { appVersion, platform } from '@/platform/device'
import { lockPortrait, setStatusBarText } from '@/platform/screen'
import { storage } from '@/platform/storage'
import { startPushNotifications } from '@/pushNotifications'
import { tabSets } from '@/router/tabs'
import { getPages, goBack, restart, runHooks, topPage, untilPaused } from '@/runtime'
import { reportPosition } from '@/session/duty'
import { expireSession } from '@/session/end'
import { bringLeftPages } from '@/session/leftPages'
import { keepRights } from '@/session/start'
import { useCommonStore } from '@/store/modules/commonStore'
import { useLoginStore, type Role } from '@/store/modules/loginStore'
import { saveState } from '@/store/persistence'

const upgradeCheckInterval = 3_600_000

/** What the app does once, before its first page opens. */
export function launch() {
  void lockPortrait()
  void findNewVersion()
  const login = useLoginStore()
  login.setPlatform(platform)
  restoreSession()
  tidyStorage()
  const common = useCommonStore()
  common.setReminder(false)
  common.setQuicklyReminder(false)
  onSessionExpired(expireSession)
  // Somebody has signed in or out in another tab of the browser; this one joins him.
  storage.watchOtherTabs('accessToken', restart)
  reportPosition()
  keepRights()
  bringLeftPages()
  startPushNotifications()
  watchAppLifecycle({ show: onShow, hide: onHide })
  watchBackButton(goBack)
  watchBackSwipe(() => topPage.value?.entry.overlay || goBack())
  followPageColours()
}

function onShow() {
  if (Date.now() - (storage.get<number>('checkUpdateTime') ?? 0) > upgradeCheckInterval) void findNewVersion()
  runHooks(topPage.value, 'show')
}

function onHide() {
  saveState()
  runHooks(topPage.value, 'hide')
}

async function findNewVersion() {
  storage.set('checkUpdateTime', Date.now(), { until: 'update' })
  // Nobody waits for the check; the next one may succeed.
  await offerNewVersion(quietMoment).catch(() => useLoginStore().setVersionInfo({ appNeedUpdate: false }))
}

/** A person who is filling in a form, or comes back to it from the camera, is left alone. */
async function quietMoment() {
  const isAlone = () => getPages().length === 1
  do {
    if (!isAlone()) await new Promise(resolve => watch(isAlone, resolve, { once: true }))
    await untilPaused()
  } while (!isAlone())
}

/**
 * Rebuilds the session from its own storage keys, which are fresher than the saved state. Each is stored anew by that: it
 * moves what an older version has kept in the open into the keychain.
 */
function restoreSession() {
  const accessToken = storage.get<string>('accessToken')
  if (!accessToken) return
  const login = useLoginStore()
  const role = storage.get<Role>('appLoginType')
  login.setAppLoginType(role && Object.hasOwn(tabSets, role) ? role : 'companyUser')
  login.setSystemType(storage.get('systemType') ?? 'company')
  login.setSystemTypeList(storage.get('systemTypeList') ?? ['company'])
  login.setLoginInfo({ userInfo: storage.get('userInfo') ?? {}, accessToken })
  login.setAdminLoginInfo(storage.get('adminLoginInfo') ?? {})
  login.setCompanyLoginInfo(storage.get('companyLoginInfo') ?? {})
  login.setBtnPermission(storage.get('btnPermission'))
}

/** Older versions have stored these without a word on how long they live. */
const lasting = ['loginInfo', 'loginInfoList', 'privacyAgreed', 'workbenchKey']

/** A new version starts without the caches of the old one, and nobody with what another sign-in has left. */
function tidyStorage() {
  if (storage.get('preVersion') !== appVersion) {
    for (const key of lasting) storage.set(key, storage.get(key), { until: 'uninstall' })
    storage.end('update')
    storage.set('preVersion', appVersion, { until: 'uninstall' })
  }
  // One that was never completed has stored its tokens all the same.
  if (!storage.get('accessToken')) storage.end('signOut')
}

/** The phone's status bar lies over the top of the page. */
function followPageColours() {
  watch(
    () => topPage.value?.entry,
    entry => void setStatusBarText(entry?.statusText ?? entry?.barText ?? 'black'),
  )
}
