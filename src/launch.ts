import { watch } from 'vue'
import { onSessionExpired } from '@/common/api/http'
import { offerNewVersion } from '@/common/service'
import { watchAppLifecycle, watchBackButton, watchBackSwipe } from '@/platform/appLifecycle'
import { appVersion, platform } from '@/platform/device'
import { lockPortrait, setStatusBarText } from '@/platform/screen'
import { storage } from '@/platform/storage'
import { startPushNotifications } from '@/pushNotifications'
import { homeMap, navigateHelper, openPage } from '@/router'
import { goBack, runHooks, topPage } from '@/runtime'
import { useCommonStore } from '@/store/modules/commonStore'
import { useLoginStore, type Role } from '@/store/modules/loginStore'
import { saveState } from '@/store/persistence'
import { VeskManager } from '@/vesk'

const upgradeCheckInterval = 3_600_000

/** What the app does once, before its first page opens. */
export function launch() {
  void lockPortrait()
  void findNewVersion()
  const login = useLoginStore()
  login.setPlatform(platform)
  restoreSession()
  resetStorageAfterUpdate()
  const common = useCommonStore()
  common.setReminder(false)
  common.setQuicklyReminder(false)
  common.resetCollector()
  endExpiredSessions()
  connectChat()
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
  storage.set('checkUpdateTime', Date.now())
  // Nobody waits for the check; the next one may succeed.
  await offerNewVersion().catch(() => useLoginStore().setVersionInfo({ appNeedUpdate: false }))
}

/** Rebuilds the session from its own storage keys, which are fresher than the saved state. */
function restoreSession() {
  const login = useLoginStore()
  const role = storage.get<Role>('appLoginType')
  login.setAppLoginType(role && Object.hasOwn(homeMap, role) ? role : 'companyUser')
  login.setSystemType(storage.get('systemType') ?? 'company')
  login.setSystemTypeList(storage.get('systemTypeList') ?? ['company'])
  login.setLoginInfo({ userInfo: storage.get('userInfo') ?? {}, accessToken: storage.get('accessToken') })
  login.setAdminLoginInfo(storage.get('adminLoginInfo') ?? {})
  login.setCompanyLoginInfo(storage.get('companyLoginInfo') ?? {})
  login.setBtnPermission(storage.get('btnPermission') ?? {})
}

const lasting = ['loginInfo', 'loginInfoList', 'privacyAgreed', 'workbenchKey']
const session = [
  'accessToken',
  'userInfo',
  'appLoginType',
  'systemType',
  'systemTypeList',
  'companyLoginInfo',
  'adminLoginInfo',
  'btnPermission',
]

/** A new version starts without the caches of the old one, but with its session and what a person does only once. */
function resetStorageAfterUpdate() {
  if (storage.get('preVersion') === appVersion) return
  const kept = storage.get('accessToken') ? [...lasting, ...session] : lasting
  const values = kept.map(key => [key, storage.get(key)] as const)
  storage.clear()
  for (const [key, value] of values) storage.set(key, value)
  storage.set('preVersion', appVersion)
}

/** After the backend has ended the session, the sign-in page opens once, however many requests noticed it. */
function endExpiredSessions() {
  let opening: ReturnType<typeof setTimeout> | undefined
  onSessionExpired(code => {
    useLoginStore().clearLoginInfo()
    if (topPage.value?.path === navigateHelper.login) return false
    opening ??= setTimeout(() => {
      opening = undefined
      openPage('login')
    }, 1000)
    return code !== 50100 && code !== 51200
  })
}

/** Keeps the chat client connected as the signed-in user, and only while there is one. Operators don't chat. */
function connectChat() {
  const login = useLoginStore()
  watch(
    () => [login.userInfo.userId, login.userInfo.imToken] as const,
    ([userId, token]) => {
      if (token && login.appLoginType !== 'admin') void VeskManager.connect(`${userId}-1`, token)
      else void VeskManager.disconnect()
    },
    { immediate: true },
  )
}

/** The phone's status bar lies over the top of the page. */
function followPageColours() {
  watch(
    () => topPage.value?.entry,
    entry => void setStatusBarText(entry?.statusText ?? entry?.barText ?? 'black'),
  )
}
