import { watch } from 'vue'
import * as api from '@/common/api'
import { setImUserId } from '@/common/help'
import { storage } from '@/platform/storage'
import { useLoginStore } from '@/store/modules/loginStore'
import { ConnectionStatus } from '@/vesk/codes'
import { EventType } from '@/vesk/events'
import { mayChat } from './chat'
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

const [firstPause, longestPause] = [5000, 60_000]

/**
 * Asks for a token while there is none, or the chat server refuses it. Whoever goes on refusing is asked ever more
 * seldom; a bad line is not.
 */
export function keepChatToken(chat: Chat) {
  const login = useLoginStore()
  let pause = 0
  let timer: ReturnType<typeof setTimeout> | undefined
  function renewLater() {
    timer ??= setTimeout(renew, pause)
  }
  async function renew() {
    timer = undefined
    if (!mayChat()) return
    const before = pause
    pause = Math.min(Math.max(2 * pause, firstPause), longestPause)
    try {
      await fetchChatToken(chat)
    } catch (error) {
      renewLater()
      if (error instanceof api.TransportError) pause = before
    }
  }
  watch(
    () => mayChat() && !login.userInfo.imToken && login.accessToken,
    session => {
      clearTimeout(timer)
      timer = undefined
      pause = 0
      if (session) renewLater()
    },
    { immediate: true },
  )
  chat.VeskManager.eventEmitter.on(EventType.ConnectionStatusChanged, status => {
    if (status === ConnectionStatusConnected) pause = 0
    else if (status === ConnectionStatusTokenIncorrect) renewLater()
  })
}
