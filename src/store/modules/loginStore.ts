import { defineStore } from 'pinia'
import { appVersion } from '@/platform/device'
import { setAppBadge } from '@/platform/badge'
import { push } from '@/platform/push'
import { storage } from '@/platform/storage'
import { forgetState } from '../persistence'
import type { MenuResource } from './authStore'
import { useChatStore } from './chatStore'

export type Role = 'companyUser' | 'privateUser' | 'admin'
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
  userType?: string
  companyType?: number
  imToken?: string
  [field: string]: unknown
}

/** The sign-in to one of the two systems. */
export interface LoginInfo {
  accessToken?: string
  userInfo?: UserInfo
}

export interface TabBarItem {
  text: string
  pagePath: string
  iconPath: string
  selectedIconPath: string
  count?: number
  isDot?: boolean
}

export interface VersionInfo {
  latestVersion?: string
  currentVersion?: string
  appNeedUpdate?: boolean | ''
  forceUpdate?: boolean
}

const knowledgeKeys = ['templatesFields', 'systemTreeList', 'typeTreeList', 'companyTreeList']

/** What storage keeps of one user's session alone. */
const sessionKeys = [
  'accessToken',
  'userInfo',
  'btnPermission',
  'companyLoginInfo',
  'adminLoginInfo',
  'imUserId',
  'imToken',
  ...knowledgeKeys.map(key => `knowledge.${key}`),
]

/** This tenant's staff work without the home page. */
const tenantWithoutHome = 73931

const tabIcon = (name: string) => ({
  iconPath: `/static/image/double/${name}@2x.png`,
  selectedIconPath: `/static/image/double/${name}-active@2x.png`,
})

const companyRole = (user?: UserInfo): Role => (user?.userType?.includes('2') ? 'privateUser' : 'companyUser')

export const useLoginStore = defineStore('loginStore', {
  state: () => ({
    hasLogin: false,
    accessToken: '',
    userInfo: {} as UserInfo,
    appLoginType: 'companyUser' as Role,
    systemType: 'company' as SystemType,
    systemTypeList: ['company'] as SystemType[],
    companyLoginInfo: {} as LoginInfo,
    adminLoginInfo: {} as LoginInfo,
    btnPermission: {} as Record<string, MenuResource>,
    unReadMesgCount: 0,
    unReadChatMesgCount: 0,
    unReadAdminMesgCount: 0,
    adminApproveCount: 0,
    registrationId: null as string | null,
    versionInfo: { latestVersion: '', currentVersion: '', appNeedUpdate: '' } as VersionInfo,
    platform: '',
    latestVersion: null as string | null,
    forceUpdate: false,
  }),

  getters: {
    currentVersion: () => appVersion,
    isSwitchSystem: state => state.systemTypeList.length > 1,
    /** The tabs of the current role. */
    tabBarList(state): TabBarItem[] {
      const home = { text: '首页', ...tabIcon('other/home') }
      const mine = { text: '个人中心', ...tabIcon('other/mine') }
      const notice = { text: '消息中心', ...tabIcon('other/notice') }
      const message = { ...notice, pagePath: '/pages/notice/message/index', count: state.unReadMesgCount }
      const sets: Record<Role, TabBarItem[]> = {
        companyUser: [
          { ...home, pagePath: '/pages/index/home/index', isDot: true },
          { text: '数据中心', pagePath: '/pages/statistics/summary', ...tabIcon('other/statistics') },
          message,
          { ...mine, pagePath: '/pages/user/mine/mine' },
        ],
        privateUser: [
          { ...home, pagePath: '/pages/quickly-index/home/index' },
          { text: '我的订单', pagePath: '/pages/orders/index', ...tabIcon('quickly/order') },
          message,
          { ...mine, pagePath: '/pages/user/mine/mine' },
        ],
        admin: [
          { ...home, pagePath: '/pages/admin/home/index' },
          { text: '异常跟单', pagePath: '/pages/admin/abnormal/index', ...tabIcon('admin/mine/abnormal') },
          { ...notice, pagePath: '/pages/admin/notice/index', count: state.unReadAdminMesgCount },
          { ...mine, pagePath: '/pages/admin/user/mine/mine', count: state.adminApproveCount, isDot: true },
        ],
      }
      if (state.userInfo.tenantId === tenantWithoutHome) sets.companyUser.shift()
      return sets[state.appLoginType]
    },
  },

  actions: {
    setLoginInfo({ userInfo, accessToken }: LoginInfo) {
      this.userInfo = { ...this.userInfo, ...userInfo }
      storage.set('userInfo', this.userInfo)
      if (accessToken) {
        this.accessToken = accessToken
        storage.set('accessToken', accessToken)
      }
      this.hasLogin = true
    },
    /** Ends the session in both systems. What one user left in the app must not meet the next one. */
    clearLoginInfo() {
      this.hasLogin = false
      this.userInfo = {}
      this.accessToken = ''
      this.companyLoginInfo = {}
      this.adminLoginInfo = {}
      this.btnPermission = {}
      forgetState(this.$id)
      for (const key of sessionKeys) storage.remove(key)
    },
    /** Makes the sign-in to one of the systems the session. */
    enterSystem(system: SystemType, info: LoginInfo) {
      this.userInfo = {}
      this.setLoginInfo(info)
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
      storage.set('appLoginType', role)
    },
    setSystemType(system: SystemType) {
      this.systemType = system
      storage.set('systemType', system)
    },
    setSystemTypeList(list: SystemType[]) {
      this.systemTypeList = list
      storage.set('systemTypeList', list)
    },
    setCompanyLoginInfo(info: LoginInfo) {
      this.companyLoginInfo = info
      storage.set('companyLoginInfo', info)
    },
    setAdminLoginInfo(info: LoginInfo) {
      this.adminLoginInfo = info
      storage.set('adminLoginInfo', info)
    },
    setBtnPermission(permission: Record<string, MenuResource>) {
      this.btnPermission = permission
      storage.set('btnPermission', permission)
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
      this.unReadChatMesgCount = useChatStore().conversation.unreadCount
      this.unReadMesgCount = count + this.unReadChatMesgCount
      showPhoneBadge(this.unReadMesgCount)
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
