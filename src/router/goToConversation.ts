import { getPages, navigateBack, navigateTo } from '@/runtime'
import { navigateHelper, type QueryParams } from './navigateHelper'

const path = '/pages/IM/conversation/ConversationView'

/** Shows the chat store's current conversation, on the conversation page that lies open already where there is one. */
export function goToConversation(query: QueryParams) {
  const pages = getPages()
  const index = pages.findLastIndex(page => page.path === path)
  if (index >= 0) navigateBack(pages.length - 1 - index)
  else navigateTo(navigateHelper.router(path, query))
}
