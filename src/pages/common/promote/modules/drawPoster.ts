import { encodeQR } from 'qr'
import { imageHelper } from '@/common/image'
import type { Poster } from './posters'

/* All measures are units of the 750-unit layout. */
const width = 600
const height = 822
const qrSize = 200
const iconSize = 60
const iconBorder = 1
const titleWidth = 480

async function loadPicture(src: string) {
  const picture = new Image()
  picture.src = src
  await picture.decode()
  return picture
}

/** Breaks a text where it gets too wide; what goes beyond the last line ends in an ellipsis. */
function toLines(pen: CanvasRenderingContext2D, text: string, lineCount: number) {
  const lines = ['']
  for (const character of text) {
    if (pen.measureText(lines.at(-1) + character).width <= titleWidth) lines[lines.length - 1] += character
    else if (lines.length < lineCount) lines.push(character)
    else {
      lines[lines.length - 1] = `${lines.at(-1)!.slice(0, -1)}…`
      break
    }
  }
  return lines
}

function drawQrCode(pen: CanvasRenderingContext2D, content: string, icon: HTMLImageElement, top: number) {
  const left = (width - qrSize) / 2
  // The icon covers a tenth of the code.
  const modules = encodeQR(content, 'raw', { ecc: 'quartile', border: 1 })
  const module = qrSize / modules.length
  pen.fillStyle = '#000000'
  pen.beginPath()
  modules.forEach((row, y) =>
    row.forEach((dark, x) => dark && pen.rect(left + x * module, top + y * module, module, module)),
  )
  // One path, since neighbours that are filled one by one show their seams.
  pen.fill()

  const iconLeft = (width - iconSize) / 2
  const iconTop = top + (qrSize - iconSize) / 2
  const framed = iconSize + 2 * iconBorder
  pen.fillStyle = '#ffffff'
  pen.fillRect(iconLeft - iconBorder, iconTop - iconBorder, framed, framed)
  pen.drawImage(icon, iconLeft, iconTop, iconSize, iconSize)
}

/** Draws a poster and answers it as the "data:" address of a picture. */
export async function drawPoster({ label, info, content, promoteMan, icon }: Poster) {
  const [background, iconPicture] = await Promise.all([
    loadPicture(imageHelper.promoteBackImg),
    loadPicture(icon),
  ])
  const canvas = document.createElement('canvas')
  const scale = background.naturalWidth / width
  canvas.width = width * scale
  canvas.height = height * scale
  const pen = canvas.getContext('2d')!
  pen.scale(scale, scale)
  pen.drawImage(background, 0, 0, width, height)
  pen.textAlign = 'center'
  pen.textBaseline = 'middle'

  /** Writes a text, with its first line's top edge at `top`, and answers the bottom edge. */
  function write(
    text: string,
    top: number,
    { color, size, weight = 500, lineHeight = size, lineCount = 1 }: TextStyle,
  ) {
    pen.fillStyle = color
    pen.font = `${weight} ${size}px ${getComputedStyle(document.body).fontFamily}`
    const lines = toLines(pen, text, lineCount)
    lines.forEach((line, index) => pen.fillText(line, width / 2, top + (index + 0.5) * lineHeight))
    return top + lines.length * lineHeight
  }

  const title = write(label, 280, { color: '#4e8ffb', size: 36, lineHeight: 50, lineCount: 2 })
  const subtitle = write('二维码邀请', title + 60, { color: '#4e8ffb', size: 28 })
  const qrTop = subtitle + 20
  drawQrCode(pen, content, iconPicture, qrTop)
  const infoLine = write(info, qrTop + qrSize + 20, { color: '#333333', size: 28 })
  write(`推广人: ${promoteMan}`, infoLine + 40, { color: '#666666', size: 24, weight: 400 })
  return canvas.toDataURL('image/png')
}

interface TextStyle {
  color: string
  size: number
  weight?: number
  lineHeight?: number
  lineCount?: number
}
