import { storage } from '@/platform/storage'
import { navigateHelper, pageTable, type RouteKey, type Visitor } from '@/router'
import type { Guard } from '@/runtime'
import { settings } from '@/settings'
import { useLoginStore } from '@/store/modules/loginStore'
import { homeMap } from './homes'

const homePages = Object.values(homeMap).map(key => navigateHelper[key])

/** Where everybody begins, and is sent from what isn't for him. */
const starts = { ...homeMap, stranger: 'login', newcomer: 'changePassword' } as const

const visitorsOf = new Map(pageTable.map(({ path, for: visitors }) => [`/${path}`, visitors]))

/** Pages that show an outside service: where a deployment lacks it, they are for nobody. */
const services = new Map<string, () => unknown>([
  [navigateHelper.promote, () => settings.websiteUrl],
  [navigateHelper.quicklyBanner, () => settings.websiteUrl],
  [navigateHelper.serviceSystem, () => settings.customerService.host],
  [navigateHelper.knowledgeMap, () => settings.hasGraphSearch],
  ['/pages/admin/video-monitor/index', () => settings.cameraPlayer],
])
const isServed = (path: string) => !services.has(path) || Boolean(services.get(path)!())

const isFor = (path: string, visitor: Visitor) =>
  Boolean(visitorsOf.get(path)?.includes(visitor)) && isServed(path)

/** Whether a page is for the person. Where it isn't, nothing that he sees leads there. */
export const mayOpen = (page: RouteKey) => isFor(navigateHelper[page], useLoginStore().appLoginType)

/** The same for the page at an address. */
export const mayVisit = (address: string) => isFor(address.split('?')[0]!, useLoginStore().appLoginType)

/**
 * Opens a page only to those whom it is for. Sends signed-in users past the sign-in page, opened notifications to the
 * messages, and roles to their own home.
 */
export const guard: Guard = (to, from) => {
  const { appLoginType: role, tabBarList, userInfo } = useLoginStore()
  const isSignedIn = Boolean(storage.get('accessToken'))
  const user = userInfo.resetFlag ? 'newcomer' : role
  const visitor = isSignedIn ? user : 'stranger'
  const start = navigateHelper[starts[visitor]]
  const isHome = homePages.includes(to.path)

  if (!isFor(to.path, visitor)) {
    // What is being read or typed there stays.
    return !isHome && from && isFor(from.path, visitor) ? false : start
  }

  if (isSignedIn && to.path === navigateHelper.login) return start

  if (storage.get('handleMsg')) {
    storage.remove('handleMsg')
    return role === 'admin' ? navigateHelper.adminNewMessage : navigateHelper.message
  }

  if (isHome) {
    const isTab = tabBarList.some(tab => tab.pagePath === to.path)
    return isTab ? undefined : tabBarList[0]?.pagePath
  }

  // Only the page that is already on top, opened with the same query, stays as it is.
  return to.fullPath === from?.fullPath ? false : undefined
}
