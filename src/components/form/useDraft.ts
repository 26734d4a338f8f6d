import { inject, onScopeDispose, watch } from 'vue'
import { debounce } from '@/common/utils'
import { dropDraft, loadDraft, saveDraft } from '@/platform/drafts'
import { pageKey, toast } from '@/runtime'
import { useLoginStore } from '@/store/modules/loginStore'

/** Names a draft of the person who is signed in: nobody else on this phone meets it. */
export const draftKeyOf = (...parts: unknown[]) => [useLoginStore().userInfo.userId, ...parts].join(':')

/**
 * Keeps what is entered on a page through reloads and restarts of the app. `entered` answers nothing while there is
 * nothing to keep; `restore` gets the draft, or nothing, before the page hears what a picker has answered.
 */
export function useDraft<Entered>(
  key: string,
  entered: () => Entered | undefined,
  restore: (draft?: Entered) => unknown,
) {
  const owner = draftKeyOf()
  let isRestored = false
  let isChanged = false
  /** Whoever left the page, or signed out, may have dropped the draft for good. */
  let hasLeft = false

  function save() {
    if (!isRestored || !isChanged || hasLeft) return
    isChanged = false
    const now = entered()
    if (now === undefined) dropDraft(key)
    else saveDraft(key, now)
  }
  const saveSoon = debounce(save, 300)

  let isWhole = true
  const restored = loadDraft<Entered>(key, () => (isWhole = false)).then(async draft => {
    const isDone = restore(draft)
    isRestored = true
    await isDone
    // In the place of what the page says of a draft that is all there.
    if (!isWhole) toast('已恢复上次填写的内容，部分文件未能保存，请重新添加', { duration: 4000 })
    return isDone
  })
  const page = inject(pageKey, undefined)?.page
  if (page) page.restored = Promise.all([page.restored, restored])

  watch(
    entered,
    () => {
      isChanged = true
      saveSoon()
    },
    { deep: true },
  )
  // The delayed save may never run once the page is left or the phone closes the app: the last letters are saved now.
  page?.hooks.hide.add(save)
  onScopeDispose(() => {
    page?.hooks.hide.delete(save)
    if (draftKeyOf() === owner) save()
    hasLeft = true
  })

  return {
    restored,
    /** For what is about to be replaced: its last save would undo what has become of the draft meanwhile. */
    stopSaving: () => void (hasLeft = true),
  }
}
