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
  const { userId } = useLoginStore().userInfo
  const before = leftPages.value
  // What is being typed is kept with some delay.
  runHooks(topPage.value, 'hide')
  const pages = getPages().flatMap(({ url, record, kept }) => (kept ? { url, record, kept } : []))
  const { saveDraft } = await import('@/platform/drafts')
  saveDraft(keyOf(userId), [...pages, ...before].slice(0, most))
}

/** Offers it to the same person, and to nobody else. */
export function bringLeftPages() {
  const login = useLoginStore()
  let owner: unknown
  watch(
    () => login.userInfo.userId,
    async userId => {
      owner = undefined
      leftPages.value = []
      if (!userId) return
      const { loadDraft } = await import('@/platform/drafts')
      const pages = await loadDraft<typeof leftPages.value>(keyOf(userId))
      if (!pages || login.userInfo.userId !== userId) return
      owner = userId
      leftPages.value = pages
    },
    { immediate: true },
  )
  watch(leftPages, async pages => {
    if (!owner) return
    const key = keyOf(owner)
    const { dropDraft, saveDraft } = await import('@/platform/drafts')
    if (pages.length) saveDraft(key, pages)
    else dropDraft(key)
  })
}
