import { imageHelper } from '@/common/image'
import { text } from '@/common/text'
import { addBackLayer, toast } from '@/runtime'

interface Preview {
  imageList?: string[]
  /** Index of the picture to start with. */
  current?: number
}

/** Shows pictures over the whole screen. */
export async function previewImg({ imageList = [], current = 0 }: Preview = {}) {
  if (!imageList.length) return toast(text.previewImgError)
  const [{ showImagePreview }] = await Promise.all([
    import('vant/es/image-preview'),
    import('vant/es/image-preview/style'),
  ])
  const preview = showImagePreview({
    images: imageList,
    startPosition: current,
    // A mouse can't tap the picture away.
    closeable: true,
    onClose: () => removeLayer(),
  })
  const removeLayer = addBackLayer(() => preview?.close())
}

const popupIcons: Record<string, string> = {
  success: imageHelper.successIcon,
  warn: imageHelper.exclamationIcon,
  question: imageHelper.questionIcon,
}

export const popupIconUrl = (kind: string = text.success) => popupIcons[kind]

const resultIcons: Record<number, string> = { 0: imageHelper.successIcon, 1: imageHelper.failIcon }

/** The icon of a task item by its result. */
export const executeStatusIcon = (result?: number | string | null) =>
  resultIcons[result as number] ?? imageHelper.runningIcon
