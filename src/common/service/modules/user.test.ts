import { flushPromises } from '@vue/test-utils'
import { beforeEach, describe, expect, it, vi } from 'vitest'
import * as service from '@/common/service'
import { startTestBackend } from '@/common/testBackend'
import { storage } from '@/platform/storage'
import { feedback, toast } from '@/runtime'
import { useLoginStore } from '@/store/modules/loginStore'

const token = (name: string, fields = {}) => ({
  access_token: name,
  refresh_token: `${name}.refresh`,
  userId: 7,
  nickname: '周启衡',
  tenantName: '启衡机械',
  phone: '13800001234',
  tenantId: 1,
  ...fields,
})

const refuse = (mesg: string, code = '030001') => ({ code, mesg })

/** The backend with its two systems, which answer sign-ins each for itself. */
function startSystems(company: unknown, admin: unknown) {
  const requests = startTestBackend({
    get_token: { result: { userId: '7-1', token: 'im' } },
    'menuResource/query/list/current': [{ id: 5, path: '/app/index' }],
    'authorization/query/list': [{ id: 9, path: '/app' }],
  })
  const backend = fetch
  vi.stubGlobal('fetch', (url: string, request: RequestInit) => {
    const { pathname, searchParams } = new URL(url)
    if (!pathname.endsWith('/oauth/token')) return backend(url, request)
    return Promise.resolve(Response.json(searchParams.get('grant_type') === 'mobile' ? company : admin))
  })
  return requests
}

const signIn = () => service.loginService({ username: '13800001234', password: 'Demo@2026' })

beforeEach(() => {
  storage.clear()
  toast('before')
})

describe('asking both systems', () => {
  it.each([
    ['both', token('c'), token('a'), ['company', 'admin']],
    ['company', token('c'), refuse('账号或密码错误'), ['company']],
    ['admin', refuse('账号或密码错误'), token('a'), ['admin']],
  ])('%s', async (type, company, admin, systems) => {
    startSystems(company, admin)
    const outcome = await signIn()
    const records = [outcome.result].flat()
    expect(outcome.type).toBe(type)
    expect(records.map(({ accessToken }) => accessToken)).toEqual(systems.map(system => system[0]))
    expect(records[0]!.userInfo).toMatchObject({ userName: '周启衡', companyName: '启衡机械', userId: 7 })
    expect(JSON.stringify(records[0]!.userInfo)).not.toContain('refresh')
    expect(useLoginStore().systemTypeList).toEqual(systems)
    // The refusal of one system is no news for somebody whom the other lets in.
    expect(feedback.toast?.text).toBe('before')
  })

  it.each([
    ['the company system', refuse('密码错误'), refuse('用户不存在'), '密码错误'],
    ['the admin system', refuse('用户不存在', '040003'), refuse('账号已停用'), '账号已停用'],
  ])('none: %s says why', async (_, company, admin, message) => {
    startSystems(company, admin)
    await expect(signIn()).rejects.toMatchObject({ mesg: message })
    expect(feedback.toast?.text).toBe(message)
    expect(useLoginStore().hasLogin).toBe(false)
  })
})

describe('completing a sign-in', () => {
  const chat = '/im/im/get_token'
  const permissions = '/user/api/menuResource/query/list/current'
  const adminPermissions = '/system-backstage/api/authorization/query/list'

  it.each([
    ['company', {}, 'companyUser', [chat, permissions], ['5']],
    ['company', { userType: '1,2' }, 'privateUser', [chat, permissions], ['5']],
    ['company', { resetFlag: true }, 'companyUser', [chat], []],
    ['admin', { userType: '2' }, 'admin', [adminPermissions], ['9']],
  ] as const)('%s system, user %j: %s', async (system, fields, role, paths, allowed) => {
    const requests = startSystems(token('c', fields), token('a', fields))
    const { result } = await signIn()
    const info = [result].flat()[system === 'admin' ? 1 : 0]!
    expect(service.completeLogin(system, info)).toMatchObject(fields)

    const login = useLoginStore()
    expect(login).toMatchObject({ appLoginType: role, systemType: system, accessToken: info.accessToken })
    await flushPromises()
    expect(requests.map(({ line }) => line.split(' ')[1]).toSorted()).toEqual(paths)
    expect(Object.keys(login.btnPermission)).toEqual(allowed)
    expect(login.userInfo.imToken).toBe(paths.includes(chat as never) ? 'im' : undefined)
  })

  it('keeps the two users of a switch apart', async () => {
    startSystems(token('c', { organName: '机修班' }), token('a', { userId: 8 }))
    await signIn()
    const login = useLoginStore()
    service.completeLogin('company', login.companyLoginInfo)
    service.switchSystem()
    await flushPromises()
    // The chat token of the first user, which came late, is not the second one's.
    expect(login.userInfo).toEqual(login.adminLoginInfo.userInfo)
    expect(Object.keys(login.btnPermission)).toEqual(['9'])
    service.switchSystem()
    await flushPromises()
    expect(login).toMatchObject({
      accessToken: 'c',
      appLoginType: 'companyUser',
      userInfo: { imToken: 'im' },
    })
  })
})

it('signs out without a network, and leaves nothing of either system', async () => {
  startSystems(token('c'), token('a'))
  await signIn()
  const login = useLoginStore()
  service.completeLogin('company', login.companyLoginInfo)
  await flushPromises()
  vi.stubGlobal('fetch', () => Promise.reject(new TypeError('Failed to fetch')))
  await service.logout()
  expect(login).toMatchObject({ hasLogin: false, userInfo: {}, companyLoginInfo: {}, adminLoginInfo: {} })
  const stored = storage.keys().map(key => JSON.stringify(storage.get(key)))
  expect(stored.filter(value => /"(c|a|im)"|周启衡/.test(value))).toEqual([])
})
