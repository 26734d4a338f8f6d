import { randomBytes } from 'node:crypto'
import * as api from '@/common/api'
import type { Backend } from '../backend'
import { actionButton, table } from '../controlPage'
import { codes, refuse, withoutEnvelope } from '../envelope'
import { checkCode, sendCode, sendShortMessage } from '../shortMessages'
import { addCompany } from '../world/companies'
import { createUser, type System, type User } from '../world/users'

const grantTypes: Record<string, System> = { mobile: 'company', systemMobile: 'admin' }

function checkPassword(password: string, repeated: string) {
  if (password !== repeated) refuse('两次密码不一致')
  if (!/^(?=.*[a-z])(?=.*[A-Z])(?=.*\d)(?=.*[^A-Za-z\d]).{8,20}$/.test(password)) {
    refuse('密码8-20位，必须包含大写字母、小写字母、数字、符号')
  }
}

/** Sign-in, registration and passwords. */
export function account({ world, sessions, control, serveAnyone, serve }: Backend) {
  const accountsOf = (phone: string) => world.users.filter(user => user.phone === phone && user.enable)

  /** One phone number may sign in to both systems, to each with a password of its own. */
  function authenticate({ grant_type, valid_type, username, password = '', openid }: Record<string, string>) {
    const system = grantTypes[grant_type] ?? refuse('不支持的登录方式')
    // For a one-click sign-in the carrier vouches for the phone's number: here its id is that number.
    const phone = valid_type === 'unicloud' ? openid : username
    const user = accountsOf(phone).find(one => one.system === system)
    if (!user) refuse(valid_type === 'password' ? '账号或密码错误' : '该手机号尚未注册', codes.unknownAccount)
    if (valid_type === 'unicloud') return user
    const secret = system === 'admin' ? Buffer.from(password, 'base64').toString() : password
    if (valid_type === 'sms') checkCode(world, phone, secret)
    else if (secret !== user.password) refuse('账号或密码错误')
    return user
  }

  serveAnyone(api.login, ({ request }) => {
    if (!request.header('Authorization')?.startsWith('Basic ')) refuse('客户端认证失败')
    const user = authenticate(request.query())
    return withoutEnvelope({
      access_token: sessions.start(user),
      refresh_token: 'unused',
      userId: user.userId,
      nickname: user.nickname,
      realName: user.realName,
      organId: user.organId,
      organName: user.organName,
      tenantId: user.tenantId,
      tenantName: user.companyName,
      phone: user.phone,
      resetFlag: user.resetFlag,
      userType: user.userType,
    })
  })

  // Like a test server it answers the code, which the sign-in form may fill in by itself.
  serveAnyone(api.sendSmsCode, ({ sent }) => {
    if (!accountsOf(sent.phone).length) refuse('该手机号尚未注册')
    return sendCode(world, sent.phone)
  })

  serve(api.logout, ({ token }) => sessions.end(token))

  serve([api.changePsd, api.adminChangePsd], ({ user, sent }) => {
    checkPassword(sent.newPassword, sent.renewPassword)
    if (sent.newPassword === user.password) refuse('新密码不能与原密码相同')
    Object.assign(user, { password: sent.newPassword, resetFlag: false })
    sessions.endAll(user)
  })

  serveAnyone(api.postRegisterVerificationCode, ({ sent }) => {
    const { phone, type } = sent as typeof sent & { /** 1 registration, 2 password reset. */ type: number }
    const known = accountsOf(phone).length > 0
    if (type === 1 && known) refuse('该手机号已注册，请直接登录')
    if (type === 2 && !known) refuse('该手机号尚未注册')
    sendCode(world, phone)
  })

  /** A new user is the first of a company of his own. */
  function register(form: api.Registration, user: Partial<User>) {
    checkCode(world, form.phone, form.code)
    checkPassword(form.password, form.repassword)
    if (accountsOf(form.phone).length) refuse('该手机号已注册，请直接登录')
    const number = world.users.length
    const newcomer = createUser({
      userId: 2000 + number,
      tenantId: 3000 + number,
      organId: 4000 + number,
      phone: form.phone,
      password: form.password,
      nickname: `用户${form.phone.slice(-4)}`,
      companyName: '',
      ...user,
    })
    world.users.push(newcomer)
    return newcomer
  }

  serveAnyone(api.postRegister, ({ sent }) => void register(sent, { userType: '2' }))
  serveAnyone(api.postTrailRegister, ({ sent }) => {
    const { nickname, companyName } = sent
    const user = register(sent, { nickname, companyName, organName: companyName, manager: true })
    const { organId, organName, tenantId } = user
    world.departments.push({ id: organId, parentId: undefined, organId, organName, tenantId })
    addCompany(world.companies, 2, user, sent)
  })
  serve(api.putPersonalCompany, ({ user, sent }) => {
    Object.assign(user, { companyName: sent.companyName, organName: sent.companyName })
    addCompany(world.companies, 3, user, sent)
  })

  serveAnyone(api.postResetPassword, ({ sent }) => {
    checkCode(world, sent.phone, sent.code)
    const password = `Tmp@${randomBytes(4).toString('hex')}`
    for (const user of accountsOf(sent.phone)) Object.assign(user, { password, resetFlag: true })
    sendShortMessage(world, sent.phone, `您的新密码为 ${password}，登录后请及时修改。`)
  })

  serve(api.putCancelAccount, ({ user, sent }) => {
    if (Number(sent.arg) !== user.userId) refuse('只能注销本人账号')
    user.enable = false
    sessions.endAll(user)
  })

  serve(api.setPaymentPassword, ({ user, sent }) => {
    if (sent.password !== user.password) refuse('登录密码错误')
    if (!/^\d{6}$/.test(sent.payPassword) || sent.payPassword !== sent.rePayPassword) refuse('请输入6位数字')
    user.payPassword = sent.payPassword
  })
  serve(api.paymentPasswordCheck, ({ user, sent }) => {
    if (!user.payPassword) refuse('请先设置支付密码')
    if (sent.payPassword !== user.payPassword) refuse('支付密码错误')
    return true
  })

  control({
    key: 'sms',
    title: '短信',
    render: () =>
      table(
        ['时间', '手机号', '内容'],
        world.shortMessages.slice(0, 10).map(({ time, phone, text }) => [time, phone, text]),
      ),
  })

  control({
    key: 'sessions',
    title: '登录会话',
    render: () =>
      table(
        ['用户', '系统', ''],
        sessions
          .users()
          .map(user => [
            `${user.nickname} ${user.phone}`,
            user.system === 'admin' ? '管理后台' : '企业端',
            [
              actionButton('sessions/expire', '使会话过期', { user: user.userId }),
              actionButton('sessions/replace', '在别处登录', { user: user.userId }),
            ],
          ]),
      ),
    actions: {
      expire: fields => endSessions(fields, codes.expired),
      replace: fields => endSessions(fields, codes.replaced),
    },
  })

  function endSessions({ user: userId, phone }: Record<string, string>, code: string) {
    const users = world.users.filter(user => user.userId === Number(userId) || user.phone === phone)
    for (const user of users) sessions.endAll(user, code)
    return users.length ? '会话已结束，下一次请求会要求重新登录' : '没有这个用户'
  }
}
