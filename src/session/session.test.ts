/*
 * Plays sessions from sign-in to their end against a fake backend with a company and an admin
 * system. `startSystems` sets what each system answers, `signIn` asks them, and `startSession`,
 * `enter` or `chooseSystem` turns the outcome into a session. The later tests end that session by
 * sign-out, by the backend or from another tab, and check the store, the storage, the open page
 * and the toast.
 */
import { flushPromises } from '@vue/test-utils'
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import * as api from '@/common/api'
import { onSessionExpired } from '@/common/api/http'
import * as service from '@/common/service'
import { startTestBackend } from '@/common/testBackend'
import { storage } from '@/platform/storage'
import { navigateHelper, pageTable } from '@/router'
import { feedback, reLaunch, startPages, toast, topPage } from '@/runtime'
import { useLoginStore } from '@/store/modules/loginStore'
import { expireSession, signOut } from './end'
import { chooseSystem, enter, keepRights, startSession, switchSystem } from './start'

/**
 * Answers a sign-in as the backend does. `name` becomes the access token, so `c` and `a` later
 * tell which system a session belongs to.
 */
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
function startSystems(company: unknown, admin: unknown, answers: Record<string, unknown> = {}) {
  // The two lists of rights differ in their ids, so 5 proves that the company system was asked and
  // 9 the admin system.
  const requests = startTestBackend({
    'menuResource/query/list/current': [{ id: 5, path: '/app/index' }],
    'authorization/query/list': [{ id: 9, path: '/app' }],
    ...answers,
  })
  // Taken after `startTestBackend`, so that everything but a sign-in still reaches it and is
  // recorded in `requests`.
  const backend = fetch
  vi.stubGlobal('fetch', (url: string, request: RequestInit) => {
    const { pathname, searchParams } = new URL(url)
    if (!pathname.endsWith('/oauth/token')) return backend(url, request)
    // Both sign-ins use the same path and differ only in their grant type.
    return Promise.resolve(Response.json(searchParams.get('grant_type') === 'mobile' ? company : admin))
  })
  keepRights()
  return requests
}

const signIn = () => service.loginService({ username: '13800001234', password: 'Demo@2026' })

/** Waits also for what is loaded on the way. */
async function settle() {
  // Two rounds, since an answer that arrives in the first may lead to another import.
  for (const _ of 'ab') {
    await vi.dynamicImportSettled()
    await flushPromises()
  }
}

beforeEach(() => {
  storage.clear()
  // A known text: if it is still there at the end of a test, no message has been shown.
  toast('before')
  startPages({ pages: pageTable, tabPages: [], guard: () => undefined })
  reLaunch(navigateHelper.login)
})
afterEach(() => void vi.useRealTimers())

describe('asking both systems', () => {
  it.each([
    ['both', token('c'), token('a'), ['company', 'admin']],
    ['company', token('c'), refuse('账号或密码错误'), ['company']],
    ['admin', refuse('账号或密码错误'), token('a'), ['admin']],
  ])('%s', async (type, company, admin, systems) => {
    startSystems(company, admin)
    const outcome = await signIn()
    // `result` is a list when both systems let the user in, and a single record otherwise.
    const records = [outcome.result].flat()
    expect(outcome.type).toBe(type)
    // The first letter of a system is also its token: `company` gives `c`, `admin` gives `a`.
    expect(records.map(({ accessToken }) => accessToken)).toEqual(systems.map(system => system[0]))
    expect(records[0]!.userInfo).toMatchObject({ userName: '周启衡', companyName: '启衡机械', userId: 7 })
    expect(JSON.stringify(records[0]!.userInfo)).not.toContain('refresh')
    expect(useLoginStore().systemTypeList).toEqual(systems)
    // The refusal of one system is no news for somebody whom the other lets in.
    expect(feedback.toast?.text).toBe('before')
  })

  // With both refusing, the company system's reason is shown, unless its code is 040003; then the
  // admin system's reason is shown.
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
  const permissions = '/user/api/menuResource/query/list/current'
  const adminPermissions = '/system-backstage/api/authorization/query/list'
  const duty = '/system-backstage/api/app/parks/currentUser/attendant'

  // The same `userType` counts only in the company system, where it makes a lightweight user; an
  // operator stays `admin`. With a temporary password nothing is asked until it has been changed.
  it.each([
    ['company', {}, 'companyUser', [permissions], ['5']],
    ['company', { userType: '1,2' }, 'privateUser', [permissions], ['5']],
    ['company', { resetFlag: true }, 'companyUser', [], []],
    ['admin', { userType: '2' }, 'admin', [duty, adminPermissions], ['9']],
  ] as const)('%s system, user %j: %s', async (system, fields, role, paths, allowed) => {
    const requests = startSystems(token('c', fields), token('a', fields))
    const { result } = await signIn()
    // Both systems have let the user in, company first.
    const info = [result].flat()[system === 'admin' ? 1 : 0]!
    expect(startSession(system, info)).toMatchObject(fields)

    const login = useLoginStore()
    expect(login).toMatchObject({ appLoginType: role, systemType: system, accessToken: info.accessToken })
    await settle()
    // Requests may go out in any order, so they are sorted; the paths in the table must therefore
    // stand in alphabetical order.
    expect(requests.map(({ line }) => line.split(' ')[1]).toSorted()).toEqual(paths)
    expect(Object.keys(login.btnPermission ?? {})).toEqual(allowed)
  })

  it('keeps the two users of a switch apart', async () => {
    // Only the company user has an `organName`. If a switch merged the two users instead of
    // replacing one by the other, it would remain and break the comparison below.
    startSystems(token('c', { organName: '机修班' }), token('a', { userId: 8 }))
    await signIn()
    const login = useLoginStore()
    startSession('company', login.companyLoginInfo)
    switchSystem()
    await settle()
    expect(login.userInfo).toEqual(login.adminLoginInfo.userInfo)
    expect(Object.keys(login.btnPermission ?? {})).toEqual(['9'])
    switchSystem()
    await settle()
    expect(login).toMatchObject({ accessToken: 'c', appLoginType: 'companyUser' })
  })
})

it.each([
  ['company', '5'],
  ['admin', '9'],
] as const)('asks in the %s system for what the user may do until it is known', async (system, right) => {
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  startSystems(token('c'), token('a'))
  // Keeps the working systems aside while the line is down, to put them back later.
  const backend = fetch
  vi.stubGlobal('fetch', async () => Promise.reject(new TypeError('Failed to fetch')))
  const login = useLoginStore()
  startSession(system, { accessToken: 't' })
  await settle()
  await vi.advanceTimersByTimeAsync(8000)
  expect(login.btnPermission).toBeUndefined()
  vi.stubGlobal('fetch', backend)
  // Within 5 seconds of the line's return it has to ask again by itself, without a new sign-in.
  await vi.advanceTimersByTimeAsync(5000)
  expect(Object.keys(login.btnPermission ?? {})).toEqual([right])
})

it('asks a user of both systems for one, and leads there whichever page is open', async () => {
  startSystems(token('c'), token('a'))
  const login = useLoginStore()
  // Both systems have accepted, so there is no token before the choice.
  enter(await signIn())
  expect(login).toMatchObject({ isChoosingSystem: true, accessToken: '' })
  // Only now the backend turns away what a page of the last session has asked after its end.
  expireSession(40001)
  // Any page but the sign-in page will do, to show that the choice itself opens the home page.
  reLaunch(navigateHelper.registerTip)
  chooseSystem('admin')
  expect(login).toMatchObject({ isChoosingSystem: false, accessToken: 'a' })
  expect(topPage.value!.path).toBe(navigateHelper.adminHome)
})

it.each([
  ['accepted', token('slow')],
  ['refused', refuse('密码错误')],
])('keeps the session when a slower sign-in is %s after it', async (_, answer) => {
  startSystems(token('quick'), refuse('用户不存在'))
  const quick = signIn().then(enter)
  // Replaces the answers only for what is asked from now on; the first sign-in still gets `quick`.
  startSystems(answer, refuse('用户不存在'))
  const slow = signIn()
  await quick
  // Even a refusal ends this way: the session that began meanwhile makes the slower answer void,
  // so neither its token nor its message may appear.
  await expect(slow).rejects.toMatchObject({ kind: 'ended' })
  // The store and the storage must agree, since the guard reads the token from the storage.
  expect([useLoginStore().accessToken, storage.get('accessToken')]).toEqual(['quick', 'quick'])
  expect(feedback.toast?.text).toBe('before')
})

describe('the end of a session', () => {
  const setAppBadge = vi.fn(async () => {})

  /** Signed in to both systems, with one more answer of the backend on its way. */
  async function start(answers: Record<string, unknown> = {}) {
    // Lets the test follow the count on the app's icon.
    Object.assign(navigator, { setAppBadge })
    const requests = startSystems(token('c'), token('a', { userId: 8 }), answers)
    await signIn()
    const login = useLoginStore()
    startSession('company', login.companyLoginInfo)
    // Unread messages and a name in a search history are traces that have to vanish. The `baseUrl`
    // has to outlive the session.
    login.setMesgCount(5)
    await settle()
    storage.set('history-team-list', ['周启衡'])
    storage.set('baseUrl', 'https://backend.test', { until: 'update' })
    reLaunch(navigateHelper.setting)
    return { login, requests }
  }

  it('comes at once, and leaves nothing of either system', async () => {
    const { login } = await start()
    // One draft for each of the two users, under the prefix that `endSession` hands to
    // `dropDrafts`.
    for (const user of [7, 8]) storage.set(`${user}:draft`, '', { until: 'uninstall' })
    const sent: [string, string][] = []
    vi.stubGlobal('fetch', (url: string, { headers }: { headers: Record<string, string> }) => {
      sent.push([new URL(url).pathname, headers.Authorization!])
      // Never answers, so whatever happens at once can't have waited for the backend.
      return new Promise(() => {})
    })
    signOut()
    expect(topPage.value!.path).toBe(navigateHelper.login)
    // The store is empty by now, yet the request carries the old token, because `signOut` reads it
    // before it ends the session.
    expect(sent).toEqual([['/authorization-server/admin/out', 'Bearer c']])
    expect(login).toMatchObject({ hasLogin: false, userInfo: {}, companyLoginInfo: {}, adminLoginInfo: {} })
    expect(login.unReadMesgCount).toBe(0)
    expect(setAppBadge).toHaveBeenLastCalledWith(0)
    const stored = storage.keys().map(key => JSON.stringify(storage.get(key)))
    // Searches all that is left in the storage for the tokens and the user's name, whatever the
    // key.
    expect(stored.filter(value => /"(c|a|im)"|周启衡/.test(value))).toEqual([])
    expect(storage.get('baseUrl')).toBe('https://backend.test')
    // Drafts go only after their module has been loaded, so they can't be checked right after
    // `signOut`.
    await settle()
    expect(storage.keys().filter(key => key.endsWith(':draft'))).toEqual([])
  })

  it('leaves its late answers without an effect on the next user', async () => {
    const { login } = await start({ queryUnreadMsgNumById: 7 })
    // Both requests leave under the old session and are answered under the next. The first would
    // set the count to 7.
    const counting = service.refreshMesgCount('company')
    const asking = api.getUserInfo()
    login.clearLoginInfo()
    startSession('company', { accessToken: 'next' })
    await expect(asking).rejects.toMatchObject({ kind: 'ended', message: '' })
    // The count swallows the ended request instead of failing.
    await counting
    expect(login.unReadMesgCount).toBe(0)
  })

  it('by the backend leads to the sign-in page after a moment, unless the user has signed out', async () => {
    vi.useFakeTimers()
    onSessionExpired(expireSession)
    const { login } = await start()
    vi.stubGlobal('fetch', async () => Response.json({ code: 40001, mesg: '登录已过期' }))
    await expect(api.getUserInfo()).rejects.toMatchObject({ code: 40001 })
    // The second refusal finds the way to the sign-in page already pending, so `expireSession`
    // answers false and the first message stays.
    vi.stubGlobal('fetch', async () => Response.json({ code: 40001, mesg: '请先登录' }))
    await expect(api.getUserInfo()).rejects.toMatchObject({ code: 40001 })
    expect([login.accessToken, feedback.toast?.text]).toEqual(['', '登录已过期'])
    // The page stays for a second, so that the reason can be read.
    expect(topPage.value!.path).toBe(navigateHelper.setting)
    await vi.advanceTimersByTimeAsync(1000)
    expect(topPage.value!.path).toBe(navigateHelper.login)

    login.setLoginInfo({ accessToken: 'next' })
    reLaunch(navigateHelper.setting)
    await expect(api.getUserInfo()).rejects.toMatchObject({ code: 40001 })
    // Signing out opens the sign-in page at once and cancels the pending timer.
    signOut()
    const signInPage = topPage.value
    await vi.advanceTimersByTimeAsync(1000)
    // A timer left running would open the sign-in page anew, as another object.
    expect(topPage.value).toBe(signInPage)
  })

  it('by the backend spares whoever has signed in again before that page opens', async () => {
    const { login } = await start()
    vi.useFakeTimers()
    expireSession(40001)
    login.setLoginInfo({ accessToken: 'next' })
    // The timer still fires, but it only opens a page and clears nothing, so the new token
    // survives. In the app, the guard then leads a signed-in user from the sign-in page to his
    // home.
    await vi.advanceTimersByTimeAsync(1000)
    expect(login.accessToken).toBe('next')
  })

  it('in one tab spares what another one has begun', async () => {
    await start()
    const reload = vi.spyOn(location, 'reload').mockImplementation(() => {})
    // Written past `storage`, as another tab would do it, so the token differs from the one this
    // tab knows.
    localStorage.setItem('tamsel.accessToken', '"of another tab"')
    // False means that no message is due: this tab starts again instead of clearing a session that
    // isn't its own.
    expect(expireSession(40001)).toBe(false)
    await flushPromises()
    expect(reload).toHaveBeenCalledOnce()
    expect(localStorage.getItem('tamsel.accessToken')).toBe('"of another tab"')
  })
})
