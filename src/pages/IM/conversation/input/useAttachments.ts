import { store } from '@/chat'
import { pickFilledMedia } from '@/common/help'
import { explainCamera } from '@/components/media/chooseMedia'
import { compressPicture, getVideoDuration } from '@/platform/camera'
import { toLocalPath } from '@/platform/localPath'
import { showActionSheet, showLoading, toast } from '@/runtime'
import type { Conversation } from '@/vesk/conversation'
import { untilDeparture } from '@/vesk/operations/helpers'
import { VeskManager } from '@/vesk/VeskManager'

/** 1 to 100. A photo of a machine stays readable and gets out of a hall with bad reception. */
const quality = 30

/** Some albums give files without a name. */
const extensionOf = ({ name, type }: File) => /\.\w+$/.exec(name)?.[0] ?? `.${type.split('/')[1]}`

/** Makes a picture or video ready to be sent: its path, and the seconds of a video. */
async function prepare(file: File): Promise<[path: string, duration?: number]> {
  if (file.type.startsWith('image/')) {
    const picture = await compressPicture(file, quality)
    return [await toLocalPath(picture, extensionOf(picture))]
  }
  const address = URL.createObjectURL(file)
  const duration = await getVideoDuration(address)
  URL.revokeObjectURL(address)
  return [await toLocalPath(file, extensionOf(file)), Math.round(duration)]
}

/** Each picks something and sends it to the conversation, also when the person has left that meanwhile. */
export function useAttachments(conversation: Conversation) {
  const send = untilDeparture(store.sendFile)

  async function sendAll(files: File[]) {
    if (!files.length) return
    const hideLoading = showLoading('压缩中...')
    try {
      // One after the other: several photos at once are more than the memory of a small phone holds.
      for (const file of files) send(conversation, ...(await prepare(file)))
    } catch (error) {
      console.error(error)
      toast('文件读取失败')
    } finally {
      hideLoading()
    }
  }

  return {
    chooseImage: async () =>
      sendAll(await pickFilledMedia({ kind: 'both', source: 'album', multiple: true })),

    async chooseVideo() {
      const kind = (['image', 'video'] as const)[await showActionSheet({ items: ['拍照', '录像'] })]
      if (!kind) return
      const files = await pickFilledMedia({ kind, source: 'camera' })
      if (!files.length) explainCamera('camera')
      await sendAll(files)
    },

    chooseFile: () =>
      VeskManager.chooseFile('all', file =>
        send(conversation, { ...file, path: file.path.replace(/^file:\/\//, '') }),
      ),
  }
}
