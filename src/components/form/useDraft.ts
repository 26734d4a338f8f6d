import { inject, onScopeDispose, watch } from 'vue'
import { debounce } from '@/common/utils'
import { dropDraft, loadDraft, saveDraft } from '@/platform/drafts'
import { pageKey } from '@/runtime'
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
  const restored = loadDraft<Entered>(key).then(restore)
  const page = inject(pageKey, undefined)?.page
  if (page) page.restored = Promise.all([page.restored, restored])

  /** Whoever left the page, or signed out, may have dropped the draft for good. */
  let hasLeft = false
  onScopeDispose(() => (hasLeft = true))

  async function save() {
    await restored
    const now = entered()
    if (hasLeft) return
    if (now === undefined) dropDraft(key)
    else saveDraft(key, now)
  }
  watch(entered, debounce(save, 300), { deep: true })

  return { restored }
}
