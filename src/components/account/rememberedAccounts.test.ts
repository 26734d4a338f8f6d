import { beforeEach, expect, it, vi } from 'vitest'
import { storage } from '@/platform/storage'
import {
  forgetPassword,
  forgetUser,
  lastAccount,
  rememberAccount,
  rememberedAccounts,
} from './rememberedAccounts'

const passwords = vi.hoisted(() => new Map<string, string>())

vi.mock('@/platform/credentials', () => ({
  credentials: {
    set: async (account: string, password: string) => passwords.set(account, password),
    remove: async (account: string) => passwords.delete(account),
  },
}))

beforeEach(() => {
  storage.clear()
  passwords.clear()
})

const remember = (account: string, rememberPsd = true, user = {}) =>
  rememberAccount({ account, rememberPsd, rememberPrivacy: true, ...user }, `password of ${account}`)

it('keeps the ten latest accounts, and no password of any other', async () => {
  const accounts = Array.from({ length: 11 }, (_, index) => `user${index}`)
  for (const account of [...accounts, 'user5']) await remember(account)
  const latest = [
    'user5',
    ...accounts
      .slice(1)
      .toReversed()
      .filter(account => account !== 'user5'),
  ]
  expect(rememberedAccounts().map(({ text }) => text)).toEqual(latest)
  expect([...passwords.keys()].toSorted()).toEqual(latest.toSorted())
})

it('forgets a password that is no longer to be remembered, but not the account', async () => {
  await remember('user')
  await remember('user', false)
  expect(lastAccount()).toEqual({ account: 'user', text: 'user', rememberPsd: false, rememberPrivacy: true })
  expect(passwords.size).toBe(0)
})

it('forgets a user and his password under every name', async () => {
  const phone = '13800000001'
  for (const account of ['zhou', phone]) await remember(account, true, { phone })
  await remember('without a phone', true, { userId: 7 })
  await remember('other', true, { phone: '13800000002' })
  await remember('old entry')
  await forgetPassword({ phone, userId: 9 })
  await forgetPassword({ userId: 7 })
  expect([...passwords.keys()]).toEqual(['other', 'old entry'])
  await forgetUser({ phone })
  await forgetUser({ userId: 7 })
  await forgetUser({})
  expect(rememberedAccounts().map(({ account }) => account)).toEqual(['old entry', 'other'])
})
