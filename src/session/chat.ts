import { watch } from 'vue'
import { useLoginStore } from '@/store/modules/loginStore'

async function startChat() {
  const { openClient } = await import('@/vesk/client/openClient')
  const client = await openClient()
  if (!client) return
  const [{ Config, openCallKit, VeskManager, veskUIKit }, { store }] = await Promise.all([
    import('@/vesk'),
    import('@/chat'),
  ])
  VeskManager.init(client)
  await openCallKit()
  if (veskUIKit.isUIKitEnable()) {
    for (const { uri, userName, password } of Config.ICE_SERVERS)
      veskUIKit.addICEServer(uri, userName, password)
  }
  store.init()
  return { Config, VeskManager, store }
}

export type Chat = NonNullable<Awaited<ReturnType<typeof startChat>>>

let chat: ReturnType<typeof startChat> | undefined

/** The chat, which starts when it is first needed; nothing where this version of the app has none. */
export function loadChat() {
  chat ??= startChat().catch(error => {
    // The next call tries again.
    chat = undefined
    throw error
  })
  return chat
}

const mayChat = () => {
  const { accessToken, appLoginType } = useLoginStore()
  return accessToken && appLoginType !== 'admin'
}

/** The chat for whoever wants to see it. If the server doesn't let him in, it is asked for a new token. */
export async function openChat() {
  const chat = await loadChat()
  const isRefused = chat?.VeskManager.getConnectionStatus() === -5
  if (chat && mayChat() && (isRefused || !useLoginStore().userInfo.imToken)) {
    const { fetchChatToken } = await import('./chatToken')
    // What is stored on the phone can be read meanwhile.
    void fetchChatToken(chat).catch(error => console.error(error))
  }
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
