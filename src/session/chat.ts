import { watch } from 'vue'
import { useLoginStore } from '@/store/modules/loginStore'
import type { Chat } from './startChat'

export type { Chat }

let chat: Promise<Chat | undefined> | undefined

/** The chat, which starts when it is first needed; nothing where this version of the app has none. */
export function loadChat() {
  chat ??= import('./startChat')
    .then(({ startChat }) => startChat())
    .catch(error => {
      // The next call tries again.
      chat = undefined
      throw error
    })
  return chat
}

const mayChat = () => useLoginStore().appLoginType !== 'admin'

/** The chat for whoever wants to see it. Stored messages can be read while the server still has to let him in. */
export async function openChat() {
  const chat = await loadChat()
  if (chat && mayChat()) {
    // It may not have loaded when the app started.
    followUser()
    void import('./chatToken').then(({ renewChatToken }) => renewChatToken(chat))
  }
  return chat
}

/** As whom this page has connected. Before it has, the phone may still hold the chats of whoever was there last. */
let connected: { userId: string; token: string } | undefined

async function follow() {
  const login = useLoginStore()
  const mustConnect = () => mayChat() && login.userInfo.imToken
  if (!chat && !mustConnect()) return
  const { VeskManager } = (await loadChat()) ?? {}
  // The user may have changed while the chat was loading.
  const { userId, imToken } = login.userInfo
  const wanted = mustConnect() ? { userId: `${userId}-1`, token: imToken! } : { userId: '', token: '' }
  const former = connected
  if (!VeskManager || (wanted.userId === former?.userId && wanted.token === former.token)) return
  const isGone = former ? former.userId && former.userId !== wanted.userId : !userId || !mayChat()
  if (!isGone && !wanted.userId) return
  connected = wanted
  if (isGone) void VeskManager.disconnect()
  if (wanted.userId) await VeskManager.connect(wanted.userId, wanted.token)
}

const followUser = () => void follow().catch(error => console.error(error))

/** Keeps the chat connected as the signed-in user, and only while there is one. Operators don't chat. */
export function connectChat() {
  const login = useLoginStore()
  watch(() => [login.userInfo.userId, login.userInfo.imToken], followUser, { immediate: true })
}
