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
    const canvas = new OffscreenCanvas(picture.naturalWidth, picture.naturalHeight)
    canvas.getContext('2d')!.drawImage(picture, 0, 0)
    return canvas.convertToBlob()
  }
  // Handed over at once, since browsers ask for a tap shortly before.
  await navigator.clipboard.write([new ClipboardItem({ 'image/png': draw() })])
}
