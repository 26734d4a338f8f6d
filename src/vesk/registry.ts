import { MessageContentType, PersistFlag } from './codes'
import type { MessageContent } from './contents/MessageContent'
import { UnknownMessageContent, UnsupportMessageContent } from './contents/unknown'

/** Built without arguments, and then decoded. */
export type ContentClass = new () => MessageContent

interface ContentRow {
  name: string
  /** One of `PersistFlag`. */
  flag: number
  /** One of `MessageContentType`. */
  type: number
  contentClazz?: ContentClass
}

const rows: ContentRow[] = []
const rowOf = (type: number) => rows.find(row => row.type === type)

/**
 * Which class reads a type of content, and whether its messages are kept and counted. `contentTable.ts` fills it, for the
 * classes themselves ask here for others.
 */
export const MessageConfig = {
  MessageContents: rows,

  registerMessageContent(name: string, flag: number, type: number, contentClazz?: ContentClass) {
    rows.push({ name, flag, type, contentClazz })
  },

  getMessageContentClazz(type: number): ContentClass {
    const row = rowOf(type)
    if (row) return row.contentClazz ?? UnsupportMessageContent
    console.warn(`message type ${type} is unknown`)
    return UnknownMessageContent
  },

  /** A later registration of the same type wins here, and nowhere else. */
  getMessageContentFlag: (type: number) =>
    rows.findLast(row => row.type === type)?.flag ?? PersistFlag.No_Persist,

  /** −1 for a type that isn't registered. */
  getMessageContentPersitFlag: (type: number) => rowOf(type)?.flag ?? -1,

  getMessageContentType: (content: MessageContent) =>
    rows.find(({ contentClazz }) => contentClazz && content instanceof contentClazz)?.type ??
    MessageContentType.Unknown,
}
