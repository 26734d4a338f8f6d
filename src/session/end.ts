import * as api from '@/common/api'
import { storage } from '@/platform/storage'
import { navigateHelper } from '@/router'
import { reLaunch, restart, topPage } from '@/runtime'
import { useLoginStore } from '@/store/modules/loginStore'
import { leavePages } from './leftPages'

let leaving: ReturnType<typeof setTimeout> | undefined

/** Forgets the session and opens the sign-in page. */
export function endSession() {
  clearTimeout(leaving)
  leaving = undefined
  const login = useLoginStore()
  // A session that has expired names nobody any more: its user goes on with his drafts when he has signed in again.
  const { userId } = login.userInfo
  if (userId) void import('@/platform/drafts').then(({ dropDrafts }) => dropDrafts(`${userId}:`))
  login.clearLoginInfo()
  reLaunch(navigateHelper.login)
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
  // Whoever registers has none that could end.
  const hadSession = Boolean(login.accessToken)
  if (hadSession) void leavePages()
  login.clearLoginInfo()
  if (topPage.value?.path === navigateHelper.login) return false
  if (hadSession) leaving ??= setTimeout(endSession, 1000)
  return code !== 50100 && code !== 51200
}
