import { storage } from '@/platform/storage'
import { navigateHelper } from '@/router'
import type { Guard } from '@/runtime'
import { useLoginStore } from '@/store/modules/loginStore'
import { homeMap } from './homes'

const homePages = Object.values(homeMap).map(key => navigateHelper[key])

/** What a user with a temporary password may open. */
const { changePassword, update, upgradePopup } = navigateHelper
const openWithTemporaryPassword = [changePassword, update, upgradePopup]

/**
 * Sends signed-in users past the sign-in page, opened notifications to the messages, and roles to their own home. A
 * temporary password has to be changed first.
 */
export const guard: Guard = (to, from) => {
  const { appLoginType: role = 'companyUser', tabBarList, userInfo } = useLoginStore()
  const isSignedIn = Boolean(storage.get('accessToken'))

  if (isSignedIn && userInfo.resetFlag && !openWithTemporaryPassword.includes(to.path)) {
    // What is being typed there stays.
    return from?.path === changePassword ? false : changePassword
  }

  if (isSignedIn && to.path === navigateHelper.login) return navigateHelper[homeMap[role]]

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
