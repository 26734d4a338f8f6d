/*
 * Describes the messages that carry a file: sounds, images, videos, plain files and stickers. Each
 * class hands its message type, media type and file or remote path to the common base, and adds
 * what is particular to it. `encode` lays these extras over the base payload, and `decode` lets
 * the base read first and then takes them from the same places. Those places differ by class:
 * `content`, `binaryContent` or `searchableContent`. `digest` gives the short text that stands for
 * the message.
 */
import { MessageContentMediaType, MessageContentType } from '../codes'
import { fromBinary, toBinary } from './binary'
import { MediaMessageContent, type PickedFile } from './MediaMessageContent'
import type { MessagePayload } from './MessageContent'

// Files of all kinds. Thumbnails are base64, without the head of a "data:" address.

export class SoundMessageContent extends MediaMessageContent {
  constructor(
    fileOrLocalPath?: PickedFile | string,
    remotePath?: string,
    /** In whole seconds. */
    public duration?: number,
  ) {
    super(MessageContentType.Voice, MessageContentMediaType.Voice, fileOrLocalPath, remotePath)
  }

  override digest() {
    return '[语音]'
  }

  override encode(): MessagePayload {
    // A duration of 5 travels as {"duration":5}. An unset one is dropped by `JSON.stringify`,
    // which leaves {}, and `decode` reads that as undefined again.
    return { ...super.encode(), content: JSON.stringify({ duration: this.duration }) }
  }

  override decode(payload: MessagePayload) {
    super.decode(payload)
    this.duration = (JSON.parse(payload.content!) as { duration?: number }).duration
  }
}

export class ImageMessageContent extends MediaMessageContent {
  constructor(
    fileOrLocalPath?: PickedFile | string,
    remotePath?: string,
    public thumbnail?: string,
  ) {
    super(MessageContentType.Image, MessageContentMediaType.Image, fileOrLocalPath, remotePath)
  }

  override digest() {
    return '[图片]'
  }

  override encode(): MessagePayload {
    // The thumbnail is base64 already, so it goes in as it is, without `toBinary`.
    return { ...super.encode(), binaryContent: this.thumbnail }
  }

  override decode(payload: MessagePayload) {
    super.decode(payload)
    this.thumbnail = payload.binaryContent
  }
}

export class VideoMessageContent extends MediaMessageContent {
  constructor(
    fileOrLocalPath?: PickedFile | string,
    remotePath?: string,
    public thumbnail?: string,
    /** In seconds. */
    public duration = 0,
  ) {
    super(MessageContentType.Video, MessageContentMediaType.Video, fileOrLocalPath, remotePath)
  }

  override digest() {
    return '[视频]'
  }

  override encode(): MessagePayload {
    const { thumbnail, duration } = this
    // Some clients read the one, some the other.
    const content = JSON.stringify({ d: duration, duration })
    return { ...super.encode(), binaryContent: thumbnail, content }
  }

  override decode(payload: MessagePayload) {
    super.decode(payload)
    this.thumbnail = payload.binaryContent
    // Without `content` the duration keeps its earlier value, which is 0 on a new object.
    if (!payload.content) return
    const { d, duration } = JSON.parse(payload.content) as { d?: number; duration?: number }
    // "d" wins when both are there. With `??` a zero counts as an answer: { d: 0, duration: 7 }
    // gives 0, { duration: 7 } gives 7.
    this.duration = d ?? duration ?? 0
  }
}

export class FileMessageContent extends MediaMessageContent {
  name = ''
  /** In bytes. */
  size = 0

  constructor(fileOrLocalPath?: PickedFile | string, remotePath?: string, name = '', size = 0) {
    super(MessageContentType.File, MessageContentMediaType.File, fileOrLocalPath, remotePath)
    // A picked file brings its own name and size, and the `name` and `size` arguments are then
    // ignored. They count only beside a `remotePath`.
    if (typeof fileOrLocalPath === 'object' && fileOrLocalPath.name) {
      this.name = fileOrLocalPath.name
      this.size = fileOrLocalPath.size ?? 0
    } else if (remotePath) {
      // Without a name, the last part of the path serves: 'files/a.pdf' gives 'a.pdf'. A path
      // without a slash is taken whole, since `lastIndexOf` returns -1 and the slice starts at 0.
      this.name = name || remotePath.slice(remotePath.lastIndexOf('/') + 1)
      this.size = size
    }
  }

  override digest() {
    return `[文件]${this.name}`
  }

  override encode(): MessagePayload {
    // The name doubles as the searchable text; the size travels as decimal text.
    return { ...super.encode(), searchableContent: this.name, content: String(this.size) }
  }

  override decode(payload: MessagePayload) {
    super.decode(payload)
    // The name decides: without it, neither name nor size is touched.
    if (!payload.searchableContent) return
    this.name = payload.searchableContent
    // A missing or unreadable size becomes 0, because `Number` gives NaN for it.
    this.size = Number(payload.content) || 0
  }
}

export class StickerMessageContent extends MediaMessageContent {
  constructor(
    fileOrLocalPath?: PickedFile | string,
    remotePath?: string,
    public width?: number,
    public height?: number,
  ) {
    super(MessageContentType.Sticker, MessageContentMediaType.Sticker, fileOrLocalPath, remotePath)
  }

  override digest() {
    return '[表情]'
  }

  override encode(): MessagePayload {
    const { width, height } = this
    // The order matters: `mediaType` after the spread replaces what the base payload says, while
    // the object itself keeps the sticker type given to the constructor.
    return {
      ...super.encode(),
      // Stickers travel as files.
      mediaType: MessageContentMediaType.File,
      binaryContent: toBinary({ x: width, y: height }),
    }
  }

  override decode(payload: MessagePayload) {
    super.decode(payload)
    // Dimensions that the sender left out come back as undefined, not as 0.
    const { x, y } = fromBinary<{ x?: number; y?: number }>(payload.binaryContent)
    this.width = x
    this.height = y
  }
}
