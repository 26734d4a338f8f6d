import * as api from '@/common/api'
import { failureText } from '@/common/api/http'
import { getDeviceInfo } from '@/platform/device'
import { storage } from '@/platform/storage'
import { letGoOn, toast } from '@/runtime'
import { settings } from '@/settings'
import { useLoginStore, type LoginInfo, type SystemType } from '@/store/modules/loginStore'
import { displayed } from '../display'

/* Colleagues are chosen by the same fields as repairmen. */

export const getUserList = displayed(api.getUserList, ({ userId, nickname, realName }) => ({
  repUserId: userId,
  repUserName: nickname || realName || '',
}))

export const getOrganUserList = displayed(api.getOrganUserList, ({ userId, nickname = '' }) => ({
  repUserId: userId,
  repUserName: nickname,
}))

/** Reads the signed-in user afresh. */
export const getUserInfo = async () => {
  const user = await api.getUserInfo()
  const { userId, nickname, organName, companyName, phone, tenantId, organId } = user
  useLoginStore().setLoginInfo({
    userInfo: { userId, userName: nickname, organName, companyName, phoneNum: phone, tenantId, organId },
  })
  return user
}

/*
 * Signing in. The backend has a company and an admin system. `loginService` asks both with the same credentials; what
 * follows stands in src/session/start.ts.
 */

type LoginParams =
  (api.AccountLogin & { type?: 'password' | 'verificationCode' }) | (api.OneClickLogin & { type: 'unicloud' })

export type LoginOutcome =
  { type: 'both'; result: [company: LoginInfo, admin: LoginInfo] } | { type: SystemType; result: LoginInfo }

const toBase64 = (text: string) => btoa(String.fromCharCode(...new TextEncoder().encode(text)))

function requestTokens(params: LoginParams) {
  if (params.type === 'unicloud') return [api.unicloudLogin(params), api.unicloudLoginAdmin(params)] as const
  const [login, loginAdmin] =
    params.type === 'verificationCode'
      ? [api.verificationCodeLogin, api.verificationCodeLoginAdmin]
      : [api.login, api.loginAdmin]
  return [login(params), loginAdmin({ ...params, password: toBase64(params.password) })] as const
}

async function toLoginInfo(request: Promise<api.TokenAnswer | null>): Promise<LoginInfo> {
  const answer = await request
  if (!answer?.access_token) throw new api.TransportError('format')
  const { access_token: accessToken, refresh_token: _, ...user } = answer
  const { nickname: userName, tenantName: companyName, phone: phoneNum } = user
  return { accessToken, userInfo: { ...user, userName, companyName, phoneNum } }
}

/** Has a code sent to the phone, and answers it where a test server tells it. */
export const sendSmsCode = async (phone: string) => {
  const code = await api.sendSmsCode({ phone })
  const server = storage.get<string>('baseUrl')
  const isTestServer = server && server !== settings.environments.production.baseUrl
  return isTestServer && code ? String(code) : undefined
}

/** How many sign-ins have been accepted. */
let accepted = 0

/**
 * Rejects when neither system accepts, after telling the person why. The button shows that it works, and the other ways to
 * sign in stay in reach: the answer may never come.
 */
export const loginService = async (params: LoginParams): Promise<LoginOutcome> => {
  const login = useLoginStore()
  const earlier = accepted
  const [companyRequest, adminRequest] = requestTokens(params)
  const [company, admin] = await letGoOn(() =>
    Promise.allSettled([toLoginInfo(companyRequest), toLoginInfo(adminRequest)]),
  )
  // Another sign-in was quicker.
  if (accepted !== earlier) throw new api.TransportError('ended')
  if (company.status === 'fulfilled' || admin.status === 'fulfilled') accepted++
  login.setCompanyLoginInfo(company.status === 'fulfilled' ? company.value : {})
  login.setAdminLoginInfo(admin.status === 'fulfilled' ? admin.value : {})

  if (company.status === 'fulfilled' && admin.status === 'fulfilled') {
    login.setSystemTypeList(['company', 'admin'])
    return { type: 'both', result: [company.value, admin.value] }
  }
  if (company.status === 'fulfilled') {
    login.setSystemTypeList(['company'])
    return { type: 'company', result: company.value }
  }
  if (admin.status === 'fulfilled') {
    login.setSystemTypeList(['admin'])
    return { type: 'admin', result: admin.value }
  }
  login.clearLoginInfo()
  // A code may come as a number.
  const unknownToCompany = Number(company.reason.code) === 40003
  const reason: Error = unknownToCompany ? admin.reason : company.reason
  toast(reason.message || failureText)
  throw reason
}

/** Tells the push service whose phone this is. */
export async function saveJiguangForm() {
  const { registrationId, appLoginType } = useLoginStore()
  if (!registrationId) throw new Error('极光id获取失败')
  const phone = await getDeviceInfo()
  const appType = appLoginType === 'admin' ? 5 : 1
  return api.saveJiguangForm({ registrationId, ...phone, appType }, api.background)
}

/** Changes the password in the current system, which ends the session. */
export const changePassword = async (form: api.PasswordChange) => {
  const login = useLoginStore()
  await (login.systemType === 'company' ? api.changePsd(form) : api.adminChangePsd(form))
  login.clearLoginInfo()
}
