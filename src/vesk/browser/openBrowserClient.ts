import { storage } from '@/platform/storage'
import { settings } from '@/settings'
import type { ChatClient, Failure } from '../client/ChatClient'
import type { OpenedClient } from '../client/client'
import { ErrorCode } from '../codes'
import { BrowserChat } from './BrowserChat'
import { createCalls } from './calls'
import { randomKey } from './Connection'

const phoneKey = 'chatPhoneId'

/** The name under which the chat server knows this browser, whoever uses it. */
function phoneId() {
  const id = storage.get<string>(phoneKey) ?? randomKey()
  storage.set(phoneKey, id, { until: 'uninstall' })
  return id
}

/** What this client can't do fails, and what it doesn't know is empty. */
function answerEmpty(name: string, args: unknown[]) {
  const [, fail] = args.filter(arg => typeof arg === 'function')
  if (fail) queueMicrotask(() => (fail as Failure)(ErrorCode.kEcServerNotImplement))
  return name.startsWith('is') ? false : ''
}

/** Browsers chat through the sandbox's chat server; `host` of `connect` may name another one of its kind. */
export async function openBrowserClient(): Promise<OpenedClient> {
  const chat = await BrowserChat.open(phoneId())
  const calls = createCalls(chat, `${settings.baseUrl}/chat`)
  return {
    calls: new Proxy(calls, {
      get: (_, name: keyof ChatClient & string) =>
        calls[name] ?? ((...args: unknown[]) => answerEmpty(name, args)),
    }) as ChatClient,
    listen: listener => chat.listen(listener),
  }
}
