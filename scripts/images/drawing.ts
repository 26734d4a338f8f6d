/*
 * Builds SVG pictures out of strings. A drawing is a size and a body of markup; helpers make text,
 * fills and nested drawings for that body, and `toSvg` wraps it into a whole document. Gradients
 * are not registered anywhere: their ids spell out direction and colours, and `toSvg` reads them
 * back from the finished body to write the definitions.
 */
import { blue, mix, white } from './palette'

/** A picture in layout pixels of a 375 pixel wide screen. */
export interface Drawing {
  width: number
  height: number
  body: string
}

/**
 * The start and end of each gradient as x1, y1, x2, y2, in fractions of the filled shape.
 */
const directions = { down: [0, 0, 0, 1], across: [0, 0, 1, 0], diagonal: [0, 0, 1, 1] }

/** A fill that runs from one colour to another; colours may end in two digits of opacity. */
export function gradient(from: string, to: string, direction: keyof typeof directions = 'down') {
  // `#f6f9ff` to `#d5e1ff` gives `url(#down-f6f9ff-d5e1ff)`. Colours must be hexadecimal, as
  // `definitions` splits this id at its dashes.
  return `url(#${direction}-${from.slice(1)}-${to.slice(1)})`
}

/**
 * Takes the colour without its `#`: `ffffff80` is white at 128/255, about half opacity, and six
 * digits alone are opaque.
 */
const stop = (offset: number, color: string) =>
  `<stop offset="${offset}" stop-color="#${color.slice(0, 6)}" stop-opacity="${parseInt(color.slice(6) || 'ff', 16) / 255}"/>`

const shadow = `<filter id="shadow" x="-30%" y="-30%" width="160%" height="170%"><feDropShadow dx="0" dy="3" stdDeviation="4" flood-color="${mix(blue, '#182338', 0.45)}" flood-opacity=".16"/></filter>`

function definitions(body: string) {
  // The set defines a gradient once however often it is used. Nested drawings are covered too,
  // since their markup is part of the body.
  const used = new Set(body.match(/(?<=url\(#)(down|across|diagonal)-\w+-\w+/g))
  const gradients = [...used].map(id => {
    const [direction, from, to] = id.split('-') as [keyof typeof directions, string, string]
    const [x1, y1, x2, y2] = directions[direction]
    return `<linearGradient id="${id}" x1="${x1}" y1="${y1}" x2="${x2}" y2="${y2}">${stop(0, from)}${stop(1, to)}</linearGradient>`
  })
  return `<defs>${gradients.join('')}${body.includes('url(#shadow)') ? shadow : ''}</defs>`
}

export const toSvg = ({ width, height, body }: Drawing) =>
  `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}">${definitions(body)}${body}</svg>`

/** Puts a drawing into another one, scaled to the given width. */
export function place({ width, body }: Drawing, x: number, y: number, asWide = width) {
  // The height follows the width: a drawing 160 wide placed at 80 is halved both ways.
  return `<g transform="translate(${x} ${y}) scale(${asWide / width})">${body}</g>`
}

interface TextStyle {
  size: number
  color?: string
  bold?: boolean
  anchor?: 'start' | 'middle' | 'end'
}

export function text(
  words: string,
  x: number,
  y: number,
  { size, color = white, bold, anchor = 'start' }: TextStyle,
) {
  return `<text x="${x}" y="${y}" font-family="Noto Sans CJK SC" font-size="${size}" font-weight="${bold ? 700 : 400}" text-anchor="${anchor}" fill="${color}">${words}</text>`
}
