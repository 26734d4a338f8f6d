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
  if (chat && mayChat()) void import('./chatToken').then(({ renewChatToken }) => renewChatToken(chat))
  return chat
}

/** Keeps the chat connected as the signed-in user, and only while there is one. Operators don't chat. */
export function connectChat() {
  const login = useLoginStore()
  let connected = { userId: '', token: '' }

  async function follow() {
    const mustConnect = () => mayChat() && login.userInfo.imToken
    if (!chat && !mustConnect()) return
    const { VeskManager } = (await loadChat()) ?? {}
    // The user may have changed while the chat was loading.
    const { userId, imToken } = login.userInfo
    const wanted = mustConnect() ? { userId: `${userId}-1`, token: imToken! } : { userId: '', token: '' }
    const former = connected
    if (!VeskManager || (wanted.userId === former.userId && wanted.token === former.token)) return
    connected = wanted
    if (former.userId && former.userId !== wanted.userId) void VeskManager.disconnect()
    if (wanted.userId) await VeskManager.connect(wanted.userId, wanted.token)
  }

  watch(
    () => [login.userInfo.userId, login.userInfo.imToken],
    () => void follow().catch(error => console.error(error)),
    { immediate: true },
  )
}
