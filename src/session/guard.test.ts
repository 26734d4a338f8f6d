/*
 * Runs navigation through the guard and compares the pages that are open afterwards. `start`
 * builds a person from a role, stored values and user info, and puts the real guard in place of
 * the permissive one that the setup uses. From then on a test mostly just navigates, and what the
 * guard redirects or refuses shows in `openPaths`.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, onTestFinished } from 'vitest'
import { storage } from '@/platform/storage'
import { navigateHelper, pageTable, tabPages } from '@/router'
import { getPages, navigateTo, reLaunch, startPages } from '@/runtime'
import { useLoginStore, type Role, type UserInfo } from '@/store/modules/loginStore'
import { settings } from '@/settings'
import { guard, mayOpen } from './guard'

beforeEach(() => {
  // The pages of the last test are gone.
  startPages({ pages: pageTable, tabPages, guard: () => undefined })
  // The guard still lets everything through here, so each test begins from one known page,
  // whatever the last one opened.
  reLaunch(navigateHelper.setting)
  storage.clear()
  setActivePinia(createPinia())
})

/**
 * The guard judges by the token in `storage`, not by the store: a person counts as signed in only
 * if `stored` holds an `accessToken`.
 */
function start(role: Role, stored: Record<string, unknown> = {}, userInfo: UserInfo = {}) {
  const login = useLoginStore()
  login.setAppLoginType(role)
  login.setLoginInfo({ userInfo })
  startPages({ pages: pageTable, tabPages, guard })
  for (const [key, value] of Object.entries(stored)) storage.set(key, value)
}

const openPaths = () => getPages().map(({ path }) => path)

const summary = '/pages/statistics/summary'
const token = { accessToken: 't' }
const tapped = { ...token, handleMsg: 1 }
const withoutHome = { tenantId: 73931 }

// A redirect is judged again. With `tapped`, the sign-in page first leads home, and only that
// second step meets `handleMsg` and turns to the messages.
it.each<[string, Role, Record<string, unknown>, UserInfo, 'login' | 'home', string]>([
  ['nobody to the sign-in page', 'companyUser', {}, {}, 'login', navigateHelper.login],
  ['a company user home', 'companyUser', token, {}, 'login', navigateHelper.home],
  ['a lightweight user home', 'privateUser', token, {}, 'login', navigateHelper.quicklyHome],
  ['an operator home', 'admin', token, {}, 'login', navigateHelper.adminHome],
  ['staff without a home to their first tab', 'companyUser', token, withoutHome, 'login', summary],
  ['an operator away from the company home', 'admin', token, {}, 'home', navigateHelper.adminHome],
  ['a user who tapped a message', 'companyUser', tapped, {}, 'login', navigateHelper.message],
  ['an operator who tapped a message', 'admin', tapped, {}, 'login', navigateHelper.adminNewMessage],
])('sends %s', (_, role, stored, user, target, page) => {
  start(role, stored, user)
  reLaunch(navigateHelper[target])
  expect(openPaths()).toEqual([page])
  // The mark works once; if it stayed, later pages would lead to the messages as well.
  expect(storage.get('handleMsg')).toBeUndefined()
})

it('opens a page once for a double tap, but again for another record', () => {
  start('companyUser', token)
  reLaunch(navigateHelper.home)
  // The guard compares addresses with their query, so the second 1 equals the page on top and is
  // refused, while 2 opens.
  for (const id of [1, 1, 2]) navigateTo(navigateHelper.router(navigateHelper.patrolDetail, { id }))
  expect(getPages().map(({ query }) => query.id)).toEqual([undefined, '1', '2'])
})

it('leads nobody who has not signed in to a page of somebody else, nor away from a form', () => {
  const { home, login, message, registerTip } = navigateHelper
  start('companyUser')
  reLaunch(home)
  expect(openPaths()).toEqual([login])
  navigateTo(registerTip)
  // This isn't for a stranger, but it is no home page either, so the guard refuses it instead of
  // sending him back to the sign-in page.
  navigateTo(message)
  expect(openPaths()).toEqual([login, registerTip])
})

// None of these is a home page, and each role may see the settings, so a refusal leaves the
// settings open.
it.each<[Role, string]>([
  ['companyUser', navigateHelper.adminOutRepairList],
  ['companyUser', navigateHelper.quicklyDeviceList],
  ['privateUser', navigateHelper.historyLocation],
  ['privateUser', navigateHelper.repairList],
  ['admin', navigateHelper.message],
])('keeps a %s from %s', (role, page) => {
  start(role, token)
  reLaunch(navigateHelper.setting)
  navigateTo(page)
  expect(openPaths()).toEqual([navigateHelper.setting])
})

it('leads nobody to a service that the deployment lacks', () => {
  const { websiteUrl } = settings
  // Other tests share the `settings` object, so it is put back even when an expectation fails.
  onTestFinished(() => void (settings.websiteUrl = websiteUrl))
  const { promote, setting } = navigateHelper
  start('companyUser', token)
  reLaunch(setting)
  // It has to be true first: that shows that the later refusal comes from the service, not from
  // the role.
  expect(mayOpen('promote')).toBe(true)
  settings.websiteUrl = ''
  expect(mayOpen('promote')).toBe(false)
  navigateTo(promote)
  expect(openPaths()).toEqual([setting])
})

it.each<Role>(['companyUser', 'privateUser', 'admin'])(
  'lets a %s with a temporary password do nothing but change it',
  role => {
    const { changePassword, login, setting, upgradePopup } = navigateHelper
    start(role, token, { resetFlag: true })
    reLaunch(login)
    expect(openPaths()).toEqual([changePassword])
    const page = getPages()[0]
    navigateTo(setting)
    navigateTo(upgradePopup)
    expect(openPaths()).toEqual([changePassword, upgradePopup])
    // The same object, not just the same path: what is typed there survives the refusal and the
    // popup.
    expect(getPages()[0]).toBe(page)
  },
)
