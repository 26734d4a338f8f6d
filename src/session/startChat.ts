import { loadPart } from '@/runtime'
import { openClient } from '@/vesk/client/openClient'
import { keepChatToken } from './chatToken'

/** Opens the phone's chat client and starts on it what the chat needs, in this order. Without a client nothing loads. */
export async function startChat() {
  const client = await openClient()
  if (!client) return
  const [{ Config, openCallKit, VeskManager, veskUIKit }, { store }] = await loadPart(() =>
    Promise.all([import('@/vesk'), import('@/chat')]),
  )
  VeskManager.init(client)
  // Without calls people can still write.
  await openCallKit().catch(error => console.error(error))
  if (veskUIKit.isUIKitEnable()) {
    for (const { uri, userName, password } of Config.ICE_SERVERS)
      veskUIKit.addICEServer(uri, userName, password)
  }
  store.init()
  const chat = { Config, VeskManager, store }
  keepChatToken(chat)
  return chat
}

export type Chat = NonNullable<Awaited<ReturnType<typeof startChat>>>
