import { defineStore } from 'pinia'
import { appVersion } from '@/platform/device'
import { setAppBadge } from '@/platform/badge'
import { push } from '@/platform/push'
import { storage } from '@/platform/storage'
import type { Role } from '@/router/pageTable'
import { tabSets, type Tab } from '@/router/tabs'
import { bringCart, forgetState } from '../persistence'
import type { MenuResource } from './authStore'

export type { Role }
export type SystemType = 'company' | 'admin'

/** The signed-in user: the fields of the token answer and the names that the app uses for them. */
export interface UserInfo {
  userId?: string | number
  userName?: string
  nickname?: string
  realName?: string
  organName?: string
  companyName?: string
  phoneNum?: string
  tenantId?: number
  organId?: string | number
  resetFlag?: boolean | number
  userType?: string | number
  companyType?: number
  imToken?: string
  /** Of an operator who looks after a park: 1 at work, 0 resting. */
  workState?: number
  [field: string]: unknown
}

/** The sign-in to one of the two systems. */
export interface LoginInfo {
  accessToken?: string
  userInfo?: UserInfo
}

interface TabBarItem {
  text: string
  pagePath: string
  iconPath: string
  selectedIconPath: string
  count?: number
  isDot?: boolean
}

interface VersionInfo {
  latestVersion?: string
  currentVersion?: string
  appNeedUpdate?: boolean | ''
  forceUpdate?: boolean
}

/** This tenant's staff work without the home page. */
const tenantWithoutHome = 73931

const picture = (icon: string, variant = '') => `/static/image/double/${icon}${variant}@2x.png`

const companyRole = (user?: UserInfo): Role =>
  String(user?.userType).includes('2') ? 'privateUser' : 'companyUser'

/** All that belongs to one session; it ends at once. */
const noSession = () => ({
  hasLogin: false,
  accessToken: '',
  userInfo: {} as UserInfo,
  companyLoginInfo: {} as LoginInfo,
  adminLoginInfo: {} as LoginInfo,
  /** Both systems have accepted the sign-in, and the user is asked which one to enter. */
  isChoosingSystem: false,
  /** What the user may do; missing until the backend has told. */
  btnPermission: undefined as Record<string, MenuResource> | undefined,
  unReadMesgCount: 0,
  unReadChatMesgCount: 0,
  unReadAdminMesgCount: 0,
  adminApproveCount: 0,
})

/**
 * Mirrors a part of the session, for the next start of the app. All of it lies with the tokens: a phone that can't read
 * those once would otherwise take the role from the session that it finds the next time.
 */
const keep = (key: string, value: unknown) => storage.set(key, value, { until: 'signOut', isSecret: true })

export const useLoginStore = defineStore('loginStore', {
  state: () => ({
    ...noSession(),
    appLoginType: 'companyUser' as Role,
    systemType: 'company' as SystemType,
    systemTypeList: ['company'] as SystemType[],
    registrationId: null as string | null,
    versionInfo: { latestVersion: '', currentVersion: '', appNeedUpdate: '' } as VersionInfo,
    platform: '',
  }),

  getters: {
    currentVersion: () => appVersion,
    isSwitchSystem: state => state.systemTypeList.length > 1,
    /** Who has the cart: that of somebody who uses both systems is the operator's, whichever he is in. */
    buyerId: ({ adminLoginInfo, userInfo }) => (adminLoginInfo.userInfo ?? userInfo).userId,
    /** The tabs of the current role. */
    tabBarList(state): TabBarItem[] {
      const tabs: readonly Tab[] = tabSets[state.appLoginType]
      const hasHome = state.appLoginType !== 'companyUser' || state.userInfo.tenantId !== tenantWithoutHome
      return tabs.slice(hasHome ? 0 : 1).map(({ icon, count, ...tab }) => ({
        ...tab,
        iconPath: picture(icon),
        selectedIconPath: picture(icon, '-active'),
        count: count && state[count],
      }))
    },
  },

  actions: {
    setLoginInfo({ userInfo, accessToken }: LoginInfo) {
      this.userInfo = { ...this.userInfo, ...userInfo }
      keep('userInfo', this.userInfo)
      if (accessToken) {
        this.accessToken = accessToken
        keep('accessToken', accessToken)
      }
      this.hasLogin = true
    },
    /** Ends the session in both systems. What one user left in the app must not meet the next one. */
    clearLoginInfo() {
      Object.assign(this, noSession())
      // Before the stores are reset: some read their initial state from there.
      storage.end('signOut')
      forgetState(this.$id)
      showPhoneBadge(0)
    },
    /** Makes the sign-in to one of the systems the session. */
    enterSystem(system: SystemType, info: LoginInfo) {
      this.isChoosingSystem = false
      this.userInfo = {}
      this.setBtnPermission()
      this.setLoginInfo(info)
      bringCart(this.buyerId)
      this.setAppLoginType(system === 'admin' ? 'admin' : companyRole(info.userInfo))
      this.setSystemType(system)
    },
    /** Moves between the company and the admin system with the sign-in kept for the other one. */
    switchSystem() {
      if (this.systemType === 'admin') this.enterSystem('company', this.companyLoginInfo)
      else this.enterSystem('admin', this.adminLoginInfo)
    },
    setAppLoginType(role: Role) {
      this.appLoginType = role
      keep('appLoginType', role)
    },
    setSystemType(system: SystemType) {
      this.systemType = system
      keep('systemType', system)
    },
    setSystemTypeList(list: SystemType[]) {
      this.systemTypeList = list
      keep('systemTypeList', list)
    },
    setCompanyLoginInfo(info: LoginInfo) {
      this.companyLoginInfo = info
      keep('companyLoginInfo', info)
    },
    setAdminLoginInfo(info: LoginInfo) {
      this.adminLoginInfo = info
      keep('adminLoginInfo', info)
    },
    setBtnPermission(permission?: Record<string, MenuResource>) {
      this.btnPermission = permission
      keep('btnPermission', permission)
    },
    setPlatform(platform: string) {
      this.platform = platform
    },
    setJiguangId(id?: string) {
      if (id) this.registrationId = id
    },
    setVersionInfo(info: VersionInfo) {
      this.versionInfo = info
    },
    /** Unread company messages; unread chats are added here. */
    setMesgCount(count = 0) {
      this.unReadMesgCount = count + this.unReadChatMesgCount
      showPhoneBadge(this.unReadMesgCount)
    },
    /** Unread chats, as the chat store counts them. */
    setChatMesgCount(count: number) {
      const messages = this.unReadMesgCount - this.unReadChatMesgCount
      this.unReadChatMesgCount = count
      this.setMesgCount(messages)
    },
    setAdminMesgCount(count = 0) {
      this.unReadAdminMesgCount = count
      showPhoneBadge(count)
    },
    setAdminApproveCount(count = 0) {
      this.adminApproveCount = count
    },
  },
})

function showPhoneBadge(count: number) {
  setAppBadge(count)
  push?.setBadge({ badge: count })
}
