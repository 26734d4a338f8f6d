import { credentials } from '@/platform/credentials'
import { storage } from '@/platform/storage'

/** An account that has signed in on this phone. Its password lies in protected storage, never here. */
export interface RememberedAccount {
  account: string
  rememberPsd: boolean
  /** Both agreements were accepted. */
  rememberPrivacy: boolean
  /** What the list of accounts shows. */
  text: string
  /** Whose account it is: one user may sign in by several names. */
  phone?: string
}

const limit = 10

/** The accounts, the latest first. */
export const rememberedAccounts = () => storage.get<RememberedAccount[]>('loginInfoList') ?? []

const setAccounts = (accounts: RememberedAccount[]) =>
  storage.set('loginInfoList', accounts, { until: 'uninstall' })

/** The account to start with. Older versions of the app kept it on its own. */
export const lastAccount = () => storage.get<RememberedAccount>('loginInfo') ?? rememberedAccounts()[0]

/** Puts an account first that has just signed in. */
export async function rememberAccount(entry: Omit<RememberedAccount, 'text'>, password: string) {
  const { account, rememberPsd } = entry
  const others = rememberedAccounts().filter(known => known.account !== account)
  const accounts = [{ ...entry, text: account }, ...others]
  setAccounts(accounts.slice(0, limit))
  const forgotten = accounts.slice(limit).map(known => known.account)
  if (rememberPsd) await credentials.set(account, password)
  else forgotten.push(account)
  await Promise.all(forgotten.map(credentials.remove))
}

const isOf = (userPhone: string) => (known: RememberedAccount) =>
  [known.account, known.phone].includes(userPhone)

/** Forgets the password of a user, under every name that it was kept by. */
export const forgetPassword = (userPhone: string) =>
  Promise.all(
    rememberedAccounts()
      .filter(isOf(userPhone))
      .map(({ account }) => credentials.remove(account)),
  )

/** Forgets a user who has cancelled the account. */
export async function forgetUser(userPhone: string) {
  await forgetPassword(userPhone)
  setAccounts(rememberedAccounts().filter(known => !isOf(userPhone)(known)))
}
