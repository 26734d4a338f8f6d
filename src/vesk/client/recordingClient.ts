import type { ChatClient, ClientEvent, ClientEvents } from './ChatClient'
import { type OpenedClient, setClient } from './client'

/**
 * A client for tests. It notes every call and answers what `answers` says, else an empty text, which is what a client
 * says that knows nothing.
 */
export function useRecordingClient(answers: Partial<ChatClient> = {}) {
  const calls: [name: string, ...args: unknown[]][] = []
  const listeners: Parameters<OpenedClient['listen']>[0][] = []
  const call = (name: string, args: unknown[]) => {
    calls.push([name, ...args])
    const answer = answers[name as keyof ChatClient] as ((...args: unknown[]) => unknown) | undefined
    return answer ? answer(...args) : ''
  }
  const client = new Proxy({} as ChatClient, {
    get:
      (_, name: string) =>
      (...args: unknown[]) =>
        call(name, args),
  })
  setClient(client)
  return {
    /** What was called, in order. */
    calls,
    /** May be changed at any time. */
    answers,
    /** To hand on where a test opens a client itself. */
    opened: { calls: client, listen: listener => void listeners.push(listener) } satisfies OpenedClient,
    raise<Name extends keyof ClientEvents>(name: Name, ...values: ClientEvents[Name]) {
      for (const listener of listeners) listener({ args: [name, ...values] as unknown as ClientEvent })
    },
  }
}
