import * as api from '@/common/api'
import { getAppAuth, saveJiguangForm } from '@/common/service'
import { useLoginStore } from '@/store/modules/loginStore'
import { refreshDuty } from './duty'

/** Registers the phone, and fetches what the user may do. */
export function equipSession() {
  const { systemType, userInfo } = useLoginStore()
  const isCompany = systemType === 'company'
  return Promise.allSettled([
    saveJiguangForm(),
    fetchRights(),
    !isCompany && !userInfo.resetFlag && refreshDuty(),
  ])
}

/** The session whose rights are on their way. */
let asking = ''

/** Asks what the user may do, unless that is known. Who has to change his password first may do nothing yet. */
export async function fetchRights() {
  const { accessToken, systemType, userInfo, btnPermission } = useLoginStore()
  if (btnPermission || userInfo.resetFlag || asking === accessToken) return
  asking = accessToken
  try {
    await (systemType === 'company' ? getAppAuth(api.background) : fetchAdminPermission())
  } finally {
    if (asking === accessToken) asking = ''
  }
}

async function fetchAdminPermission() {
  const resources = await api.getAuthorizationInfo(undefined, api.background)
  const permissions = resources.filter(({ path }) => path === '/app').map(resource => [resource.id, resource])
  useLoginStore().setBtnPermission(Object.fromEntries(permissions))
}
