import { type Drawing, gradient, place, text } from './drawing'
import { blue, mix, orange, tint, white } from './palette'
import { glyph } from './shapes'

/** The heading of a section, between two fading strokes. */
export const heading = (words: string): Drawing => ({
  width: 150,
  height: 24,
  body: `<path d="M0 11.5h32v1.5H0Z" fill="${gradient('#3a6efc00', blue, 'across')}"/><path d="M118 11.5h32v1.5h-32Z" fill="${gradient(blue, '#3a6efc00', 'across')}"/>
    <path d="m35 8.2 4 4-4 4-4-4ZM115 8.2l4 4-4 4-4-4Z" fill="${blue}"/>${text(words, 75, 17.6, { size: 15, color: '#182338', bold: true, anchor: 'middle' })}`,
})

/** A rule that ends a receipt. */
export const rule: Drawing = {
  width: 311,
  height: 12,
  body: `<path d="M0 5.5h140v1H0Z" fill="${gradient('#3a6efc00', '#9db8ff', 'across')}"/><path d="M171 5.5h140v1H171Z" fill="${gradient('#9db8ff', '#3a6efc00', 'across')}"/><path d="m155.5 1 5 5-5 5-5-5Z" fill="#9db8ff"/>`,
}

/** The striped edge of an airmail letter, below an address. */
export const airmail: Drawing = {
  width: 351,
  height: 3,
  body: Array.from(
    { length: 14 },
    (_, i) => `<path d="M${i * 26} 0h15l-3 3h-15Z" fill="${i % 2 ? orange : blue}"/>`,
  ).join(''),
}

/** A voice message: sound leaving a speaker, wave by wave while it plays. */
export const voice = (waves = 3): Drawing => ({
  width: 24,
  height: 24,
  body: `<circle cx="6.5" cy="12" r="2" fill="${blue}"/>${[
    'M10.5 8a5.6 5.6 0 0 1 0 8',
    'M14 5a10 10 0 0 1 0 14',
    'M17.5 2.5a14 14 0 0 1 0 19',
  ]
    .map(
      (path, i) =>
        `<path d="${path}" fill="none" stroke="${blue}" stroke-width="2.2" stroke-linecap="round" opacity="${i < waves ? 1 : 0.2}"/>`,
    )
    .join('')}`,
})

/** A person in working clothes; without a helmet, any user. */
export const avatar = (color: string, helmet = true): Drawing => ({
  width: 60,
  height: 60,
  body: `<clipPath id="round"><circle cx="30" cy="30" r="30"/></clipPath><g clip-path="url(#round)"><rect width="60" height="60" fill="${tint(color, 0.18)}"/>
    <path d="M9 62c0-13 8-20 21-20s21 7 21 20Z" fill="${color}"/><path d="M24 42h12l-6 9Z" fill="#fff"/>
    <path d="M25 34h10v9a5 5 0 0 1-10 0Z" fill="#f3c6a5"/><circle cx="30" cy="27" r="10.5" fill="#ffdcc2"/>
    ${helmet ? `<path d="M18.5 24a11.5 11.5 0 0 1 23 0Z" fill="${orange}"/><path d="M27.5 12.5h5V24h-5Z" fill="#ffb27d"/><rect x="16" y="22.5" width="28" height="3.6" rx="1.8" fill="${mix(orange, '#182338', 0.1)}"/>` : `<path d="M19 28c-1.5-9 3-14.5 11-14.5S42.5 19 41 28c-1.5-5-4-7-11-7s-9.5 2-11 7Z" fill="#33415c"/>`}</g>`,
})

/** The product's mark: a T that is a spanner holding a nut. */
const sign = (nut: string) => `<g stroke-linejoin="round">
  <path d="M24 27h12.5v7.7L50 42.5l13.5-7.8V27H76v13a12 12 0 0 1-12 12h-7v22a7 7 0 0 1-14 0V52h-7a12 12 0 0 1-12-12Z" fill="#fff" stroke="#fff" stroke-width="5"/>
  <path d="m50 18.5 6.9 4v8l-6.9 4-6.9-4v-8Z" fill="${nut}" stroke="${nut}" stroke-width="3"/></g>`

export const logo = (size: number, { color = blue, nut = '#ffb066', radius = 23 } = {}): Drawing => ({
  width: size,
  height: size,
  body: `<svg width="${size}" height="${size}" viewBox="0 0 100 100"><rect width="100" height="100" rx="${radius}" fill="${gradient(mix(color, white, 0.22), color, 'diagonal')}"/>${sign(nut)}</svg>`,
})

/** A medal with the place it stands for. */
export const medal = (rank: number, color: string): Drawing => ({
  width: 24,
  height: 24,
  body: `<path d="M7 1.5h4l2.5 6h-4ZM17 1.5h-4l-2.5 6h4Z" fill="${blue}"/><circle cx="12" cy="14.5" r="8" fill="${gradient(mix(color, white, 0.35), color, 'diagonal')}"/><circle cx="12" cy="14.5" r="6" fill="none" stroke="#fff" stroke-opacity=".55"/>
    ${text(String(rank), 12, 18, { size: 9.5, bold: true, anchor: 'middle' })}`,
})

/** An empty place among people. */
export const addPerson: Drawing = {
  width: 48,
  height: 48,
  body: `<rect x="1" y="1" width="46" height="46" rx="14" fill="#f5f8ff" stroke="#9db8ff" stroke-width="1.5" stroke-dasharray="4 3.5"/><path d="M24 16v16M16 24h16" stroke="${blue}" stroke-width="2.5" stroke-linecap="round"/>`,
}

/** Thin circles, as water makes them. */
export const ripples: Drawing = {
  width: 160,
  height: 160,
  body: [78, 58, 38, 18]
    .map(
      radius =>
        `<circle cx="80" cy="80" r="${radius}" fill="none" stroke="${blue}" stroke-opacity=".18" stroke-width="1.5"/>`,
    )
    .join(''),
}

/** Joins two steps. */
export const dots = (color: string): Drawing => ({
  width: 4,
  height: 32,
  body: `<path d="M2 2v28" stroke="${color}" stroke-width="2.5" stroke-linecap="round" stroke-dasharray=".01 7"/>`,
})

/** The tip of a bubble. */
export const pointer: Drawing = {
  width: 16,
  height: 8,
  body: `<path d="M0 8 6.6 1.2a2 2 0 0 1 2.8 0L16 8Z" fill="#fff"/>`,
}

/** A place on the map. */
export const pin = (name: string, color: string): Drawing => ({
  width: 30,
  height: 40,
  body: `<ellipse cx="15" cy="37.5" rx="6" ry="1.8" fill="#182338" opacity=".2"/><path d="M15 37C9 30 2 23.5 2 15a13 13 0 0 1 26 0c0 8.5-7 15-13 22Z" fill="${gradient(mix(color, white, 0.2), color)}"/><circle cx="15" cy="15" r="9.5" fill="#fff"/>${place(glyph(name, color, 14), 8, 8)}`,
})
