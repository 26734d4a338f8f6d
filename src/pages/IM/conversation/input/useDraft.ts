import { onBeforeUnmount, ref, shallowRef, watch } from 'vue'
import { store } from '@/chat'
import type { ShownMessage } from '@/chat/state'
import { onPageHide } from '@/runtime'
import { QuoteInfo } from '@/vesk/contents/text'
import type { Conversation } from '@/vesk/conversation'
import { Mention } from '@/vesk/models/conversations'
import { VeskManager } from '@/vesk/VeskManager'

/** Nobody notices a pause of this length. */
const pause = 300

/** Somebody whom the text calls by name. */
interface Called {
  uid: string
  words: string
}

/**
 * What has been entered in a conversation and not sent, with the message that it answers. It is there again when the
 * person comes back, also on another phone.
 */
export function useDraft(conversation: Conversation) {
  const { conversation: shown } = store.state
  const owner = VeskManager.getUserId()

  const text = ref('')
  const quoted = shallowRef<ShownMessage | null>(null)
  const called = shallowRef<Called[]>([])

  function restore() {
    const draft = store.draftUtil.getConversationDraft(conversation)
    text.value = draft.text
    quoted.value = draft.quotedMessage
    called.value =
      draft.mentions?.map(({ start, end, uid }) => ({ uid, words: draft.text.slice(start, end) })) ?? []
    if (quoted.value) store.quoteMessage(quoted.value)
  }
  restore()

  /** A name that was deleted again calls nobody. */
  const getCalled = () => called.value.filter(({ words }) => words && text.value.includes(words))

  let timer: ReturnType<typeof setTimeout> | undefined

  function save() {
    if (!timer) return
    clearTimeout(timer)
    timer = undefined
    // On a shared phone somebody else may have signed in.
    if (VeskManager.getUserId() !== owner) return
    const mentions = getCalled().map(({ uid, words }) => {
      const start = text.value.indexOf(words)
      return new Mention(start, start + words.length, uid, false)
    })
    store.draftUtil.setConversationDraft(
      conversation,
      text.value,
      quoted.value && QuoteInfo.initWithMessage(quoted.value),
      mentions.length ? mentions : undefined,
    )
  }

  watch(
    () => shown.quotedMessage,
    message => {
      // Whoever leaves the conversation leaves the quote there.
      if (conversation.equal(shown.currentConversationInfo?.conversation)) quoted.value = message
    },
    { flush: 'sync' },
  )
  let isRestoring = false
  /** Something has been entered here since the conversation was opened. */
  let isTouched = false
  watch(
    [text, quoted],
    () => {
      if (isRestoring) return
      isTouched = true
      clearTimeout(timer)
      timer = setTimeout(save, pause)
    },
    { flush: 'sync' },
  )
  // What was typed right before a reload, or on another phone, may come from the server a moment later.
  watch(
    () => shown.currentConversationInfo?.draft,
    () => {
      if (isTouched || !conversation.equal(shown.currentConversationInfo?.conversation)) return
      isRestoring = true
      restore()
      isRestoring = false
    },
  )
  // Also right before the end of a session, after which the chat takes nothing more.
  onPageHide(save)
  onBeforeUnmount(save)

  return {
    text,
    quoted,
    call: (person: Called) => (called.value = [...called.value, person]),
    getCalled,
    /** It has been sent. */
    clear() {
      text.value = ''
      called.value = []
      store.quoteMessage(null)
      save()
    },
  }
}
