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
}

const limit = 10

/** The accounts, the latest first. */
export const rememberedAccounts = () => storage.get<RememberedAccount[]>('loginInfoList') ?? []

/** The account to start with. Older versions of the app kept it on its own. */
export const lastAccount = () => storage.get<RememberedAccount>('loginInfo') ?? rememberedAccounts()[0]

/** Puts an account first that has just signed in. */
export async function rememberAccount(entry: Omit<RememberedAccount, 'text'>, password: string) {
  const { account, rememberPsd } = entry
  const others = rememberedAccounts().filter(known => known.account !== account)
  const accounts = [{ ...entry, text: account }, ...others]
  storage.set('loginInfoList', accounts.slice(0, limit))
  const forgotten = accounts.slice(limit).map(known => known.account)
  if (rememberPsd) await credentials.set(account, password)
  else forgotten.push(account)
  await Promise.all(forgotten.map(credentials.remove))
}
