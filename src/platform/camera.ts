import { platform } from './device'

export type MediaSource = 'camera' | 'album'

export interface MediaRequest {
  /** Both only from the album. */
  kind: 'image' | 'video' | 'both'
  source: MediaSource
  multiple?: boolean
}

interface FileRequest {
  /** Kinds of files as the attribute of an input names them; all when not given. */
  accept?: string
  multiple?: boolean
  /** Opens the camera instead. */
  capture?: boolean
}

/** The file picker of an iPhone offers the camera beside the album. */
export const albumOffersCamera = platform === 'ios'

/** Opens the phone's file picker; no file when the person turns back. It needs a tap that has just happened. */
export function pickFiles({ accept = '', multiple = false, capture = false }: FileRequest) {
  const input = document.createElement('input')
  input.type = 'file'
  input.accept = accept
  input.multiple = multiple
  input.hidden = true
  if (capture) input.setAttribute('capture', 'environment')
  // Safari forgets an input that stands in no document.
  document.body.append(input)
  return new Promise<File[]>(resolve => {
    input.addEventListener('change', () => resolve([...(input.files ?? [])]))
    input.addEventListener('cancel', () => resolve([]))
    input.click()
  }).finally(() => input.remove())
}

/** Opens the camera or the album: both come with the phone's own file picker, also inside the app's web view. */
export const pickMedia = ({ kind, source, multiple }: MediaRequest) =>
  pickFiles({
    // Android opens its camera for exactly the one or the other type.
    accept: kind === 'both' ? 'image/*,video/*' : `${kind}/*`,
    multiple,
    capture: source === 'camera',
  })

/** iPhones can't draw on larger canvases. */
const maxPixels = 4096 * 4096

/** Whether every screen can show a picture; many can't show an iPhone's own format. */
export const isCommonPicture = ({ type }: Blob) => /^image\/(png|jpeg|webp|gif)$/.test(type)

/** Recodes a picture as JPEG; one that can't be read, or gains nothing, comes back as it is. */
export async function compressPicture(file: File, quality: number) {
  // A canvas would keep the first picture of an animation only.
  if (file.type === 'image/gif') return file
  try {
    const picture = await createImageBitmap(file)
    const scale = Math.min(1, Math.sqrt(maxPixels / (picture.width * picture.height)))
    const canvas = document.createElement('canvas')
    canvas.width = Math.floor(picture.width * scale)
    canvas.height = Math.floor(picture.height * scale)
    const context = canvas.getContext('2d')!
    context.fillStyle = '#fff'
    context.fillRect(0, 0, canvas.width, canvas.height)
    context.drawImage(picture, 0, 0, canvas.width, canvas.height)
    picture.close()
    const jpeg = await new Promise<Blob | null>(resolve =>
      canvas.toBlob(resolve, 'image/jpeg', quality / 100),
    )
    if (!jpeg || (jpeg.size >= file.size && isCommonPicture(file))) return file
    return new File([jpeg], file.name.replace(/(\.\w+)?$/, '.jpg'), { type: jpeg.type })
  } catch {
    return file
  }
}

/** The length of a video in seconds; 0 when the phone can't tell. */
export function getVideoDuration(url: string) {
  const video = document.createElement('video')
  return new Promise<number>(resolve => {
    video.addEventListener('loadedmetadata', () =>
      resolve(Number.isFinite(video.duration) ? video.duration : 0),
    )
    video.addEventListener('error', () => resolve(0))
    // A phone that saves power loads no video before it is played.
    setTimeout(resolve, 3000, 0)
    video.preload = 'metadata'
    video.src = url
  })
}
