import * as api from '@/common/api'
import { bus } from '@/common/bus'
import { operatorApprovals } from '@/common/constant'
import { useLoginStore, type SystemType } from '@/store/modules/loginStore'

/** Takes a message that the person has just read off the badges, which the next count corrects. */
export function countRead(system: SystemType) {
  const login = useLoginStore()
  const businessCount = login.unReadMesgCount - login.unReadChatMesgCount
  if (system === 'company') login.setMesgCount(Math.max(businessCount - 1, 0))
  else login.setAdminMesgCount(Math.max(login.unReadAdminMesgCount - 1, 0))
}

async function countMessages(system: SystemType) {
  const { setMesgCount, setAdminMesgCount } = useLoginStore()
  if (system === 'company') setMesgCount(await api.getMesgCount(undefined, api.background))
  else setAdminMesgCount(await api.getAdminMesgCount(undefined, api.background))
}

/** How many approvals wait for an operator. */
async function countApprovals() {
  const page = await api.getApproveListPage({ typeIds: operatorApprovals.all }, api.background)
  useLoginStore().setAdminApproveCount(page?.total)
}

/** Brings the badges of the tabs up to date. */
export const refreshBadges = (system: SystemType) =>
  Promise.all([countMessages(system), system === 'admin' && countApprovals()])

/* Nobody waits for these or hears of a failure. */

/** Brings the badge of the message tab up to date, after the person has done something there. */
export const refreshMesgCount = (system: SystemType) => countMessages(system).catch(() => {})

/** Shows the announcement that is to pop up over the tab pages. */
export async function announceNotice(system: SystemType) {
  const [getNotice, type] =
    system === 'company' ? [api.getNtcPop, 1 as const] : [api.getAdminNoticePop, 2 as const]
  const notice = await getNotice(undefined, api.background).catch(() => undefined)
  if (notice?.popupImage) bus.emit('notice', { ...notice, popupImage: notice.popupImage, type })
}
