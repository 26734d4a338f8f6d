import * as api from '@/common/api'
import { setImUserId } from '@/common/help'
import { getAppAuth, saveJiguangForm } from '@/common/service'
import { storage } from '@/platform/storage'
import { useLoginStore } from '@/store/modules/loginStore'
import { openChat } from './chat'
import { refreshDuty } from './duty'

/** Registers the phone, and fetches the way to the chat and what the user may do. */
export function equipSession() {
  const { systemType, userInfo } = useLoginStore()
  const isCompany = systemType === 'company'
  return Promise.allSettled([
    saveJiguangForm(),
    isCompany && connectIM(),
    !userInfo.resetFlag && (isCompany ? getAppAuth() : Promise.all([fetchAdminPermission(), refreshDuty()])),
  ])
}

/** Fetches the token with which the running app connects its chat client. */
async function connectIM() {
  const login = useLoginStore()
  const { accessToken, userInfo } = login
  const chat = await openChat()
  if (!chat || login.accessToken !== accessToken) return
  const { result } = await api.getImToken(
    {
      userId: setImUserId(userInfo.userId!),
      clientId: chat.VeskManager.getClientId(),
      platform: chat.Config.getVESKPlatform(),
      displayName: `客户${(userInfo.phoneNum ?? '').slice(-4)}`,
      portrait: '',
    },
    api.background,
  )
  storage.set('imUserId', result.userId)
  storage.set('imToken', result.token)
  login.setLoginInfo({ userInfo: { imToken: result.token } })
}

async function fetchAdminPermission() {
  const resources = await api.getAuthorizationInfo(undefined, api.background)
  const permissions = resources.filter(({ path }) => path === '/app').map(resource => [resource.id, resource])
  useLoginStore().setBtnPermission(Object.fromEntries(permissions))
}
