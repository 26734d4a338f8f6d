import { type OpenedClient, setClient } from './client'

/** Where a client may come from, in this order; each answers nothing where it has none. */
const sources: (() => Promise<OpenedClient | undefined>)[] = []

/** Opens this phone's chat client. Without one this version of the app has no chat. */
export async function openClient() {
  for (const open of sources) {
    const opened = await open()
    if (!opened) continue
    setClient(opened.calls)
    return opened
  }
}
