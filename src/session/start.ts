import { watch } from 'vue'
import type { LoginOutcome } from '@/common/service'
import { openPage, replacePage } from '@/router'
import { loadPart } from '@/runtime'
import { useLoginStore, type LoginInfo, type SystemType } from '@/store/modules/loginStore'
import { openHome } from './homes'
import { createRetry } from './retry'

/*
 * From accepted credentials to the first page. None of it belongs to the form that has sent them: the person may have
 * left that meanwhile.
 */

/** Goes on from an accepted sign-in; a user of both systems is asked for one of them before. */
export function enter({ type, result }: LoginOutcome) {
  if (type === 'both') useLoginStore().isChoosingSystem = true
  else openFirstPage(type, result, replacePage)
}

/** The answer of a user of both systems. */
export function chooseSystem(system: SystemType) {
  const { adminLoginInfo, companyLoginInfo } = useLoginStore()
  // The sign-in page stays below: the way to the other system.
  openFirstPage(system, system === 'admin' ? adminLoginInfo : companyLoginInfo, openPage)
}

function openFirstPage(system: SystemType, info: LoginInfo, open: typeof openPage) {
  const { resetFlag } = startSession(system, info)
  if (resetFlag) open('changePassword')
  else openHome()
}

/** Makes a sign-in the session, and answers its user. */
export function startSession(system: SystemType, info: LoginInfo) {
  const login = useLoginStore()
  login.enterSystem(system, info)
  void equip()
  return login.userInfo
}

/** Moves to the other system, for a user who has signed in to both. */
export function switchSystem() {
  useLoginStore().switchSystem()
  void equip()
}

/** Brings what a session needs beside its user. Nobody waits for it or hears of a failure. */
async function equip() {
  const login = useLoginStore()
  const { accessToken } = login
  try {
    const { equipSession } = await loadPart(() => import('./equipSession'))
    if (login.accessToken === accessToken) await equipSession()
  } catch (error) {
    console.error(error)
  }
}

/** A lost answer forbids nothing: what the user may do is asked for until it is known. */
export function keepRights() {
  const login = useLoginStore()
  // Who has to change his password first may do nothing yet.
  const isUnknown = () => !login.btnPermission && !login.userInfo.resetFlag && login.accessToken

  const { restart } = createRetry(async () => {
    const { fetchRights } = await import('./equipSession')
    if (isUnknown()) await fetchRights()
  })
  watch(isUnknown, session => session && restart(), { immediate: true })
}
