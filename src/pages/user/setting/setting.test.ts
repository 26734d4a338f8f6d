/*
 * Runs the settings page against a fake backend and checks signing out, cancelling an account, the
 * rows that operators see and the update check. `open` signs a company user and an operator in,
 * enters one of the two systems and mounts the page. The tests then tap rows by their label,
 * answer the dialogs and look at the recorded requests, the storage, the toast and the top page.
 * Timers are fake, so a delayed step happens only when a test moves the clock.
 */
import { enableAutoUnmount, flushPromises } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { refusal, startTestBackend } from '@/common/testBackend'
import { openTestPage } from '@/common/testPage'
import { storage } from '@/platform/storage'
import { checkUpgrade } from '@/platform/upgrade'
import { feedback, topPage } from '@/runtime'
import { useLoginStore, type SystemType } from '@/store/modules/loginStore'
import setting from './setting.vue'

// The bare mock answers undefined, so a test queues an answer before each tap on the update check.
vi.mock('@/platform/upgrade', () => ({ checkUpgrade: vi.fn() }))
// The rest of the module stays real; the fixed answer accounts for the "已关闭" that the operators'
// test looks for.
vi.mock('@/platform/permission', async original => ({
  ...(await original<object>()),
  isLocationEnabled: async () => false,
}))

enableAutoUnmount(afterEach)
beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const signIn = (userId: number) => ({ accessToken: `token ${userId}`, userInfo: { userId } })

/**
 * Answers the modal at the head of the list and lets the promises behind it settle. The fake clock
 * stands still meanwhile.
 */
async function answerModal(confirm: boolean) {
  feedback.modals[0]!.answer({ confirm, value: '' })
  await flushPromises()
}

/**
 * Both logins are stored before a system is entered, so that signing out has two of them to clear.
 * The keys of `answers` are parts of request addresses.
 */
async function open(answers = {}, system: SystemType = 'company') {
  const requests = startTestBackend(answers)
  const login = useLoginStore()
  login.setCompanyLoginInfo(signIn(1004))
  login.setAdminLoginInfo(signIn(9004))
  login.enterSystem(system, signIn(1004))
  const page = await openTestPage(setting, '/pages/user/setting/setting')
  return { ...page, requests, login }
}

/**
 * Asks for the login page on top and for all four entries gone from the storage, since either
 * could happen without the other.
 */
const isSignedOut = () =>
  topPage.value!.entry.name === 'login' &&
  ['accessToken', 'userInfo', 'companyLoginInfo', 'adminLoginInfo'].every(key => !storage.get(key))

it.each([
  ['the backend agrees', {}],
  ['the backend refuses', { '/admin/out': refusal }],
  ['nobody answers', { '/admin/out': new TypeError('offline') }],
])('signs out of both systems when %s', async (_, answers) => {
  const { tap, requests } = await open(answers)
  await tap('退出登录')
  await tap('取消')
  expect(requests).toEqual([])
  await tap('退出登录')
  await tap('确定')
  // Moves no time, but runs the timers that are already due and the promises that follow them.
  await vi.advanceTimersByTimeAsync(0)
  expect(requests.map(({ line }) => line)).toEqual(['GET /authorization-server/admin/out'])
  expect(isSignedOut()).toBe(true)
})

it('cancels the account only after a yes from the user and from the backend', async () => {
  const answers: Record<string, unknown> = { '/byUserId/1004': refusal }
  const { tap, requests } = await open(answers)
  await tap('账号注销')
  await answerModal(false)
  expect(requests).toEqual([])

  await tap('账号注销')
  await answerModal(true)
  // As long as a successful cancellation takes to sign out, so a wrong sign-out after the refusal
  // would show here.
  await vi.advanceTimersByTimeAsync(1000)
  expect(requests.map(({ line }) => line)).toEqual(['PUT /user/api/user/stop/byUserId/1004'])
  expect(isSignedOut()).toBe(false)

  // The page stays open while the same object gets another answer, so the next request succeeds.
  answers['/byUserId/1004'] = null
  await tap('账号注销')
  await answerModal(true)
  expect(feedback.toast!.text).toBe('注销成功')
  // The toast comes first; signing out follows within the next second.
  expect(isSignedOut()).toBe(false)
  await vi.advanceTimersByTimeAsync(1000)
  expect(isSignedOut()).toBe(true)
})

it('offers operators no cancellation of their account', async () => {
  const { view } = await open({}, 'admin')
  const rows = view.findAll('.option-list').at(-1)!.findAll('.name')
  // The list is compared whole, so a row "账号注销" would fail it.
  expect(rows.map(row => row.text())).toEqual(['隐私协议', '用户协议', '定位服务', '检查更新'])
  expect(view.text()).toContain('已关闭')
})

it('says that an update check has failed, and keeps what is known about updates', async () => {
  const { tap, login } = await open()
  vi.mocked(checkUpgrade).mockResolvedValueOnce({ result: { code: 1, version: '9.1.0' } })
  await tap('检查更新')
  const known = { latestVersion: '9.1.0', appNeedUpdate: true }
  expect(login.versionInfo).toEqual(known)
  expect(topPage.value!.entry.name).toBe('upgradePopup')

  vi.mocked(checkUpgrade).mockRejectedValueOnce(new TypeError('offline'))
  await tap('检查更新')
  expect(feedback.toast!.text).toContain('失败')
  expect(login.versionInfo).toEqual(known)

  // Code 0 drops the known version 9.1.0 and doesn't store 4.0.3 in its place.
  vi.mocked(checkUpgrade).mockResolvedValueOnce({ result: { code: 0, version: '4.0.3' } })
  await tap('检查更新')
  expect(feedback.toast!.text).toBe('当前版本已经是最新的，不需要更新')
  expect(login.versionInfo).toEqual({ appNeedUpdate: false })
})
