import { bus } from '@/common/bus'
import { getVideoDuration, pickMedia, type MediaSource } from '@/platform/camera'
import { toast } from '@/runtime'

export interface ChosenVideo {
  /** Local address of the file. */
  tempFilePath: string
  name: string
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
  const [file] = await pickMedia({ kind: 'video', source })
  if (!file) return undefined
  const tempFilePath = URL.createObjectURL(file)
  // The phone's camera knows no limit, and who keeps it by hand stops a moment late.
  if ((await getVideoDuration(tempFilePath)) > maxDuration + 1) {
    URL.revokeObjectURL(tempFilePath)
    toast(`视频最长${maxDuration}秒，请重新选择`)
    return undefined
  }
  return { tempFilePath, name: file.name }
}

/** Silences every voice note that is playing. */
export const stopVoicePlay = () => bus.emit('stopVoice', undefined)
