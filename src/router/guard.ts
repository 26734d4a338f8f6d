import type { Guard } from '@/runtime'
import { storage } from '@/platform/storage'
import { useLoginStore, type Role } from '@/store/modules/loginStore'
import { navigateHelper, type RouteKey } from './navigateHelper'

/** The home page of each role. */
export const homeMap = {
  admin: 'adminHome',
  companyUser: 'home',
  privateUser: 'quicklyHome',
} as const satisfies Record<Role, RouteKey>

const homePages = Object.values(homeMap).map(key => navigateHelper[key])

/** Sends signed-in users past the sign-in page, opened notifications to the messages, and roles to their own home. */
export const guard: Guard = (to, from) => {
  const { appLoginType: role = 'companyUser', tabBarList } = useLoginStore()

  if (to.path === navigateHelper.login && storage.get('accessToken')) return navigateHelper[homeMap[role]]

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
