import { settings } from '@/settings'
import type { Role, UserInfo } from '@/store/modules/loginStore'

const logo = '/static/image/single/logo/icon60.png'

/** The kinds of registration that a user can bring in, in the order of their posters, counts and tabs. */
export const registrationKinds = [
  {
    promoteTarget: 2,
    name: '个人企业',
    count: 'personalCompanyNumber',
    info: '企业快速报修',
    path: 'register',
    icon: logo,
  },
  {
    promoteTarget: 3,
    name: '制造企业',
    count: 'trialCompanyNumber',
    info: '设备信息化平台&快速报修',
    path: 'trial-register',
    icon: logo,
  },
  {
    promoteTarget: 1,
    name: '维修师傅',
    count: 'orepUserNumber',
    info: '师傅接单维修',
    path: 'repair-register',
    icon: '/static/image/single/repair-logo.png',
  },
] as const

export interface Poster {
  label: string
  info: string
  /** Where the QR code leads. */
  content: string
  promoteMan: string
  /** The picture in the middle of the QR code. */
  icon: string
}

/** The posters of a user: whoever registers through one of them counts as brought in by that user. */
export function createPosters({ userId, nickname = '', phoneNum = '' }: UserInfo, role: Role): Poster[] {
  const promoter = Object.entries({
    promoterId: userId ?? '',
    promoterName: nickname,
    promoteTerminal: role === 'admin' ? 1 : 2,
  })
    .map(([name, value]) => `${name}=${encodeURIComponent(value)}`)
    .join('&')

  return registrationKinds.map(({ name, info, path, icon }) => ({
    label: `Tamsel${name}注册`,
    info,
    content: `${settings.websiteUrl}/#/${path}?${promoter}`,
    promoteMan: nickname || phoneNum,
    icon,
  }))
}
