import type { pageTable, Role } from './pageTable'

/** The pages reached by switching tabs, of all roles; a badge names its page by the position here. */
export const tabPages = [
  'pages/index/home/index',
  'pages/statistics/summary',
  'pages/notice/message/index',
  'pages/admin/notice/index',
  'pages/user/mine/mine',
  'pages/admin/abnormal/index',
  'pages/admin/home/index',
  'pages/admin/notice/message',
  'pages/admin/user/mine/mine',
  'pages/orders/index',
  'pages/quickly-index/home/index',
] as const satisfies readonly (typeof pageTable)[number]['path'][]

export interface Tab {
  text: string
  pagePath: `/${(typeof tabPages)[number]}`
  /** Folder and name of its pictures. */
  icon: string
  /** The number that the login store keeps for it. */
  count?: 'unReadMesgCount' | 'unReadAdminMesgCount' | 'adminApproveCount'
  /** The number shows as a dot. */
  isDot?: true
}

const home = { text: '首页', icon: 'other/home' }
const notice = { text: '消息中心', icon: 'other/notice' }
const mine = { text: '个人中心', icon: 'other/mine' }
const message: Tab = { ...notice, pagePath: '/pages/notice/message/index', count: 'unReadMesgCount' }

/** The tabs of each role, the first one its home. */
export const tabSets: Readonly<Record<Role, readonly Tab[]>> = {
  companyUser: [
    { ...home, pagePath: '/pages/index/home/index', isDot: true },
    { text: '数据中心', icon: 'other/statistics', pagePath: '/pages/statistics/summary' },
    message,
    { ...mine, pagePath: '/pages/user/mine/mine' },
  ],
  privateUser: [
    { ...home, pagePath: '/pages/quickly-index/home/index' },
    { text: '我的订单', icon: 'quickly/order', pagePath: '/pages/orders/index' },
    message,
    { ...mine, pagePath: '/pages/user/mine/mine' },
  ],
  admin: [
    { ...home, pagePath: '/pages/admin/home/index' },
    { text: '异常跟单', icon: 'admin/mine/abnormal', pagePath: '/pages/admin/abnormal/index' },
    { ...notice, pagePath: '/pages/admin/notice/index', count: 'unReadAdminMesgCount' },
    { ...mine, pagePath: '/pages/admin/user/mine/mine', count: 'adminApproveCount', isDot: true },
  ],
}
