/*
 * Draws a flat picture for a category of spare parts by pasting SVG text together. The shape
 * helpers and the local ring builder each return one element as a string, the table joins them per
 * category, and spareDrawing wraps the result in a 200 by 200 canvas with a pale background. Later
 * elements paint over earlier ones, so the order of the pieces is the order of the layers.
 */
import { accent, box, disc, signal } from './svgShapes'

/* Pictures of spare parts, by the category at the top of the tree. */

const steel = '#a9b8d2'
const light = '#dbe4f3'
const dark = '#46557a'

/**
 * The stroke straddles the radius: ring(64, 14) covers 57 to 71 from the centre, ring(45, 24)
 * covers 33 to 57, so the two bands of the bearing meet without a gap.
 */
const ring = (radius: number, width: number, color: string) =>
  `<circle cx="100" cy="100" r="${radius}" fill="none" stroke="${color}" stroke-width="${width}"/>`

/**
 * Ten balls, 36 degrees (π/5) apart, on the middle line of the bearing's light band. Index 0 lies
 * at 145,100.
 */
const balls = Array.from({ length: 10 }, (_, index) => {
  const angle = (index * Math.PI) / 5
  return disc(100 + 45 * Math.cos(angle), 100 + 45 * Math.sin(angle), 9, '#fff')
}).join('')

/**
 * A key has to equal the category's name exactly, because spareDrawing looks it up as it stands.
 */
const spares: Record<string, string> = {
  轴承: ring(64, 14, steel) + ring(45, 24, light) + balls + ring(27, 12, dark),
  同步带: `<rect x="34" y="58" width="132" height="84" rx="42" fill="none" stroke="${dark}" stroke-width="14"/><rect x="44" y="68" width="112" height="64" rx="32" fill="none" stroke="${steel}" stroke-width="8" stroke-dasharray="7 6"/>`,
  气动元件:
    box(40, 76, 96, 50, steel, 6) +
    box(32, 68, 14, 66, dark, 3) +
    box(130, 68, 14, 66, dark, 3) +
    box(144, 95, 34, 12, light, 2) +
    disc(62, 70, 7, accent) +
    disc(112, 70, 7, accent),
  传感器:
    box(40, 84, 74, 32, steel, 4) +
    box(112, 80, 26, 40, signal, 5) +
    `<path d="M40 100q-24 0-24 36" fill="none" stroke="${dark}" stroke-width="7"/>`,
  传动件:
    box(20, 92, 160, 16, light, 3) +
    `<path d="M30 92l10 16M50 92l10 16M70 92l10 16M120 92l10 16M140 92l10 16M160 92l10 16" stroke="${steel}" stroke-width="4"/>` +
    box(82, 72, 40, 56, dark, 6),
  电气元件:
    box(56, 40, 88, 120, light, 8) +
    box(56, 40, 88, 26, dark, 8) +
    box(70, 80, 60, 34, accent, 4) +
    [74, 90, 106, 122].map(x => disc(x + 2, 136, 5, signal)).join(''),
  液压与润滑:
    box(62, 52, 76, 108, accent, 10) +
    box(62, 80, 76, 44, '#fff', 0) +
    box(76, 36, 26, 18, dark, 4) +
    disc(100, 102, 12, signal),
  密封件: ring(58, 16, dark) + ring(40, 8, steel),
  刀具与磨料: ring(50, 40, light) + ring(68, 5, steel) + disc(100, 100, 16, dark),
  起重配件:
    `<path d="M100 34v44a30 30 0 1 1-30 34" fill="none" stroke="${dark}" stroke-width="15" stroke-linecap="round"/>` +
    disc(100, 44, 14, signal),
  /** What has arrived and not been unpacked. */
  包裹:
    box(38, 62, 124, 92, '#c99a63', 4) +
    box(38, 62, 124, 22, '#b5844c', 4) +
    box(90, 62, 20, 92, '#e8d3b2', 0) +
    box(120, 118, 32, 24, '#fff', 2),
}

/** The SVG text of a spare's picture, if there is one for its category. */
export const spareDrawing = (category: string) =>
  spares[category] &&
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 200 200"><rect width="200" height="200" fill="#f4f7fc"/>${spares[category]}</svg>`
