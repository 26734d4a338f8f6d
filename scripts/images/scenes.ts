import { type Drawing, gradient, place, text } from './drawing'
import { ground, machine, shade } from './motifs'
import { amber, blue, green, mix, orange, red, teal, tint, violet, white } from './palette'
import { glyph } from './shapes'

/** The quiet ground of an empty page, with a few sparks. */
const emptiness = `<circle cx="80" cy="58" r="52" fill="#eaf0ff"/>${ground(80, 117, 58)}
    <path d="M25 27q1 6 7 7-6 1-7 7-1-6-7-7 6-1 7-7ZM139 21q.8 4.2 5 5-4.2.8-5 5-.8-4.2-5-5 4.2-.8 5-5ZM134 45q.5 3 3.5 3.5-3 .5-3.5 3.5-.5-3-3.5-3.5 3-.5 3.5-3.5Z" fill="${shade}"/>`

/** Nothing here yet: an open tray below a blank sheet. */
export const nothing: Drawing = {
  width: 160,
  height: 128,
  body: `${emptiness}
    <rect x="50" y="18" width="60" height="70" rx="9" fill="#fff" filter="url(#shadow)"/><path d="M63 38h34M63 53h20M63 68h34" stroke="#dce6ff" stroke-width="4" stroke-linecap="round"/>
    <path d="M28 66h24l8 13h40l8-13h24l-7 39a8 8 0 0 1-8 7H43a8 8 0 0 1-8-7Z" fill="${gradient('#c3d3ff', '#8fb0ff')}"/>
    <path d="M28 66h24l8 13h40l8-13h24l-1 6h-20l-8 13H58l-8-13H29Z" fill="#fff" opacity=".45"/>`,
}

/** The connection is lost. */
export const offline: Drawing = {
  width: 160,
  height: 128,
  body: `${emptiness}
    <path d="M50 100a24 24 0 0 1-4-47.7A35 35 0 0 1 113 46a27.5 27.5 0 0 1 0 54Z" fill="${gradient('#ffffff', '#cfdcff')}" filter="url(#shadow)"/>
    ${place(glyph('wi-fi-off', blue, 46), 57, 48)}`,
}

/** A picture that holds a place: a motif on quiet ground. */
export const placeholder = (motif: Drawing, width: number, height: number, share = 0.76): Drawing => {
  const asWide = Math.min(width * share, (height * share * 1.15 * motif.width) / motif.height)
  const asHigh = (asWide * motif.height) / motif.width
  return {
    width,
    height,
    body: `<rect width="${width}" height="${height}" fill="${gradient('#f1f5ff', '#e0e9ff')}"/>${place(motif, (width - asWide) / 2, (height - asHigh) / 2, asWide)}`,
  }
}

/** What a photo for a repair request should show: a part of a device, ringed, or the whole of it. */
export const example = (caption: string, motif: Drawing, ring?: { x: number; y: number; radius: number }) => {
  const { body } = placeholder(motif, 162, 108, ring ? 1.25 : 0.6)
  const circle =
    ring &&
    `<circle cx="${ring.x}" cy="${ring.y}" r="${ring.radius}" fill="none" stroke="${red}" stroke-width="3.5"/>`
  return {
    width: 162,
    height: 108,
    body: `${body}${circle ?? ''}<rect y="84" width="162" height="24" fill="#182338" opacity=".62"/>${text(caption, 81, 101, { size: 13, anchor: 'middle' })}`,
  }
}

/** Large faint rings, the app's pattern on coloured ground. */
const rings = (x: number, y: number, radius: number, opacity = 0.07) =>
  [1, 0.7, 0.42]
    .map(share => `<circle cx="${x}" cy="${y}" r="${radius * share}" fill="#fff" opacity="${opacity}"/>`)
    .join('')

/** A small white card with an icon, floating beside a scene's subject. */
const chip = (name: string, color: string, x: number, y: number) =>
  `<rect x="${x}" y="${y}" width="38" height="38" rx="11" fill="#fff" filter="url(#shadow)"/>${place(glyph(name, color, 24), x + 7, y + 7)}`

/** A slide of a carousel. */
export const banner = (
  title: string,
  subtitle: string,
  { motif = machine, height = 132, color = blue } = {},
): Drawing => {
  const asWide = (height * 0.8 * motif.width) / motif.height
  return {
    width: 351,
    height,
    body: `<rect width="351" height="${height}" fill="${gradient(mix(color, '#182338', 0.08), mix(color, white, 0.3), 'diagonal')}"/>
      ${rings(290, height * 0.45, height * 0.85)}${place(motif, 335 - asWide, height * 0.13, asWide)}
      ${text(title, 22, height * 0.47, { size: 21, bold: true })}${text(subtitle, 22, height * 0.47 + 25, { size: 12.5, color: '#e8efff' })}`,
  }
}

/** The blue ground behind the title and the first card of a page, deep enough for small white words in daylight. */
export const header = (height: number): Drawing => ({
  width: 375,
  height,
  body: `<rect width="375" height="${height}" fill="${gradient('#2a5be6', '#2450cf')}"/>${rings(330, height * 0.35, height * 0.8, 0.04)}${rings(20, height * 1.05, height * 0.5, 0.04)}`,
})

/** An entry with its words on it: a kind of machine to be repaired. */
export const entry = (
  title: string,
  subtitle: string,
  motif: Drawing,
  height: number,
  color: string,
): Drawing => {
  const tall = height > 100
  const asWide = tall ? 128 : 74
  const asHigh = (asWide * motif.height) / motif.width
  return {
    width: 171,
    height,
    body: `<rect width="171" height="${height}" rx="12" fill="${gradient(tint(color, 0.08), tint(color, 0.24), 'diagonal')}"/>
      ${place(motif, 171 - asWide - (tall ? 14 : 8), height - asHigh - (tall ? 8 : 6), asWide)}
      ${text(title, 14, 29, { size: 15, color: '#182338', bold: true })}${text(subtitle, 14, 47, { size: 11, color: '#667085' })}`,
  }
}

/** The ground of a figure, with its subject faintly in the corner. */
export const figureGround = (name: string, color: string): Drawing => ({
  width: 111,
  height: 72,
  body: `<rect width="111" height="72" rx="12" fill="${gradient(tint(color, 0.08), tint(color, 0.2), 'diagonal')}"/><g opacity=".3">${place(glyph(name, color, 46), 69, 31)}</g>`,
})

/** The ground of the sign-in pages, fading into the white form below. */
export const morning = (height: number): Drawing => ({
  width: 375,
  height,
  body: `<rect width="375" height="${height}" fill="${gradient('#d9e5ff', '#ffffff')}"/>${rings(320, height * 0.3, 190, 0.28)}`,
})

/** What the platform is about: a device and the services around it. */
export const welcome: Drawing = {
  width: 375,
  height: 190,
  body: `<rect width="375" height="190" fill="${gradient('#e3ecff', '#f5f8ff')}"/>${rings(188, 100, 170, 0.35)}
    ${place(machine, 104, 32, 168)}${chip('clipboard-check', blue, 44, 36)}${chip('wrench', orange, 66, 106)}${chip('chat-round-dots', violet, 290, 44)}${chip('shield-check', green, 276, 112)}`,
}

/** Head of the cost estimate: a device being reckoned up. */
export const estimate: Drawing = {
  width: 375,
  height: 184,
  body: `${header(184).body}${place(machine, 112, 30, 150)}${chip('calculator', blue, 52, 46)}${chip('calendar', teal, 72, 112)}${chip('banknote', amber, 284, 62)}`,
}

/** One moment of the reckoning: the services circle the device while a bar fills. */
const reckoning = (moment: number): Drawing => {
  const orbit = ['calculator', 'calendar', 'banknote', 'wrench'].map((name, i) => {
    const angle = (moment + i / 4) * 2 * Math.PI
    const color = [blue, teal, amber, orange][i]
    return {
      depth: Math.sin(angle),
      body: chip(name, color, 168 + 128 * Math.cos(angle), 106 + 46 * Math.sin(angle)),
    }
  })
  const layer = (front: boolean) =>
    orbit
      .filter(({ depth }) => depth > 0 === front)
      .map(({ body }) => body)
      .join('')
  return {
    width: 375,
    height: 300,
    body: `<rect width="375" height="300" fill="#fff"/><ellipse cx="187" cy="125" rx="128" ry="46" fill="none" stroke="#cfdcff" stroke-width="1.5" stroke-dasharray="4 6"/>
      ${layer(false)}${place(machine, 114, 58, 146)}${layer(true)}
      <rect x="107" y="252" width="160" height="6" rx="3" fill="#e3ecff"/><rect x="107" y="252" width="${16 + 144 * moment}" height="6" rx="3" fill="${blue}"/>`,
  }
}

export const reckoningFrames = Array.from({ length: 24 }, (_, i) => reckoning(i / 24))

/** The poster of an invitation; the app writes title and QR code onto its white card. */
export const poster: Drawing = {
  width: 300,
  height: 411,
  body: `<rect width="300" height="411" fill="${gradient(blue, '#7ea0ff')}"/>${rings(262, 40, 130)}${rings(10, 380, 90)}
    ${place(machine, 164, 30, 112)}
    <rect x="16" y="122" width="268" height="273" rx="16" fill="#fff"/>
    ${text('Tamsel', 22, 62, { size: 27, bold: true })}${text('设备维保服务平台', 22, 84, { size: 12.5, color: '#e8efff' })}`,
}

/** The cover of a video before its first picture is known. */
export const videoCover: Drawing = {
  width: 110,
  height: 110,
  body: `<rect width="110" height="110" fill="${gradient('#3d4a66', '#1f2a40', 'diagonal')}"/>${rings(92, 16, 60)}`,
}

/** The ground of a band of tags. */
export const panel: Drawing = {
  width: 351,
  height: 110,
  body: `<rect width="351" height="110" rx="14" fill="${gradient('#eaf0ff', '#f7f9ff')}"/>${rings(320, 12, 70, 0.4)}`,
}
