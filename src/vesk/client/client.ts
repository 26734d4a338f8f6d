import type { ChatClient, ClientEvent } from './ChatClient'

/** A client as it was opened: its calls, and the road on which its events come. */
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
