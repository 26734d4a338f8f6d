import { watch } from 'vue'
import { getPages, leaveField, leftPages, loadPart, runHooks, topPage } from '@/runtime'
import { useLoginStore } from '@/store/modules/loginStore'

/*
 * A session may end at any moment, and closes all pages. What somebody had begun there waits among his drafts until he
 * opens them again.
 */

const keyOf = (userId: unknown) => `${userId}:pages`
const most = 20

let drafts: typeof import('@/platform/drafts')

async function load(userId: unknown) {
  drafts ??= await loadPart(() => import('@/platform/drafts'))
  return (await drafts.loadDraft<typeof leftPages.value>(keyOf(userId))) ?? []
}

/** Whose `leftPages` have been loaded. */
let owner: unknown

/** Puts away what the open pages keep, before the stores forget what some of it is about. */
export async function leavePages() {
  const { userId } = useLoginStore().userInfo
  // These pages close in a moment: nobody is to go on writing there.
  leaveField()
  // What has been typed is kept with some delay.
  runHooks(topPage.value, 'hide')
  // The latest first: a record may be open twice.
  const pages = getPages()
    .toReversed()
    .flatMap(({ url, record, kept }) => (kept ? { url, record, kept } : []))
  // Only right after a start there is something to wait for: the phone may close the app in this very moment.
  const before = userId === owner ? leftPages.value : await load(userId)
  drafts.saveDraft(keyOf(userId), [...pages, ...before].slice(0, most))
}

/** Offers it to the same person, and to nobody else. */
export function bringLeftPages() {
  const login = useLoginStore()
  let stored: typeof leftPages.value
  watch(
    () => login.userInfo.userId,
    async userId => {
      owner = undefined
      leftPages.value = []
      if (!userId) return
      const found = await load(userId)
      if (login.userInfo.userId !== userId) return
      owner = userId
      stored = found
      leftPages.value = found
    },
    { immediate: true },
  )
  watch(leftPages, pages => {
    // Stored once more with each start of the app, they would never grow too old.
    if (!owner || pages === stored) return
    if (pages.length) drafts.saveDraft(keyOf(owner), pages)
    else drafts.dropDraft(keyOf(owner))
  })
}
