import { storage } from '@/platform/storage'
import { navigateHelper } from '@/router'
import type { Guard } from '@/runtime'
import { useLoginStore } from '@/store/modules/loginStore'
import { homeMap } from './homes'

const homePages = Object.values(homeMap).map(key => navigateHelper[key])

const { changePassword, login, update, upgradePopup } = navigateHelper

/** What a user with a temporary password may open. */
const openWithTemporaryPassword = [changePassword, update, upgradePopup]

/** What anybody may open. */
const openToAll = [
  login,
  navigateHelper.loginOld,
  navigateHelper.registerTip,
  navigateHelper.quicklyRegister,
  navigateHelper.trialRegister,
  '/pages/newLogin/resetPassword/resetPassword',
  navigateHelper.webViewPage,
  update,
  upgradePopup,
]

/**
 * Asks for a sign-in, and for the change of a temporary password. Sends signed-in users past the sign-in page, opened
 * notifications to the messages, and roles to their own home.
 */
export const guard: Guard = (to, from) => {
  const { appLoginType: role = 'companyUser', tabBarList, userInfo } = useLoginStore()
  const isSignedIn = Boolean(storage.get('accessToken'))

  const hasFullAccess = isSignedIn && !userInfo.resetFlag
  const openPages = isSignedIn ? openWithTemporaryPassword : openToAll
  if (!hasFullAccess && !openPages.includes(to.path)) {
    // What is being typed there stays.
    if (from && openPages.includes(from.path)) return false
    return isSignedIn ? changePassword : login
  }

  if (isSignedIn && to.path === login) return navigateHelper[homeMap[role]]

  if (storage.get('handleMsg')) {
    storage.remove('handleMsg')
    return role === 'admin' ? navigateHelper.adminNewMessage : navigateHelper.message
  }

  if (homePages.includes(to.path)) {
    const isTab = tabBarList.some(tab => tab.pagePath === to.path)
    return !tabBarList.length || isTab ? undefined : tabBarList[0]!.pagePath
  }

  // Only the page that is already on top, opened with the same query, stays as it is.
  return to.fullPath === from?.fullPath ? false : undefined
}
