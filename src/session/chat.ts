import { watch } from 'vue'
import { useLoginStore } from '@/store/modules/loginStore'

async function startChat() {
  const { openClient } = await import('@/vesk/client/openClient')
  const client = await openClient()
  if (!client) return
  const { Config, openCallKit, VeskManager, veskUIKit } = await import('@/vesk')
  const { store } = await import('@/chat')
  VeskManager.init(client)
  await openCallKit()
  if (veskUIKit.isUIKitEnable()) {
    for (const { uri, userName, password } of Config.ICE_SERVERS)
      veskUIKit.addICEServer(uri, userName, password)
  }
  store.init()
  return { Config, VeskManager, store }
}

let chat: ReturnType<typeof startChat> | undefined

/** The chat, which loads and starts when it is first needed; nothing where this version of the app has none. */
export function openChat() {
  chat ??= startChat().catch(error => {
    // The next call tries again.
    chat = undefined
    throw error
  })
  return chat
}

/** Keeps the chat connected as the signed-in user, and only while there is one. Operators don't chat. */
export function connectChat() {
  const login = useLoginStore()
  const mayChat = () => login.userInfo.imToken && login.appLoginType !== 'admin'
  let connection = ''

  async function follow() {
    if (!chat && !mayChat()) return
    const { VeskManager } = (await openChat()) ?? {}
    // The user may have changed while the chat was loading.
    const { userId, imToken } = login.userInfo
    const wanted = mayChat() ? `${userId}-1 ${imToken}` : ''
    if (!VeskManager || wanted === connection) return
    connection = wanted
    if (wanted) await VeskManager.connect(`${userId}-1`, imToken!)
    else await VeskManager.disconnect()
  }

  watch(
    () => [login.userInfo.userId, login.userInfo.imToken],
    () => void follow().catch(error => console.error(error)),
    { immediate: true },
  )
}
