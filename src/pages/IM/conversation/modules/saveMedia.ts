import { openFile } from '@/components/media/openFile'
import { savePicture } from '@/platform/album'
import { openLocalDocument } from '@/platform/document'
import { fileToDataUrl } from '@/platform/file'
import { toast } from '@/runtime'
import type { MediaMessageContent } from '@/vesk/contents/MediaMessageContent'
import { FileMessageContent, ImageMessageContent } from '@/vesk/contents/media'
import type { MessageContent } from '@/vesk/contents/MessageContent'

/** Opens a document or video in the phone's viewer, which can keep it. */
export function openMedia(content: MediaMessageContent) {
  const { remotePath, localPath } = content
  const path = remotePath || localPath
  const name = content instanceof FileMessageContent ? content.name : path.split(/[#/]/).at(-1)!
  return openFile(path, name, remotePath ? undefined : openLocalDocument)
}

/** Puts a picture into the phone's album; anything else opens. */
export async function saveMedia(content: MessageContent) {
  if (!(content instanceof ImageMessageContent)) return openMedia(content as MediaMessageContent)
  try {
    await savePicture(await fileToDataUrl(content.address), `chat-${Date.now()}`)
    toast('已保存到相册')
  } catch (error) {
    console.error(error)
    toast('保存失败')
  }
}
