import { watch } from 'vue'
import { useLoginStore } from '@/store/modules/loginStore'
import type { Chat } from './startChat'

export type { Chat }

let chat: Promise<Chat | undefined> | undefined

/** The chat, which starts when it is first needed; nothing where this version of the app has none. */
export function loadChat() {
  chat ??= import('./startChat')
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

const mayChat = () => useLoginStore().appLoginType !== 'admin'

/** The chat for whoever wants to see it. Stored messages can be read while the server still has to let him in. */
export async function openChat() {
  const chat = await loadChat()
  if (chat && mayChat()) void import('./chatToken').then(({ renewChatToken }) => renewChatToken(chat))
  return chat
}

/** Whose chats these are, as far as this page knows. */
let owner: { userId: string; token: string } | undefined

async function follow() {
  const login = useLoginStore()
  if (!chat && !(mayChat() && login.userInfo.imToken)) return
  const { VeskManager } = (await loadChat()) ?? {}
  // The user may have changed while the chat was loading.
  const { userId: id, imToken = '' } = login.userInfo
  const [userId, token] = id && mayChat() ? [`${id}-1`, imToken] : ['', '']
  const former = owner
  if (!VeskManager || (userId === former?.userId && token === former.token)) return
  owner = { userId, token }
  // A phone keeps chats over a reload, and somebody may have signed out just before.
  const holder = former?.userId ?? VeskManager.getUserId()
  if (holder ? holder !== userId : !former && !userId) void VeskManager.disconnect()
  if (token) await VeskManager.connect(userId, token)
}

const followUser = () => void follow().catch(error => console.error(error))

/** Keeps the chat connected as the signed-in user, and only while there is one. Operators don't chat. */
export function connectChat() {
  const login = useLoginStore()
  watch(() => [login.userInfo.userId, login.userInfo.imToken], followUser, { immediate: true })
}
