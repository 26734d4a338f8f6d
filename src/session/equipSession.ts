import * as api from '@/common/api'
import { getAppAuth, saveJiguangForm } from '@/common/service'
import { useLoginStore } from '@/store/modules/loginStore'
import { refreshDuty } from './duty'

/** Registers the phone, and finds out whether an operator is at work. */
export function equipSession() {
  const { systemType, userInfo } = useLoginStore()
  const isCompany = systemType === 'company'
  return Promise.allSettled([saveJiguangForm(), !isCompany && !userInfo.resetFlag && refreshDuty()])
}

/** Asks what the user may do. */
export const fetchRights = () =>
  useLoginStore().systemType === 'company' ? getAppAuth(api.background) : fetchAdminPermission()

async function fetchAdminPermission() {
  // Who has no rights gets no list.
  const resources = (await api.getAuthorizationInfo(undefined, api.background)) ?? []
  const permissions = resources.filter(({ path }) => path === '/app').map(resource => [resource.id, resource])
  useLoginStore().setBtnPermission(Object.fromEntries(permissions))
}
