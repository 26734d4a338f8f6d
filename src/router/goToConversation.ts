import { navigateTo } from '@/runtime'
import { navigateHelper, type QueryParams } from './navigateHelper'
import { returnTo } from './returnTo'

/** Shows the chat store's current conversation, on the conversation page that lies open already where there is one. */
export const goToConversation = (query: QueryParams) =>
  returnTo('/pages/IM/conversation/ConversationView', path => navigateTo(navigateHelper.router(path, query)))
