import { watch } from 'vue'
import * as api from '@/common/api'
import { getCurrentLocation } from '@/common/help'
import { useLoginStore } from '@/store/modules/loginStore'

/** What a person of the platform does who looks after a park. */
export const dutyStates = { working: 1, resting: 0 }

/** How often the person has changed it: an answer from before doesn't undo that. */
let changes = 0

/** Asks whether the operator looks after a park, and whether he is at work there. */
export async function refreshDuty() {
  const login = useLoginStore()
  const asked = { token: login.accessToken, changes }
  const parks = await api.getCurrentAttendantPark({}, api.background)
  // Who has never said so isn't at work.
  const ask = async () => (await api.getCurrentUserInfo({}, api.background)).workState ?? dutyStates.resting
  const workState = parks?.length ? await ask() : undefined
  if (login.accessToken === asked.token && changes === asked.changes)
    login.setLoginInfo({ userInfo: { workState } })
}

export async function changeDuty(workState: number) {
  await api.updateUserState({ workState })
  changes++
  useLoginStore().setLoginInfo({ userInfo: { workState } })
}

const reportInterval = 5000

/** Shows companies and colleagues on their maps where an attendant is: at work he reports it, whatever page is open. */
export function reportPosition() {
  const login = useLoginStore()
  watch(
    () => login.userInfo.workState === dutyStates.working && login.accessToken,
    (isAtWork, _, onCleanup) => {
      let timer: ReturnType<typeof setTimeout> | undefined
      let isOver = !isAtWork
      onCleanup(() => {
        isOver = true
        clearTimeout(timer)
      })
      async function report() {
        await getCurrentLocation(() => !isOver)
        if (!isOver) timer = setTimeout(report, reportInterval)
      }
      if (isAtWork) void report()
    },
    { immediate: true },
  )
}
