import { store } from '@/chat'
import type { ShownMessage } from '@/chat/state'
import { untilAnswered } from '@/chat/untilAnswered'
import { copyText } from '@/common/help'
import { copyPicture } from '@/platform/clipboard'
import { toast } from '@/runtime'
import { MessageContentType as Types } from '@/vesk/codes'
import type { ImageMessageContent } from '@/vesk/contents/media'
import { VeskManager } from '@/vesk/VeskManager'
import { isRecallable } from './isRecallable'
import { saveMedia } from './saveMedia'

export interface MessageAction {
  title: string
  run: () => unknown
}

interface Entry {
  title: string
  suits: (type: number, message: ShownMessage) => boolean
  run: (message: ShownMessage) => unknown
}

const isAmong =
  (...types: number[]) =>
  (type: number) =>
    types.includes(type)

/** Can't be quoted: a line of text would not tell what is meant. */
const isWordless = isAmong(
  Types.VOIP_CONTENT_TYPE_START,
  Types.Voice,
  Types.Video,
  Types.Composite_Message,
  Types.CONFERENCE_CONTENT_TYPE_INVITE,
)

function copy({ messageContent }: ShownMessage) {
  if (messageContent.type !== Types.Image) return copyText(messageContent.digest())
  return copyPicture((messageContent as ImageMessageContent).address).then(
    () => toast('成功复制到粘贴板'),
    () => toast('复制到粘贴板失败'),
  )
}

/** What a long press on a message offers. */
export function useMessageActions(forward: (message: ShownMessage) => void) {
  /** Once more, it would take away what its writer may edit again. */
  const recalling = new Set<bigint>()
  const entries: Entry[] = [
    { title: '复制', suits: isAmong(Types.Text, Types.P_Text, Types.Image), run: copy },
    {
      title: '下载',
      suits: isAmong(Types.Image, Types.File, Types.Video),
      run: ({ messageContent }) => saveMedia(messageContent),
    },
    { title: '删除', suits: () => true, run: ({ messageId }) => store.deleteMessage(messageId) },
    { title: '转发', suits: type => type !== Types.Voice, run: forward },
    {
      title: '撤回',
      suits: (_, message) => isRecallable(message) && !recalling.has(message.messageUid),
      run({ messageUid }) {
        recalling.add(messageUid)
        return untilAnswered('recallMessage', '撤回失败', (...answers) =>
          VeskManager.recallMessage(messageUid, ...answers),
        ).finally(() => recalling.delete(messageUid))
      },
    },
    {
      title: '引用',
      // What the server hasn't got has no number to name it by.
      suits: (type, { messageUid }) => !isWordless(type) && messageUid > 0n,
      run: store.quoteMessage,
    },
    { title: '多选', suits: () => true, run: store.toggleMessageMultiSelection },
  ]

  return (message: ShownMessage): MessageAction[] =>
    entries
      .filter(({ suits }) => suits(message.messageContent.type, message))
      .map(({ title, run }) => ({ title, run: () => run(message) }))
}
