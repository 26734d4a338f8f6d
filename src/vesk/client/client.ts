import type { ChatClient, ClientEvent } from './ChatClient'

/** An open client: its calls, and the way to hear its events. */
export interface OpenedClient {
  calls: ChatClient
  /** `args` hold the event's name and its values. Events and callbacks come in the order in which they were raised. */
  listen(listener: (event: { args: ClientEvent }) => void): void
}

/** The client that this phone chats through. There is one before anything else of the library runs. */
export let client: ChatClient

export function setClient(calls: ChatClient) {
  client = calls
}
