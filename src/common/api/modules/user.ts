import { settings } from '@/settings'
import {
  background,
  del,
  formEncoded,
  get,
  nothing,
  post,
  put,
  quiet,
  type ById,
  type Id,
  type PageResult,
  type Paging,
} from '../operation'

/** What the authorisation server answers: the tokens and the signed-in user. */
export interface TokenAnswer {
  access_token: string
  refresh_token: string
  userId: Id
  nickname: string
  realName?: string
  organName?: string
  /** The company. */
  tenantName?: string
  phone?: string
  tenantId: number
  organId?: Id
  /** The password has to be changed before anything else. */
  resetFlag?: boolean
  /** Contains "2" for a lightweight user. */
  userType?: Id
}

export interface AccountLogin {
  username: string
  /** The password or the SMS code. */
  password: string
}

/** What the carrier answers to a one-click sign-in. */
export interface OneClickLogin {
  access_token: string
  openid: string
}

/** Sign-in to the company system or to the admin system. */
type GrantType = 'mobile' | 'systemMobile'

const tokenPath = (grantType: GrantType, validType: string) =>
  `/authorization-server/oauth/token?scope=read&grant_type=${grantType}&valid_type=${validType}` as const

/* Both systems are asked at once, and a refusal of one is no failure: whoever asks reports it. */

const accountLogin = (grantType: GrantType, validType: 'password' | 'sms') =>
  post<TokenAnswer, AccountLogin>(
    `${tokenPath(grantType, validType)}&username={username}&password={password}`,
    {
      send: nothing,
      credentials: 'basic',
      header: background,
    },
  )

const oneClickLogin = (grantType: GrantType) =>
  post<TokenAnswer, OneClickLogin>(
    `${tokenPath(grantType, 'unicloud')}&appid=${encodeURIComponent(settings.oneClickAppId)}&access_token={access_token}&openid={openid}`,
    { send: nothing, credentials: 'basic', header: background },
  )

export const login = accountLogin('mobile', 'password')
export const loginAdmin = accountLogin('systemMobile', 'password')
export const verificationCodeLogin = accountLogin('mobile', 'sms')
export const verificationCodeLoginAdmin = accountLogin('systemMobile', 'sms')
export const unicloudLogin = oneClickLogin('mobile')
export const unicloudLoginAdmin = oneClickLogin('systemMobile')

/** One code serves both systems. Test servers answer the code itself. */
export const sendSmsCode = get<Id | undefined, { phone: string }>(
  '/authorization-server/admin/sms/sendCode',
  {
    send: ({ phone }) => ({ phone, grant_types: 'mobile,systemMobile' }),
    credentials: 'basic',
  },
)
export const logout = get<void>('/authorization-server/admin/out', { send: nothing, header: formEncoded })

export interface PasswordChange {
  newPassword: string
  renewPassword: string
}

export const changePsd = put<void, PasswordChange>('/user/api/user/password/update/force')
export const adminChangePsd = put<void, PasswordChange>('/system-backstage/api/user/password/update/force')

interface PhoneCode {
  phone: string
  /** Text: its first digit may be 0. */
  code: string
}

export interface Registration extends PhoneCode {
  password: string
  repassword: string
}

export interface TrialRegistration extends Registration {
  nickname: string
  companyName: string
  areaCode: string
  areaName: string
}

/** The backend takes a code as a number, and as text where a number would lose its first digit. */
const codeValue = (code?: string) => (code && !code.startsWith('0') ? Number(code) : code)

/** For `send`: says what a code or a registration is for. */
const purpose =
  (plat: number, type: number) =>
  <P extends { phone: string; code?: string }>(params: P) => ({
    ...params,
    code: codeValue(params.code),
    plat,
    type,
  })

const registration = { send: purpose(2, 1) }
const passwordReset = { send: purpose(2, 2) }
const trialRegistration = { send: purpose(1, 1) }

export const postRegister = post<void, Registration>('/user/api/open/app/register', registration)
export const postRegisterVerificationCode = post<void, { phone: string }>(
  '/user/api/open/send/verificationCode',
  { ...registration, header: quiet },
)
export const postLoginVerificationCode = post<void, { phone: string }>(
  '/user/api/open/send/verificationCode',
  { ...registration, header: quiet },
)
export const postPasswordVerificationCode = post<void, { phone: string }>(
  '/user/api/open/send/verificationCode',
  { ...passwordReset, header: quiet },
)
export const postResetPassword = post<void, PhoneCode>('/user/api/open/reset/password', passwordReset)
export const postTrailRegister = post<void, TrialRegistration>(
  '/user/api/open/pc/register',
  trialRegistration,
)
export const postTrialRegisterVerificationCode = post<void, { phone: string }>(
  '/user/api/open/send/verificationCode',
  { ...trialRegistration, header: quiet },
)

export interface PersonalCompany {
  companyName: string
  /** Division code of the industry tree. */
  industry: string
  areaCode: string
  areaName: string
}

export const putPersonalCompany = put<void, PersonalCompany>('/system-backstage/api/personalCompany/perfect')

export interface CurrentUser {
  userId: Id
  nickname: string
  organName?: string
  companyName?: string
  phone?: string
  tenantId: number
  organId?: Id
  resetFlag?: boolean
  /** 2: a manufacturer. */
  companyType?: number
}

export interface Colleague {
  userId: Id
  nickname?: string
  realName?: string
  phone?: string
  /** Department. */
  organName?: string
}

export interface ColleagueQuery extends Paging {
  nickname?: string
  enable?: number
  userType?: number
}

export const getUserInfo = get<CurrentUser>('/user/api/user/query/curUser')
export const getMembInfo = get<Colleague, ById>('/user/api/user/query/{id}', { send: nothing })
export const getUserList = get<PageResult<Colleague>, ColleagueQuery>('/user/api/user/query/page')
export const getOrganUserList = get<PageResult<Colleague>, ColleagueQuery>(
  '/user/api/user/query/list/organTree',
)
export const putCancelAccount = put<void, Id>('/user/api/user/stop/byUserId/{arg}')
/** Longitude and latitude of the user's last position, joined by a comma; empty when there is none. */
export const getUserPosition = get<string | undefined, Id>('/out-repair/api/user/position/{arg}')

export interface PushRegistration {
  registrationId: string
  model: string
  version: string
  /** 5 in the admin system, else 1. */
  appType: number
}

export const saveJiguangForm = post<void, PushRegistration>('/jpush/api/jiguang/addOrUpdate', {
  header: { 'Content-Type': 'application/json' },
})

/** Where a repair takes place. */
export interface RepairAddress {
  /** Absent on a new address. */
  destinationId?: Id
  companyName: string
  consignee: string
  contactValue: string
  /** Area code of the county. */
  code: string
  /** Province, city and county, joined by "-". */
  name: string
  province: string
  city: string
  county: string
  /** The address within the county. */
  customName: string
  /** 1 for the default address, else 0. */
  isDefault: number
  /** GCJ-02 longitude and latitude, joined by a comma. */
  companyPosition?: string
}

export const getAddrList = get<RepairAddress[]>('/user/api/destination/query/list')
export const postAddr = post<void, RepairAddress>('/user/api/destination')
export const putAddr = put<void, RepairAddress>('/user/api/destination')
export const delAddr = del<void, Id>('/user/api/destination/{arg}')

/** JSON text of an object from home operation to its position; empty while the user has chosen none. */
export const getHomeCommonOperConfig = get<string | undefined>('/user/api/user/ext/config')
export const setHomeCommonOperConfig = post<void, { extJson: string }>('/user/api/user/ext/config')

export interface Expert {
  id: Id
  realName?: string
  headUrl?: string
  desc?: string
  skilledField?: string
  tags?: string[]
  expertType?: { value: string }
  expertLevel?: { value: string }
  /** Years and a unit character, such as "12年". */
  workYear?: { value: string }
  /** Addresses of pictures. */
  certificates?: string[]
  skillPictures?: string[]
  deviceTypes?: string[]
  /** Control systems. */
  cncs?: string[]
  manufacturers?: string[]
  /** Repair skills. */
  repairTypes?: string[]
}

export const getExpertList = get<PageResult<Expert>, Paging>('/kldb/experts/query/page')
export const getExpertDetail = get<Expert, Id>('/kldb/experts/queryInfo/{arg}')

export interface PromotionBanner {
  bannerUrl: string
  detailUrl?: string
}

/** The banners of a scene, such as "MOBILE". */
export const getPromotionScene = get<PromotionBanner[], string>(
  '/system-backstage/api/promotion/config/queryByScene',
  {
    send: scene => ({ scene }),
  },
)
