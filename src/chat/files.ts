import { uploadForm } from '@/platform/uploader'
import { toast } from '@/runtime'
import { MessageContentMediaType, MessageContentType } from '@/vesk/codes'
import type { CompositeMessageContent } from '@/vesk/contents/CompositeMessageContent'
import { FileMessageContent, ImageMessageContent, VideoMessageContent } from '@/vesk/contents/media'
import type { PickedFile } from '@/vesk/contents/MediaMessageContent'
import type { Conversation } from '@/vesk/conversation'
import { eq, type Long } from '@/vesk/long'
import { Message } from '@/vesk/Message'
import { VeskManager } from '@/vesk/VeskManager'
import { describeFile, extensionOf, getMediaType } from './display'
import { type BigUpload, type PreviewItem, state } from './state'

const { conversation, misc } = state

// Sending

/** What a file is sent as. A document is known by its name: where none is given, by the end of its path. */
function toContent(file: PickedFile | string, duration: number) {
  const picked: PickedFile = typeof file === 'string' ? { path: file } : file
  const { path = '', name } = picked
  switch (getMediaType(extensionOf(path))) {
    case 'pic':
      return new ImageMessageContent(file)
    case 'video':
      return new VideoMessageContent(file, undefined, '', duration)
    case 'doc':
      return new FileMessageContent({ ...picked, name: name || path.split(/[#/]/).at(-1) })
  }
}

/** Sends a file of the phone; `duration` is that of a video, in seconds. Answers false for one that can't be sent. */
export function sendFile(where: Conversation, file: PickedFile | string, duration = 0) {
  const content = toContent(file, duration)
  if (!content) {
    toast('暂不支持发送该类型的文件')
    return false
  }
  VeskManager.sendMessage(new Message(where, content))
  return true
}

// Large files, which the app uploads itself

const running = new Map<string, AbortController>()

function follow(remoteUrl: string, change: Partial<BigUpload>) {
  misc.uploadBigFiles = misc.uploadBigFiles.map(upload =>
    upload.remoteUrl === remoteUrl ? { ...upload, ...change } : upload,
  )
}

type UploadAnswers = [
  progress?: (loaded: number, total: number) => void,
  success?: (fileName: string, remoteUrl: string) => void,
  fail?: (error: unknown) => void,
]

/** The address, and what goes with the file; the server has two ways to take it. */
function toRequest(uploadUrl: string, serverType: number, file: File) {
  if (serverType !== 1) return { url: uploadUrl, headers: { 'content-type': 'application/octet-stream' } }
  const [url = '', token = '', key = ''] = uploadUrl.split('?')
  const headers = { 'content-disposition': `attachment; filename="${encodeURI(file.name)}"` }
  return { url, fields: { key, token }, headers }
}

export function uploadBigFile(file: File, mediaType: number, ...[progress, success, fail]: UploadAnswers) {
  const { name, size } = file
  async function upload(uploadUrl: string, remoteUrl: string, _backupUrl: string, serverType: number) {
    const controller = new AbortController()
    const { signal } = controller
    running.set(remoteUrl, controller)
    const entry: BigUpload = { remoteUrl, name, size, status: 1, progress: 0, ...describeFile(file) }
    misc.uploadBigFiles = [...misc.uploadBigFiles, entry]
    const onProgress = (share: number) => {
      follow(remoteUrl, { progress: Math.ceil(share * 100) })
      progress?.(Math.round(share * size), size)
    }
    try {
      const status = await uploadForm({
        ...toRequest(uploadUrl, serverType, file),
        file,
        onProgress,
        signal,
      })
      signal.throwIfAborted()
      if (status !== 200) throw -1
      follow(remoteUrl, { progress: 100, status: 2 })
      success?.(name, remoteUrl)
    } catch (error) {
      console.error('upload file error', error)
      follow(remoteUrl, { status: 3 })
      fail?.(error)
    } finally {
      running.delete(remoteUrl)
    }
  }
  VeskManager.getUploadMediaUrl(
    name,
    mediaType,
    'application/octet-stream',
    (...urls) => void upload(...urls),
    code => {
      console.error('getUploadMediaUrl e', code)
      fail?.(code)
    },
  )
}

export const cancelUploadBigFile = (remoteUrl: string) => running.get(remoteUrl)?.abort()

export function cancelUploads() {
  for (const controller of running.values()) controller.abort()
}

/** Uploads a file past the chat client, and then tells the conversation where it lies. */
export const sendBigFile = (where: Conversation, file: File) =>
  uploadBigFile(file, MessageContentMediaType.File, undefined, (name, remoteUrl) =>
    VeskManager.sendConversationMessage(where, new FileMessageContent(undefined, remoteUrl, name, file.size)),
  )

// Pictures and videos at full size

const isMedia = ({ messageContent: { type } }: Message) =>
  type === MessageContentType.Image || type === MessageContentType.Video

const toDataUrl = (thumbnail?: string) => (thumbnail ? `data:image/png;base64,${thumbnail}` : undefined)

function toPreview({ messageContent }: Message): PreviewItem {
  const { address, thumbnail } = messageContent as ImageMessageContent
  const isVideo = messageContent.type === MessageContentType.Video
  return { src: address, thumb: toDataUrl(thumbnail), isVideo, autoplay: true }
}

export function previewMedias(items: PreviewItem[], index: number) {
  conversation.previewMediaItems = items
  conversation.previewMediaIndex = index
}

export const previewMedia = (src: string, thumbUrl?: string, thumbnail?: string, autoplay = true) =>
  previewMedias([{ src, thumb: thumbUrl || toDataUrl(thumbnail), autoplay }], 0)

const previewAmong = (messages: Message[], isFirst: (message: Message) => boolean) => {
  const media = messages.filter(isMedia)
  previewMedias(media.map(toPreview), Math.max(media.findIndex(isFirst), 0))
}

/** Shows a picture or video; `continuous` adds all others of the open conversation. */
export const previewMessage = (message: Message, continuous: boolean) =>
  continuous
    ? previewAmong(
        conversation.currentConversationMessageList,
        ({ messageId }) => messageId === message.messageId,
      )
    : previewMedias([toPreview(message)], 0)

/** The same for a chat history: it begins with the message of that uid. */
export const previewCompositeMessage = ({ messageContent }: Message, messageUid: Long) =>
  previewAmong((messageContent as CompositeMessageContent).messages, message =>
    eq(message.messageUid, messageUid),
  )
