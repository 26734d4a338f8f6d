import * as api from '@/common/api'
import { storage } from '@/platform/storage'
import { navigateHelper } from '@/router'
import { reLaunch, restart, topPage } from '@/runtime'
import { useLoginStore } from '@/store/modules/loginStore'
import { leaveCart } from '@/store/persistence'
import { leavePages } from './leftPages'

let leaving: ReturnType<typeof setTimeout> | undefined

function openSignIn() {
  clearTimeout(leaving)
  leaving = undefined
  reLaunch(navigateHelper.login)
}

/** Forgets the session, with all that its user has begun in either system, and opens the sign-in page. */
export function endSession() {
  const login = useLoginStore()
  const users = [login, login.companyLoginInfo, login.adminLoginInfo].flatMap(
    ({ userInfo }) => userInfo?.userId ?? [],
  )
  void import('@/platform/drafts').then(({ dropDrafts }) => users.forEach(id => dropDrafts(`${id}:`)))
  login.clearLoginInfo()
  openSignIn()
}

/** Signs out at once. The backend hears of it afterwards, by the token of the session that has ended. */
export function signOut() {
  const { accessToken } = useLoginStore()
  endSession()
  const header = { ...api.background, Authorization: `Bearer ${accessToken}` }
  api.logout(undefined, header).catch(() => {})
}

/**
 * The backend has ended the session: the sign-in page opens once, however many requests noticed it. Answers whether a
 * message about it makes sense.
 */
export function expireSession(code: number) {
  if (storage.isChangedElsewhere('accessToken')) {
    restart()
    return false
  }
  const login = useLoginStore()
  // Whoever registers has none that could end, nor has the next person, who may just be choosing his system.
  const hadSession = Boolean(login.accessToken)
  if (hadSession) {
    void leavePages()
    leaveCart(login.buyerId)
    login.clearLoginInfo()
  }
  // Until then the open pages ask without a session, and would hide the reason.
  if (leaving || topPage.value?.path === navigateHelper.login) return false
  if (hadSession) leaving = setTimeout(openSignIn, 1000)
  return code !== 50100 && code !== 51200
}
