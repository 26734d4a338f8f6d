import { type Drawing, gradient, text } from './drawing'
import { iconBody } from './icons'
import { blue, mix, silver, slate, tint, white } from './palette'

const icon = (body: string, color: string, size: number, x = 0, y = 0) =>
  `<svg x="${x}" y="${y}" width="${size}" height="${size}" viewBox="0 0 24 24" color="${color}">${body}</svg>`

/** A two-tone icon, for titles, rows and counters. */
export const glyph = (name: string, color = blue, size = 24): Drawing => ({
  width: size,
  height: size,
  body: icon(iconBody(name), color, size),
})

/** An outlined icon, for controls and input fields. */
export const line = (name: string, color = slate, size = 24): Drawing => ({
  width: size,
  height: size,
  body: icon(iconBody(name, 'linear'), color, size),
})

/** A filled icon, for tabs. */
export const solid = (name: string, color: string, size = 24): Drawing => ({
  width: size,
  height: size,
  body: icon(iconBody(name, 'bold'), color, size),
})

/** The entry to a feature: a white icon on a rounded square in the family's colour. */
export const tile = (name: string, color: string, size = 48): Drawing => ({
  width: size,
  height: size,
  body:
    `<rect width="${size}" height="${size}" rx="${(size * 15) / 48}" fill="${gradient(mix(color, white, 0.28), color, 'diagonal')}"/>` +
    icon(iconBody(name), white, (size * 29) / 48, (size * 9.5) / 48, (size * 9.5) / 48),
})

/** A step or a state: the icon on a disc of its own pale tint, or on a full one once it is reached. */
export const disc = (name: string, color: string, reached = false): Drawing => ({
  width: 48,
  height: 48,
  body:
    `<circle cx="24" cy="24" r="24" fill="${reached ? gradient(mix(color, white, 0.28), color, 'diagonal') : tint(color)}"/>` +
    icon(iconBody(name), reached ? white : color, 27, 10.5, 10.5),
})

/** A control that lies on a photograph. */
export const overlay = (name: string): Drawing => ({
  width: 48,
  height: 48,
  body:
    `<circle cx="24" cy="24" r="22.5" fill="#182338" fill-opacity=".45" stroke="${white}" stroke-width="2"/>` +
    icon(iconBody(name, 'bold'), white, 24, 12, 12),
})

const strokes = {
  check: 'm7.6 12.4 3 3 5.8-6.2',
  cross: 'm8.6 8.6 6.8 6.8m0-6.8-6.8 6.8',
  plus: 'M12 7.6v8.8M7.6 12h8.8',
  minus: 'M7.6 12h8.8',
  dots: 'M7.6 12h.01M12 12h.01M16.4 12h.01',
  exclamation: 'M12 7v5.4M12 16.6h.01',
  question: 'M9.5 9.6a2.5 2.5 0 1 1 3.7 2.2c-.8.4-1.2.9-1.2 1.7M12 16.8h.01',
  info: 'M12 11.4V17M12 7.5h.01',
  pause: 'M9.8 8.6v6.8M14.2 8.6v6.8',
  clock: 'M12 7.4V12l3 1.8',
}

/** A small sign on a full disc: what was chosen, added, removed, passed or refused. */
export const mark = (sign: keyof typeof strokes, color = blue, size = 24): Drawing => ({
  width: size,
  height: size,
  body: `<svg width="${size}" height="${size}" viewBox="0 0 24 24"><circle cx="12" cy="12" r="10.5" fill="${color}"/>
    <path d="${strokes[sign]}" fill="none" stroke="${white}" stroke-width="2.2" stroke-linecap="round" stroke-linejoin="round"/></svg>`,
})

/** The empty counterpart of a mark, with a dot when it is a radio button that is on. */
export const ring = (color = tint(silver, 0.8), on = false): Drawing => ({
  width: 24,
  height: 24,
  body:
    `<circle cx="12" cy="12" r="${on ? 9.3 : 9.7}" fill="${white}" stroke="${color}" stroke-width="${on ? 2.4 : 1.6}"/>` +
    (on ? `<circle cx="12" cy="12" r="5" fill="${color}"/>` : ''),
})

const stroke = (color: string, path: string) =>
  `<path d="${path}" fill="none" stroke="${color}" stroke-width="2" stroke-linecap="round" stroke-linejoin="round"/>`

/** Chevrons twice as wide as high, which tables and folding cards stack. */
export const chevron = (up: string | undefined, down?: string): Drawing => {
  const upper = up ? stroke(up, 'm3.5 6 4.5-4 4.5 4') : ''
  const lower = down ? stroke(down, 'm3.5 2 4.5 4 4.5-4') : ''
  return up && down
    ? { width: 16, height: 16, body: `${upper}<g transform="translate(0 8)">${lower}</g>` }
    : { width: 16, height: 8, body: upper + lower }
}

/** A word on a pale pill. */
export const tag = (words: string, color: string): Drawing => {
  const width = words.length * 12 + 14
  return {
    width,
    height: 20,
    body:
      `<rect width="${width}" height="20" rx="6" fill="${tint(color)}"/>` +
      text(words, width / 2, 14.3, {
        size: 12,
        color: mix(color, '#182338', 0.12),
        bold: true,
        anchor: 'middle',
      }),
  }
}

/** The impression of a rubber stamp over a finished form. */
export const stamp = (words: string, color: string): Drawing => ({
  width: 88,
  height: 88,
  body: `<g transform="rotate(-18 44 44)" opacity=".8" fill="none" stroke="${color}">
      <circle cx="44" cy="44" r="39" stroke-width="2.4"/><circle cx="44" cy="44" r="33.5" stroke-width="1"/>
      <path d="M17 32.5h54M17 55.5h54" stroke-width="1"/>
      <path d="m44 17.5 1.9 3.9 4.3.6-3.1 3 .7 4.3-3.8-2-3.8 2 .7-4.3-3.1-3 4.3-.6ZM44 60l1.4 2.8 3 .4-2.2 2.1.5 3-2.7-1.4-2.7 1.4.5-3-2.2-2.1 3-.4Z" fill="${color}" stroke="none"/>
      <g stroke="none">${text(words, 44, 49, { size: words.length > 3 ? 13.5 : 15, color, bold: true, anchor: 'middle' })}</g></g>`,
})

/** A round button that floats over a page. */
export const fab = (name: string, color = blue): Drawing => ({
  width: 70,
  height: 70,
  body:
    `<circle cx="35" cy="33" r="27" fill="${gradient(mix(color, white, 0.22), color, 'diagonal')}" filter="url(#shadow)"/>` +
    icon(
      name === 'plus'
        ? `<path d="M12 4.5v15M4.5 12h15" stroke="currentColor" stroke-width="2.4" stroke-linecap="round"/>`
        : iconBody(name),
      white,
      28,
      21,
      19,
    ),
})

/** A sheet of paper with a folded corner that names its file kind. */
export const file = (kind: string, color: string): Drawing => ({
  width: 48,
  height: 48,
  body: `<path d="M13 3h16l11 11v26a5 5 0 0 1-5 5H13a5 5 0 0 1-5-5V8a5 5 0 0 1 5-5Z" fill="${tint(color, 0.16)}"/>
    <path d="M29 3l11 11h-7a4 4 0 0 1-4-4Z" fill="${tint(color, 0.5)}"/>
    <path d="M4 24.500a4 4 0 0 1 4-4h32a4 4 0 0 1 4 4v9a4 4 0 0 1-4 4H8a4 4 0 0 1-4-4Z" fill="${color}"/>
    ${text(kind, 24, 33.2, { size: kind.length > 4 ? 9.5 : 11.5, bold: true, anchor: 'middle' })}`,
})
