import { watch } from 'vue'
import { getPages, leftPages, runHooks, topPage } from '@/runtime'
import { useLoginStore } from '@/store/modules/loginStore'

/*
 * A session may end at any moment, and closes all pages. What somebody had begun there waits among his drafts until he
 * opens them again.
 */

const keyOf = (userId: unknown) => `${userId}:pages`
const most = 20

/** Puts away what the open pages keep, before the stores forget what some of it is about. */
export async function leavePages() {
  const key = keyOf(useLoginStore().userInfo.userId)
  // What is being typed is kept with some delay.
  runHooks(topPage.value, 'hide')
  // The latest first: a record may be open twice.
  const pages = getPages()
    .toReversed()
    .flatMap(({ url, record, kept }) => (kept ? { url, record, kept } : []))
  const { loadDraft, saveDraft } = await import('@/platform/drafts')
  // The app may have started a moment ago, with a session that was over.
  const before = (await loadDraft<typeof leftPages.value>(key)) ?? []
  saveDraft(key, [...pages, ...before].slice(0, most))
}

/** Offers it to the same person, and to nobody else. */
export function bringLeftPages() {
  const login = useLoginStore()
  let owner: unknown
  let stored: typeof leftPages.value | undefined
  watch(
    () => login.userInfo.userId,
    async userId => {
      owner = undefined
      leftPages.value = []
      if (!userId) return
      const { loadDraft } = await import('@/platform/drafts')
      stored = await loadDraft<typeof leftPages.value>(keyOf(userId))
      if (!stored || login.userInfo.userId !== userId) return
      owner = userId
      leftPages.value = stored
    },
    { immediate: true },
  )
  watch(leftPages, async pages => {
    // Stored once more with each start of the app, they would never grow too old.
    if (!owner || pages === stored) return
    const key = keyOf(owner)
    const { dropDraft, saveDraft } = await import('@/platform/drafts')
    if (pages.length) saveDraft(key, pages)
    else dropDraft(key)
  })
}
