import { nextTick } from 'vue'
import { failureText } from '@/common/api/http'
import { imageHelper } from '@/common/image'
import { text } from '@/common/text'
import { addScreenLayer, ignoreTaps, loadPart, markPage, showWork, toast } from '@/runtime'

/** A picture or video to be shown, with whatever else its record holds. */
export interface Media {
  url: string
  isVideo: boolean
}

function toMedium(file: unknown): Media | undefined {
  const record = (typeof file === 'string' ? { url: file } : (file ?? {})) as Record<string, unknown>
  const { viewPath, archivePath, type, isVideo } = record
  const url = viewPath || record.url || archivePath
  // Records without a picture say "-".
  if (typeof url !== 'string' || !url || url === '-') return undefined
  return { ...record, url, isVideo: isVideo === true || type === 'video' || Number(type) === 1 }
}

/** The pictures and videos of a field, whatever the backend has put there: a list, one address, one file, nothing. */
export const toMedia = (value: unknown): Media[] =>
  (Array.isArray(value) ? value : [value]).flatMap(file => toMedium(file) ?? [])

interface Preview {
  /** Addresses, or whatever else `toMedia` reads. */
  imageList?: unknown
  /** Index of the picture to start with. */
  current?: number
}

/** Shows pictures over the whole screen. */
export async function previewImg({ imageList, current = 0 }: Preview = {}) {
  const images = toMedia(imageList).map(({ url }) => url)
  if (!images.length) return toast(text.previewImgError)
  // The file that shows them may have to come first.
  ignoreTaps()
  const isHere = markPage()
  const load = () => Promise.all([import('vant/es/image-preview'), import('vant/es/image-preview/style')])
  const viewer = await showWork(() => loadPart(load)).catch(() => toast(failureText))
  if (!viewer || !isHere()) return
  const [{ showImagePreview }] = viewer
  const preview = showImagePreview({
    images,
    startPosition: current,
    // A mouse can't tap the picture away.
    closeable: true,
    onClose: () => removeLayer(),
  })
  const removeLayer = addScreenLayer(() => preview?.close())
  await nextTick()
  const cross = document.querySelector('.van-image-preview__close-icon')
  // Vant draws a mere picture, which no key reaches and no screen reader names.
  cross?.setAttribute('tabindex', '0')
  cross?.setAttribute('aria-label', '关闭')
  const dialog = cross?.closest<HTMLElement>('[role=dialog]')
  dialog?.setAttribute('aria-label', '图片')
  dialog?.focus()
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
