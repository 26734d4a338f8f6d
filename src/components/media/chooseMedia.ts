import { pickFilledMedia } from '@/common/help'
import * as service from '@/common/service'
import { isNative } from '@/platform/device'
import { albumOffersCamera, compressPicture, isCommonPicture, type MediaSource } from '@/platform/camera'
import { showActionSheet, showLoading, toast } from '@/runtime'

/** Asks for camera or album where both are allowed; nothing when the person turns back. */
export async function chooseSource(sourceType: readonly MediaSource[]): Promise<MediaSource | undefined> {
  if (sourceType.length < 2) return sourceType[0]
  if (albumOffersCamera) return 'album'
  return (['camera', 'album'] as const)[await showActionSheet({ items: ['拍摄', '从手机相册选择'] })]
}

/** A camera that gave nothing may lack its permission, which the person should hear of. */
export function explainCamera(source: MediaSource) {
  if (isNative && source === 'camera') void service.judgetPermission('camera', '相机')
}

interface PictureRequest {
  sourceType: readonly MediaSource[]
  /** Most pictures taken at once. */
  count: number
  /** 1 to 100. */
  quality: number
}

/** Takes pictures with the camera or from the album and makes them small enough to send. */
export async function choosePictures({ sourceType, count, quality }: PictureRequest) {
  const source = await chooseSource(sourceType)
  if (!source) return []
  const picked = await pickFilledMedia({ kind: 'image', source, multiple: source === 'album' && count > 1 })
  if (!picked.length) explainCamera(source)
  if (picked.length > count) toast(`本次最多选择${count}张图片`)

  const pictures: File[] = []
  const hideLoading = showLoading('压缩中...')
  // One after the other: several photos at once are more than the memory of a small phone holds.
  for (const file of picked.slice(0, count)) pictures.push(await compressPicture(file, quality))
  hideLoading()
  const usable = pictures.filter(isCommonPicture)
  if (usable.length < pictures.length) toast('请选择png、jpg、webp或gif格式的图片')
  return usable
}
