import { openNative } from '@/platform/nativeObject'
import { settings } from '@/settings'
import type { ChatClient } from './ChatClient'
import type { OpenedClient } from './client'

/** No backend is configured: the sandbox answers on the app's own origin, and plays the chat server, too. */
const isInSandbox = () => settings.baseUrl === `${location.origin}/sandbox`

/** Where a client may come from, in this order; each answers nothing where it has none. */
const sources: (() => Promise<OpenedClient | undefined>)[] = [
  async () => (await openNative<ChatClient>('zuvo-uni-vesk-client')) as OpenedClient | undefined,
  async () => {
    if (!isInSandbox()) return
    const { openBrowserClient } = await import('../browser/openBrowserClient')
    return openBrowserClient()
  },
]

/** Opens this phone's chat client. Without one this version of the app has no chat. */
export async function openClient() {
  for (const open of sources) {
    const opened = await open()
    if (opened) return opened
  }
}
