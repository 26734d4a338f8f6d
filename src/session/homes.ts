import { navigateHelper, type RouteKey } from '@/router'
import { reLaunch, untilPaused } from '@/runtime'
import { useLoginStore, type Role } from '@/store/modules/loginStore'

/** The home page of each role. */
export const homeMap = {
  admin: 'adminHome',
  companyUser: 'home',
  privateUser: 'quicklyHome',
} as const satisfies Record<Role, RouteKey>

/** Opens the home page of the signed-in user; no way leads back from it. */
export const openHome = () => reLaunch(navigateHelper[homeMap[useLoginStore().appLoginType]])

/** Every home page hands over the user whom the backend knows: a temporary password has to be changed before all else. */
export async function checkPassword({ resetFlag = false }: { resetFlag?: boolean }) {
  const login = useLoginStore()
  const { accessToken } = login
  if (resetFlag) await untilPaused()
  // Somebody else may have signed in meanwhile.
  if (login.accessToken !== accessToken) return
  login.setLoginInfo({ userInfo: { resetFlag } })
  if (resetFlag) reLaunch(navigateHelper.changePassword)
}
