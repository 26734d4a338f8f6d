import { inject, onScopeDispose, watch } from 'vue'
import { TransportError } from '@/common/api'
import { debounce } from '@/common/utils'
import { dropDraft, loadDraft, saveDraft } from '@/platform/drafts'
import { pageKey, showLoading, toast } from '@/runtime'
import { useLoginStore } from '@/store/modules/loginStore'

/** Names a draft of the person who is signed in: nobody else on this phone meets it. */
export const draftKeyOf = (...parts: unknown[]) => [useLoginStore().userInfo.userId, ...parts].join(':')

/** By draft, the request that is on its way with it: it comes to nothing, or to the error, and decides what is left. */
export const underWay = new Map<string, Promise<unknown>>()

/**
 * Whoever leaves while this is being sent, and comes back to the draft, waits for the answer. What is sent may have other
 * names, too.
 */
export function holdDraft<Result>(sending: Promise<Result>, ...names: string[]) {
  const answered = sending
    .then(
      () => undefined,
      (error: unknown) => error,
    )
    .finally(() => {
      for (const name of names) if (underWay.get(name) === answered) underWay.delete(name)
    })
  for (const name of names) underWay.set(name, answered)
  return sending
}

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
  async function load() {
    const sending = underWay.get(key)
    if (sending) {
      const hide = showLoading('正在提交上次填写的内容...')
      onScopeDispose(hide)
      const error = await sending
      hide()
      // Where the request layer would say so, nobody is any more.
      if (error instanceof TransportError && !hasLeft) toast(error.message)
    }
    return loadDraft<Entered>(key, () => (isWhole = false))
  }
  const restored = load().then(async draft => {
    // A popup may be closed before that.
    if (hasLeft) return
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

  return { restored }
}
