import { Clipboard } from '@capacitor/clipboard'

/** Rejects where the phone keeps its clipboard to itself. */
export const writeClipboard = (text: string) => Clipboard.write({ string: text })

/** Copies the picture at an address; clipboards take it as PNG only. */
export async function copyPicture(address: string) {
  const picture = new Image()
  picture.crossOrigin = 'anonymous'
  picture.src = address
  const draw = async () => {
    await picture.decode()
    const canvas = document.createElement('canvas')
    const { naturalWidth: width, naturalHeight: height } = picture
    Object.assign(canvas, { width, height }).getContext('2d')!.drawImage(picture, 0, 0)
    return new Promise<Blob>((resolve, reject) =>
      canvas.toBlob(file => (file ? resolve(file) : reject(new Error('The picture can’t be drawn')))),
    )
  }
  // Handed over at once, since browsers ask for a tap shortly before.
  await navigator.clipboard.write([new ClipboardItem({ 'image/png': draw() })])
}
