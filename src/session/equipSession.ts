import * as api from '@/common/api'
import { getAppAuth, saveJiguangForm } from '@/common/service'
import { useLoginStore } from '@/store/modules/loginStore'
import { loadChat } from './chat'
import { fetchChatToken } from './chatToken'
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

async function connectIM() {
  const { accessToken } = useLoginStore()
  const chat = await loadChat()
  if (chat && useLoginStore().accessToken === accessToken) await fetchChatToken(chat)
}

async function fetchAdminPermission() {
  const resources = await api.getAuthorizationInfo(undefined, api.background)
  const permissions = resources.filter(({ path }) => path === '/app').map(resource => [resource.id, resource])
  useLoginStore().setBtnPermission(Object.fromEntries(permissions))
}
