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

/* Nobody waits for these or hears of a failure. */

/** Brings the badge of the message tab up to date. */
export async function refreshMesgCount(system: SystemType) {
  const { setMesgCount, setAdminMesgCount } = useLoginStore()
  try {
    if (system === 'company') setMesgCount(await api.getMesgCount(undefined, api.background))
    else setAdminMesgCount(await api.getAdminMesgCount(undefined, api.background))
  } catch {
    // The badge stays as it was.
  }
}

/** Brings the badge of the operators' last tab up to date: how many approvals wait for the person. */
export async function refreshApproveCount() {
  try {
    const page = await api.getApproveListPage({ typeIds: operatorApprovals.all }, api.background)
    useLoginStore().setAdminApproveCount(page?.total)
  } catch {
    // The badge stays as it was.
  }
}

/** Shows the announcement that is to pop up over the tab pages. */
export async function announceNotice(system: SystemType) {
  const [getNotice, type] =
    system === 'company' ? [api.getNtcPop, 1 as const] : [api.getAdminNoticePop, 2 as const]
  const notice = await getNotice(undefined, api.background).catch(() => undefined)
  if (notice?.popupImage) bus.emit('notice', { ...notice, popupImage: notice.popupImage, type })
}

export const fetchNews = (system: SystemType) =>
  Promise.all([refreshMesgCount(system), announceNotice(system)])
