import type { Conversation } from '@/vesk/conversation'
import type { QuoteInfo } from '@/vesk/contents/text'
import { parseLongs, stringifyLongs } from '@/vesk/long'
import type { ConversationInfo, Mention } from '@/vesk/models/conversations'
import { VeskManager } from '@/vesk/VeskManager'
import { getMessageByUid } from './messages'

/** What somebody has typed and not sent. Other clients read the same form, or write the text alone. */
interface Draft {
  content?: string
  mentions?: Mention[]
  quoteInfo?: QuoteInfo
}

const uidKey = 'messageUid'

function parse(draft: string): Draft {
  if (!draft.startsWith('{')) return { content: draft }
  try {
    return parseLongs(draft, uidKey) as Draft
  } catch {
    // Some texts begin with a brace.
    return { content: draft }
  }
}

/** The text of a draft, for the conversation list. */
export const getDraftText = ({ draft }: Pick<ConversationInfo, 'draft'>) => parse(draft || '').content ?? ''

export const draftUtil = {
  setConversationDraft(
    conversation: Conversation,
    text: string,
    quoteInfo?: QuoteInfo | null,
    mentions?: Mention[],
  ) {
    // A page that closes with the sign-out is too late.
    if (!VeskManager.getUserId()) return
    const draft = { content: text, mentions, quoteInfo: quoteInfo ?? undefined }
    VeskManager.setConversationDraft(conversation, text || quoteInfo ? stringifyLongs(draft, uidKey) : '')
  },

  getConversationDraftEx(info?: ConversationInfo | null) {
    const { content = '', quoteInfo, mentions } = parse(info?.draft || '')
    const quoted = quoteInfo?.messageUid && getMessageByUid(quoteInfo.messageUid)
    return { text: content, quotedMessage: quoted || null, mentions }
  },

  getConversationDraft: (conversation: Conversation) =>
    draftUtil.getConversationDraftEx(VeskManager.getConversationInfo(conversation)),
}
