import { ErrorCode } from '@/vesk/codes'
import type { Message } from '@/vesk/Message'
import { untilDeparture } from '@/vesk/operations/helpers'
import { VeskManager } from '@/vesk/VeskManager'
import { _loadDefaultConversationList, isOpen } from './conversations'
import { _isDisplayMessage, _onloadConversationMessages, loadingPause } from './messages'
import { state } from './state'

/**
 * Shows older messages of the open conversation: from the phone, and when it has no more, from the server. Ends in one of
 * the callbacks, unless the user has left the conversation meanwhile. `noMore` gets an error code where the server can't
 * be reached, so that trying again makes sense.
 */
export function loadConversationHistoryMessages(loaded: () => void, noMore: (errorCode?: number) => void) {
  const {
    currentConversationInfo: info,
    currentConversationOldestMessageId: oldestId,
    currentConversationOldestMessageUid: oldestUid,
  } = state.conversation
  if (!info) return
  const { conversation } = info
  const ifOpen =
    <T extends unknown[]>(answer: (...values: T) => void) =>
    (...values: T) => {
      if (isOpen(conversation)) answer(...values)
    }
  const stored = oldestId ? VeskManager.getMessages(conversation, oldestId) : []
  if (stored.length) {
    const hasNew = _onloadConversationMessages(conversation, stored)
    setTimeout(untilDeparture(ifOpen(hasNew ? loaded : () => noMore())), loadingPause)
    return
  }
  const show = (messages: Message[]) => {
    // The list was read anew meanwhile, as for somebody who has come back: these would leave a gap behind them.
    if (state.conversation.currentConversationOldestMessageUid !== oldestUid) return loaded()
    // What the client has fetched and doesn't keep can't be shown: asking on would run through the whole history.
    if (!messages.some(_isDisplayMessage)) return noMore()
    _onloadConversationMessages(conversation, messages)
    _loadDefaultConversationList()
    loaded()
  }
  /** A group tells no more to those who have left it. */
  const fail = (errorCode: number) =>
    noMore(errorCode === ErrorCode.kEcServerNotInGroup ? undefined : errorCode)
  VeskManager.loadRemoteConversationMessages(conversation, [], oldestUid, 20, ifOpen(show), ifOpen(fail))
}
