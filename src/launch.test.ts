import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it } from 'vitest'
import { createApp } from 'vue'
import { startTestBackend } from './common/testBackend'
import { launch } from './launch'
import { appVersion } from './platform/device'
import { storage } from './platform/storage'
import { expireSession } from './session/end'
import { startSession } from './session/start'
import { useCartStore } from './store/modules/cartStore'
import { useCommonStore } from './store/modules/commonStore'
import { useLoginStore } from './store/modules/loginStore'
import { pinia } from './store/persistence'

function start(stored: Record<string, unknown>) {
  storage.clear()
  for (const [key, value] of Object.entries(stored)) storage.set(key, value)
  restart()
}

function restart() {
  setActivePinia(createPinia())
  launch()
}

const remembered = { loginInfoList: [{ username: '138' }], privacyAgreed: true }
const caches = { dictionary: {}, state: {}, 'knowledge.typeTreeList': [] }
const operator = {
  accessToken: 'token',
  userInfo: { userId: 3 },
  appLoginType: 'admin',
  systemType: 'admin',
  systemTypeList: ['company', 'admin'],
  btnPermission: { 9: { id: 9 } },
}

beforeEach(() => storage.clear())

it('a new version starts without the old caches, and the operator stays one', () => {
  start({ ...operator, ...remembered, ...caches, preVersion: '4.0.2' })
  restart()
  expect(useLoginStore()).toMatchObject({ ...operator, isSwitchSystem: true })
  expect(storage.get('loginInfoList')).toEqual(remembered.loginInfoList)
  for (const key of Object.keys(caches)) expect(storage.get(key)).toBeUndefined()
})

it('a new version forgets who was signed in last', () => {
  start({ ...operator, accessToken: undefined, ...remembered, preVersion: '4.0.2' })
  const kept = [...Object.keys(remembered), 'preVersion', 'lifetimes']
  expect(storage.keys().toSorted()).toEqual(kept.toSorted())
})

it('drops the tokens of a sign-in that was never completed', () => {
  const info = { accessToken: 'token' }
  start({ companyLoginInfo: info, adminLoginInfo: info, preVersion: appVersion })
  expect([storage.get('companyLoginInfo'), storage.get('adminLoginInfo')]).toEqual([undefined, undefined])
  expect(useLoginStore()).toMatchObject({ companyLoginInfo: {}, adminLoginInfo: {} })
})

it('the same version keeps everything', () => {
  start({ ...operator, ...caches, preVersion: appVersion })
  expect(storage.keys()).toEqual(expect.arrayContaining(Object.keys(caches)))
})

it('an unreadable role starts as that of a company user', () => {
  start({ appLoginType: 'root', userInfo: null, systemTypeList: 5 })
  expect(useLoginStore().tabBarList[0]!.text).toBe('首页')
})

it('the end of a session leaves nothing for the next user', () => {
  createApp({}).use(pinia)
  useLoginStore().setLoginInfo(operator)
  useCommonStore().setWarnOrganId(12)
  useCommonStore().setTimeRecord('2026-3-4')
  useLoginStore().clearLoginInfo()
  expect(useCommonStore()).toMatchObject({ warnOrganId: null, timeRecord: '' })
  expect(useLoginStore()).toMatchObject({ hasLogin: false, accessToken: '', btnPermission: undefined })
})

it('what somebody was buying waits for him when the backend has ended his session', () => {
  startTestBackend({})
  createApp({}).use(pinia)
  startSession('admin', operator)
  const cart = useCartStore()
  cart.setPurchaseInfo({ purchaseId: '7' })
  expireSession(40001)
  startSession('admin', { accessToken: 'other', userInfo: { userId: 4 } })
  expect(cart.purchaseInfo).toEqual({})
  useLoginStore().clearLoginInfo()
  startSession('admin', operator)
  expect(cart.purchaseInfo).toEqual({ purchaseId: '7' })
})

it('a user of both systems has one cart, whichever of them he had been in and goes on in', () => {
  startTestBackend({})
  createApp({}).use(pinia)
  const [login, cart] = [useLoginStore(), useCartStore()]
  const staff = { accessToken: 'staff', userInfo: { userId: 5 } }
  const signIn = (system: 'admin' | 'company') => {
    login.setCompanyLoginInfo(staff)
    login.setAdminLoginInfo(operator)
    startSession(system, system === 'admin' ? operator : staff)
  }
  signIn('company')
  cart.setPurchaseInfo({ purchaseId: '7' })
  expireSession(40001)
  signIn('admin')
  expect(cart.purchaseInfo).toEqual({ purchaseId: '7' })
  cart.setPurchaseInfo({ purchaseId: '8' })
  login.switchSystem()
  expect(cart.purchaseInfo).toEqual({ purchaseId: '8' })
})
