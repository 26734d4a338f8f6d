import { credentials } from '@/platform/credentials'
import { storage } from '@/platform/storage'

/** One user may sign in by several names. Most have a phone number; the id tells the others apart. */
interface User {
  phone?: string
  userId?: string | number
}

/** An account that has signed in on this phone. Its password lies in protected storage, never here. */
export interface RememberedAccount extends User {
  account: string
  rememberPsd: boolean
  /** Both agreements were accepted. */
  rememberPrivacy: boolean
  /** What the list of accounts shows. */
  text: string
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

const isOf =
  ({ phone, userId }: User) =>
  (known: RememberedAccount) =>
    phone ? [known.account, known.phone].includes(phone) : Boolean(userId) && known.userId === userId

/** Forgets the password of a user, under every name that it was kept by. */
export const forgetPassword = (user: User) =>
  Promise.all(
    rememberedAccounts()
      .filter(isOf(user))
      .map(({ account }) => credentials.remove(account)),
  )

/** Forgets a user who has cancelled the account. */
export async function forgetUser(user: User) {
  await forgetPassword(user)
  const isHis = isOf(user)
  setAccounts(rememberedAccounts().filter(known => !isHis(known)))
}
