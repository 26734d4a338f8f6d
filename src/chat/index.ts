import * as contacts from './contacts'
import * as conversations from './conversations'
import * as display from './display'
import { draftUtil } from './drafts'
import { init } from './events'
import * as files from './files'
import * as forwarding from './forwarding'
import * as history from './history'
import * as localSettings from './localSettings'
import * as messages from './messages'
import * as search from './search'
import { state } from './state'
import { getSummary } from './summary'

/**
 * What the chat's screens show, and what people do there. `openChat` of src/session/chat.ts gives it.
 *
 * Most of `contacts`, `search` and `localSettings` has no screen: here people find each other by the orders that they
 * share. It works all the same, friend requests and favourites included, and a screen for it needs nothing else.
 */
export const store = {
  state,
  init,
  ...conversations,
  ...messages,
  ...history,
  ...files,
  ...forwarding,
  ...contacts,
  ...search,
  ...localSettings,
  ...display,
  draftUtil,
  getSummary,
}
