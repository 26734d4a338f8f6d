import { findPlugin } from '@/platform/findPlugin'
import { storage } from '@/platform/storage'
import { settings } from '@/settings'
import type { IceServer } from './iceServers'

/** The native chat client and its call kit. */
interface ClientPlugin {
  init(): Promise<void>
  getClientId(): Promise<{ clientId: string }>
  connect(options: { host: string; userId: string; token: string }): Promise<void>
  disconnect(): Promise<void>
}

interface CallPlugin {
  addICEServer(server: IceServer): Promise<void>
}

const client = findPlugin<ClientPlugin>('VeskClient')
const calls = findPlugin<CallPlugin>('VeskCall')

let connection = ''

/** By this number the chat server knows what kind of client asks: an Android phone, whatever the phone. */
export const chatPlatform = 2

/** The road to the chat server; without the native client it stays silent. */
export const VeskManager = {
  isUIKitEnable: () => Boolean(calls),
  async init() {
    await client?.init()
  },
  /** Names this phone to the chat server; empty without the native client. */
  getClientId: async () => (await client?.getClientId())?.clientId ?? '',
  async connect(userId: string, token: string) {
    // Each change of the user record asks again; the same user with the same token is connected already.
    if (connection === `${userId} ${token}`) return
    connection = `${userId} ${token}`
    try {
      await client?.connect({
        host: storage.get('IM_SERVER_HOST') || settings.environments.production.imServerHost,
        userId,
        token,
      })
    } catch (error) {
      console.error(error)
      // The next change of the user record tries again.
      connection = ''
    }
  },
  async disconnect() {
    if (!connection) return
    connection = ''
    await client?.disconnect()
  },
  addICEServer(uri: string, userName: string, password: string) {
    return calls?.addICEServer({ uri, userName, password })
  },
}
