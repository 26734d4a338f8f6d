import * as api from '@/common/api'
import { setImUserId } from '@/common/help'
import { storage } from '@/platform/storage'
import { useLoginStore } from '@/store/modules/loginStore'
import { ConnectionStatus } from '@/vesk/codes'
import { EventType } from '@/vesk/events'
import type { Chat } from './startChat'

/** The session for which a token is on its way. */
let asking = ''

/** Fetches the token with which the running app connects the signed-in user's chat. */
export async function fetchChatToken({ Config, VeskManager }: Chat) {
  const login = useLoginStore()
  const { accessToken, userInfo } = login
  if (asking === accessToken) return
  asking = accessToken
  try {
    const { result } = await api.getImToken(
      {
        userId: setImUserId(userInfo.userId!),
        clientId: VeskManager.getClientId(),
        platform: Config.getVESKPlatform(),
        displayName: `客户${(userInfo.phoneNum ?? '').slice(-4)}`,
        portrait: '',
      },
      api.background,
    )
    storage.set('imUserId', result.userId)
    storage.set('imToken', result.token, { isSecret: true })
    login.setLoginInfo({ userInfo: { imToken: result.token } })
  } finally {
    if (asking === accessToken) asking = ''
  }
}

const { ConnectionStatusConnected, ConnectionStatusTokenIncorrect } = ConnectionStatus

const isRefused = ({ VeskManager }: Chat) =>
  VeskManager.getConnectionStatus() === ConnectionStatusTokenIncorrect

/** Asks for a token once more, if the first request has failed or the chat server refuses the token. */
export async function renewChatToken(chat: Chat) {
  const { accessToken, userInfo } = useLoginStore()
  if (accessToken && (isRefused(chat) || !userInfo.imToken))
    await fetchChatToken(chat).catch(error => console.error(error))
}

const [firstPause, longestPause] = [5000, 300_000]

/** Renews the token whenever the chat server refuses it. It may refuse the new one, too: each try waits longer. */
export function keepChatToken(chat: Chat) {
  let pause = 0
  let timer: ReturnType<typeof setTimeout> | undefined
  async function renew() {
    timer = undefined
    pause = Math.min(Math.max(2 * pause, firstPause), longestPause)
    await renewChatToken(chat)
    if (isRefused(chat)) renewLater()
  }
  function renewLater() {
    timer ??= setTimeout(renew, pause)
  }
  chat.VeskManager.eventEmitter.on(EventType.ConnectionStatusChanged, status => {
    if (status === ConnectionStatusConnected) pause = 0
    else if (status === ConnectionStatusTokenIncorrect) renewLater()
  })
}
