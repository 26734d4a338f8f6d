import * as api from '@/common/api'
import { setImUserId } from '@/common/help'
import { getAppAuth, saveJiguangForm, type LoginOutcome } from '@/common/service'
import { storage } from '@/platform/storage'
import { openPage, replacePage } from '@/router'
import { useLoginStore, type LoginInfo, type SystemType } from '@/store/modules/loginStore'
import { openChat } from './chat'
import { openHome } from './homes'

/*
 * From accepted credentials to the first page. None of it belongs to the form that has sent them: the person may have
 * left that meanwhile.
 */

/** Goes on from an accepted sign-in; a user of both systems is asked for one of them before. */
export function enter({ type, result }: LoginOutcome) {
  if (type === 'both') useLoginStore().isChoosingSystem = true
  else openFirstPage(type, result, replacePage)
}

/** The answer of a user of both systems. */
export function chooseSystem(system: SystemType) {
  const { adminLoginInfo, companyLoginInfo } = useLoginStore()
  // The sign-in page stays below: the way to the other system.
  openFirstPage(system, system === 'admin' ? adminLoginInfo : companyLoginInfo, openPage)
}

function openFirstPage(system: SystemType, info: LoginInfo, open: typeof openPage) {
  const { resetFlag } = startSession(system, info)
  if (resetFlag) open('changePassword')
  else openHome()
}

/** Makes a sign-in the session, and answers its user. */
export function startSession(system: SystemType, info: LoginInfo) {
  const login = useLoginStore()
  login.enterSystem(system, info)
  equipSession()
  return login.userInfo
}

/** Moves to the other system, for a user who has signed in to both. */
export function switchSystem() {
  useLoginStore().switchSystem()
  equipSession()
}

/** Brings what a session needs beside its user. Nobody waits for it or hears of a failure. */
function equipSession() {
  const { systemType, userInfo } = useLoginStore()
  const isCompany = systemType === 'company'
  void Promise.allSettled([
    saveJiguangForm(),
    isCompany && connectIM(),
    !userInfo.resetFlag && (isCompany ? getAppAuth() : fetchAdminPermission()),
  ])
}

/** Fetches the token with which the running app connects its chat client. */
async function connectIM() {
  const login = useLoginStore()
  const { accessToken, userInfo } = login
  const { chatPlatform, VeskManager } = await openChat()
  const clientId = await VeskManager.getClientId()
  if (login.accessToken !== accessToken) return
  const { result } = await api.getImToken(
    {
      userId: setImUserId(userInfo.userId!),
      clientId,
      platform: chatPlatform,
      displayName: `客户${(userInfo.phoneNum ?? '').slice(-4)}`,
      portrait: '',
    },
    api.background,
  )
  storage.set('imUserId', result.userId)
  storage.set('imToken', result.token)
  login.setLoginInfo({ userInfo: { imToken: result.token } })
}

async function fetchAdminPermission() {
  const resources = await api.getAuthorizationInfo(undefined, api.background)
  const permissions = resources.filter(({ path }) => path === '/app').map(resource => [resource.id, resource])
  useLoginStore().setBtnPermission(Object.fromEntries(permissions))
}
