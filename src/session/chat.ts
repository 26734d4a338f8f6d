import { watch } from 'vue'
import { useLoginStore } from '@/store/modules/loginStore'

let client: ReturnType<typeof startClient> | undefined

async function startClient() {
  const library = await import('@/vesk')
  const { ICE_SERVERS, VeskManager } = library
  await VeskManager.init()
  if (VeskManager.isUIKitEnable()) {
    for (const { uri, userName, password } of ICE_SERVERS)
      void VeskManager.addICEServer(uri, userName, password)
  }
  return library
}

/** The chat client library, which loads and starts when it is first needed. */
export function openChat() {
  client ??= startClient().catch(error => {
    // The next call tries again.
    client = undefined
    throw error
  })
  return client
}

/** Keeps the chat client connected as the signed-in user, and only while there is one. Operators don't chat. */
export function connectChat() {
  const login = useLoginStore()
  const mayChat = () => login.userInfo.imToken && login.appLoginType !== 'admin'

  async function follow() {
    if (!client && !mayChat()) return
    const { VeskManager } = await openChat()
    // The user may have changed while the client was loading.
    const { userId, imToken } = login.userInfo
    if (mayChat()) await VeskManager.connect(`${userId}-1`, imToken!)
    else await VeskManager.disconnect()
  }

  watch(
    () => [login.userInfo.userId, login.userInfo.imToken],
    () => void follow().catch(error => console.error(error)),
    { immediate: true },
  )
}
