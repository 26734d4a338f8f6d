import { watch } from 'vue'
import * as api from '@/common/api'
import { setImUserId } from '@/common/help'
import { storage } from '@/platform/storage'
import { useLoginStore } from '@/store/modules/loginStore'
import { ConnectionStatus } from '@/vesk/codes'
import { EventType } from '@/vesk/events'
import { mayChat } from './chat'
import { createRetry } from './retry'
import type { Chat } from './startChat'

/** Fetches the token with which the running app connects the signed-in user's chat. */
async function fetchChatToken({ Config, VeskManager }: Chat) {
  const login = useLoginStore()
  const { userId, phoneNum = '' } = login.userInfo
  const { result } = await api.getImToken(
    {
      userId: setImUserId(userId!),
      clientId: VeskManager.getClientId(),
      platform: Config.getVESKPlatform(),
      displayName: `客户${phoneNum.slice(-4)}`,
      portrait: '',
    },
    api.background,
  )
  storage.set('imUserId', result.userId)
  storage.set('imToken', result.token, { isSecret: true })
  login.setLoginInfo({ userInfo: { imToken: result.token } })
}

const { ConnectionStatusConnected, ConnectionStatusTokenIncorrect } = ConnectionStatus

/** Asks for a token while there is none, or the chat server refuses it. */
export function keepChatToken(chat: Chat) {
  const login = useLoginStore()
  const { again, reset, restart } = createRetry(async () => mayChat() && fetchChatToken(chat))
  watch(
    () => mayChat() && !login.userInfo.imToken && login.accessToken,
    session => session && restart(),
    { immediate: true },
  )
  chat.VeskManager.eventEmitter.on(EventType.ConnectionStatusChanged, status => {
    if (status === ConnectionStatusConnected) reset()
    else if (status === ConnectionStatusTokenIncorrect) again()
  })
}
