import { openFile } from '@/components/media/openFile'
import { savePicture } from '@/platform/album'
import { fileToDataUrl } from '@/platform/file'
import { toast } from '@/runtime'
import type { MediaMessageContent } from '@/vesk/contents/MediaMessageContent'
import { FileMessageContent, ImageMessageContent } from '@/vesk/contents/media'
import type { MessageContent } from '@/vesk/contents/MessageContent'

/** Puts a picture into the phone's album; anything else opens in the phone's viewer, which can keep it. */
export async function saveMedia(content: MessageContent) {
  const { remotePath, localPath } = content as MediaMessageContent
  const address = remotePath || localPath
  if (!(content instanceof ImageMessageContent)) {
    const name = content instanceof FileMessageContent ? content.name : address.split('/').at(-1)!
    return openFile(address, name)
  }
  try {
    await savePicture(await fileToDataUrl(address), `chat-${Date.now()}`)
    toast('已保存到相册')
  } catch (error) {
    console.error(error)
    toast('保存失败')
  }
}
