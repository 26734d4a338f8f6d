import { bus } from '@/common/bus'
import { getVideoDuration, pickMedia, type MediaRequest, type MediaSource } from '@/platform/camera'
import { toast } from '@/runtime'

/** Opens the camera or the album. A phone without room leaves empty files, which are of no use to anybody. */
export async function pickFilledMedia(request: MediaRequest) {
  const files = await pickMedia(request)
  const filled = files.filter(({ size }) => size)
  if (filled.length < files.length) toast('文件没有内容，请检查手机存储空间后重试')
  return filled
}

export interface ChosenVideo {
  /** Local address of the file. */
  tempFilePath: string
  name: string
  /** Why the video can't be taken, as soon as it has been read: some phones need seconds. Nothing when it can. */
  fault: Promise<string | undefined>
}

interface VideoRequest {
  source?: MediaSource
  /** Longest video in seconds. */
  maxDuration?: number
}

/** Records a video or takes one from the album; nothing when the person turns back. */
export async function chooseVideo({ source = 'camera', maxDuration = 10 }: VideoRequest = {}): Promise<
  ChosenVideo | undefined
> {
  const [file] = await pickFilledMedia({ kind: 'video', source })
  if (!file) return undefined
  const tempFilePath = URL.createObjectURL(file)
  // The phone's camera knows no limit, and who keeps it by hand stops a moment late.
  const fault = getVideoDuration(tempFilePath).then(seconds =>
    seconds > maxDuration + 1 ? `视频最长${maxDuration}秒，请重新选择` : undefined,
  )
  return { tempFilePath, name: file.name, fault }
}

/** Silences every voice note that is playing. */
export const stopVoicePlay = () => bus.emit('stopVoice', undefined)
