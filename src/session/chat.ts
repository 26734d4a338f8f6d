import { watch } from 'vue'
import { untilIdle } from '@/common/utils'
import { loadPart } from '@/runtime'
import { useLoginStore } from '@/store/modules/loginStore'
import { createRetry } from './retry'
import type { Chat } from './startChat'

export type { Chat }

let chat: Promise<Chat | undefined> | undefined

/** The chat, which starts when it is first needed; nothing where this version of the app has none. */
export function openChat() {
  chat ??= loadPart(() => import('./startChat'))
    .then(({ startChat }) => startChat())
    .then(started => {
      followUser()
      return started
    })
    .catch(error => {
      // The next call tries again.
      chat = undefined
      throw error
    })
  return chat
}

/** Who has opened no chat is to hear of his messages, too: files that get lost are asked for until they are there. */
const opening = createRetry(openChat)

/** Operators don't chat. */
export function mayChat() {
  const { accessToken, appLoginType } = useLoginStore()
  return Boolean(accessToken) && appLoginType !== 'admin'
}

/** Whether something that the person has written still waits on this phone. */
export const hasUnsentChat = async () => Boolean((await chat?.catch(() => undefined))?.store.hasUnsent())

/** Whose chats these are, as far as this page knows. */
let owner: string | undefined

async function follow() {
  if (!chat) {
    if (!mayChat()) return
    // The page that the person has opened comes first.
    await untilIdle()
    // It follows the user as soon as it has started, also when he has gone meanwhile: the phone may hold his chats.
    return opening.restart()
  }
  const { VeskManager } = (await chat) ?? {}
  if (!VeskManager) return
  // The user may have changed while the chat was loading.
  const { userId: id, imToken } = useLoginStore().userInfo
  const userId = id && mayChat() ? `${id}-1` : ''
  // A phone keeps chats over a reload, and somebody may have signed out just before.
  const holder = owner ?? VeskManager.getUserId()
  if (holder ? holder !== userId : owner === undefined && !userId) void VeskManager.disconnect()
  owner = userId
  if (userId && imToken) await VeskManager.connect(userId, imToken)
}

const followUser = () => void follow().catch(error => console.error(error))

/**
 * Keeps the chat connected as the signed-in user, and only while there is one. A token that was fetched anew counts anew:
 * the chat server may have refused the same one before.
 */
export function connectChat() {
  watch(() => [mayChat(), useLoginStore().userInfo], followUser, { immediate: true })
}
