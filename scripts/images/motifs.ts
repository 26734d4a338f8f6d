/*
 * Draws the workshop equipment that pictures can be composed of: two machine tools, a robot and a
 * bearing with its carton. Each is a drawing with its own size and origin, so it can be shown
 * alone or put into another at any width. Within a body, later elements cover earlier ones, so the
 * order runs from the shadow on the floor to the small details in front. Most of the markup is
 * fixed; the bearing's balls are computed, eight at steps of 45 degrees on a radius of 14, the
 * first at 114.0, 88.0 and the second at 109.9, 97.9.
 */
import { type Drawing, gradient } from './drawing'
import { blue, green, orange } from './palette'

/** Enamelled steel in three depths, and the dark glass of screens and windows. */
const steel = gradient('#f6f9ff', '#d5e1ff')
/**
 * A plain colour, unlike the steel and the glass, which are gradients. It can therefore be used
 * for strokes and fills alike, and where another colour is mixed from it; a gradient's `url(#…)`
 * would only do as a paint.
 */
export const shade = '#b9ccff'
/**
 * The value is a reference such as `url(#diagonal-2c53cf-5d88ff)`, not a colour. It shows only in
 * a document made by `toSvg`, which adds the definition it points to. The gradient spans the shape
 * it fills, so a small window gets the whole run from dark to light, just as a large one does.
 */
const glass = gradient('#2c53cf', '#5d88ff', 'diagonal')

/**
 * The shadow a thing casts on the floor, centred on x and y. It is eleven times as wide as high:
 * under the machining centre a radius of 78 gives a half height of about 7.1, so from y 119 it
 * reaches down to about 126, just inside the 128 of the drawing. A larger radius or a lower centre
 * can be cut off at the edge. It has to come first in a body, or it would tint the feet that stand
 * on it.
 */
export const ground = (x: number, y: number, radius: number) =>
  `<ellipse cx="${x}" cy="${y}" rx="${radius}" ry="${radius / 11}" fill="${blue}" opacity=".12"/>`

/** A machining centre, the device that stands for all devices. */
export const machine: Drawing = {
  width: 160,
  height: 128,
  body: `${ground(80, 119, 78)}
    <path d="M126 20V8" stroke="${shade}" stroke-width="3"/><rect x="121.5" y="1" width="9" height="11" rx="3" fill="${green}"/>
    <rect x="18" y="104" width="22" height="13" rx="3" fill="${shade}"/><rect x="120" y="104" width="22" height="13" rx="3" fill="${shade}"/>
    <rect x="8" y="16" width="144" height="94" rx="13" fill="${steel}"/>
    <path d="M8 29a13 13 0 0 1 13-13h118a13 13 0 0 1 13 13v3H8Z" fill="${shade}"/>
    <path d="M8 94h144v3a13 13 0 0 1-13 13H21A13 13 0 0 1 8 97Z" fill="#cbd9ff"/>
    <rect x="19" y="41" width="80" height="45" rx="7" fill="${glass}"/>
    <path d="M52 41h16v12l-4 4v5h-8v-5l-4-4Z" fill="#e9f0ff"/><path d="M60 62v8" stroke="#e9f0ff" stroke-width="3"/>
    <rect x="46" y="71" width="28" height="8" rx="2" fill="${orange}"/><rect x="33" y="79" width="54" height="7" fill="#9db8ff"/>
    <path d="m25 70 20-29h7L25 79Z" fill="#fff" opacity=".16"/>
    <rect x="110" y="41" width="31" height="45" rx="6" fill="#cbd9ff"/><rect x="114.5" y="46" width="22" height="15" rx="3" fill="${blue}"/>
    <path d="m118 56 4-4 3 3 6-5" fill="none" stroke="#fff" stroke-width="1.7" stroke-linecap="round" stroke-linejoin="round"/>
    <circle cx="118.5" cy="69" r="2.6" fill="${green}"/><circle cx="125.5" cy="69" r="2.6" fill="#fff"/><circle cx="132.5" cy="69" r="2.6" fill="${orange}"/>
    <path d="M117 78.5h17" stroke="#fff" stroke-width="2.6" stroke-linecap="round"/>`,
}

/** A lathe with a turned part between chuck and tailstock. */
export const lathe: Drawing = {
  width: 176,
  height: 128,
  body: `${ground(88, 119, 84)}
    <rect x="16" y="86" width="40" height="31" rx="5" fill="${shade}"/><rect x="122" y="86" width="38" height="31" rx="5" fill="${shade}"/>
    <rect x="6" y="76" width="164" height="18" rx="6" fill="${steel}"/><path d="M6 88h164a6 6 0 0 1-6 6H12a6 6 0 0 1-6-6Z" fill="#cbd9ff"/>
    <rect x="8" y="20" width="54" height="60" rx="10" fill="${steel}"/><path d="M8 30a10 10 0 0 1 10-10h34a10 10 0 0 1 10 10v3H8Z" fill="${shade}"/>
    <rect x="16" y="41" width="27" height="18" rx="4" fill="${blue}"/><path d="m20 53 5-5 4 3 8-6" fill="none" stroke="#fff" stroke-width="1.8" stroke-linecap="round" stroke-linejoin="round"/>
    <circle cx="20" cy="68" r="3" fill="${green}"/><circle cx="29" cy="68" r="3" fill="${orange}"/>
    <rect x="62" y="33" width="13" height="34" rx="4" fill="#6f95ff"/><path d="M62 44h13M62 56h13" stroke="#fff" stroke-width="1.5" opacity=".6"/>
    <path d="M75 42h22v4h20v3h12v4h-12v3H97v4H75Z" fill="${gradient('#ffb27d', orange)}"/>
    <path d="M129 44h8v14h-8l-5-7Z" fill="#6f95ff"/><rect x="137" y="36" width="27" height="42" rx="8" fill="${steel}"/><path d="M164 52h7" stroke="${shade}" stroke-width="4" stroke-linecap="round"/>
    <rect x="88" y="68" width="30" height="10" rx="3" fill="#6f95ff"/><path d="m100 68 3-9 4 9Z" fill="#2c53cf"/>`,
}

/** An industrial robot at work. */
export const robot: Drawing = {
  width: 140,
  height: 128,
  body: `${ground(62, 119, 58)}
    <path d="M30 118h56l-6-18H36Z" fill="${shade}"/><rect x="38" y="84" width="40" height="20" rx="8" fill="${steel}"/>
    <path d="M58 84 44 46" stroke="#dce6ff" stroke-width="20" stroke-linecap="round"/><path d="M52 78 41 48" stroke="#f6f9ff" stroke-width="6" stroke-linecap="round"/>
    <path d="m44 44 52-20" stroke="#dce6ff" stroke-width="15" stroke-linecap="round"/><path d="m46 39 46-17.6" stroke="#f6f9ff" stroke-width="4.5" stroke-linecap="round"/>
    <circle cx="58" cy="86" r="13" fill="${blue}"/><circle cx="58" cy="86" r="5" fill="#fff"/>
    <circle cx="44" cy="45" r="14" fill="${blue}"/><circle cx="44" cy="45" r="5.5" fill="#fff"/>
    <circle cx="98" cy="24" r="10.5" fill="${orange}"/><circle cx="98" cy="24" r="4" fill="#fff"/>
    <path d="M102 33v13" stroke="#6f95ff" stroke-width="7"/><path d="M92 61V52a5 5 0 0 1 5-5h10a5 5 0 0 1 5 5v9" fill="none" stroke="#2c53cf" stroke-width="4.5" stroke-linecap="round"/>
    <rect x="93" y="62" width="18" height="15" rx="3" fill="${gradient('#ffb27d', orange)}"/>`,
}

/** A spare part: a ball bearing beside its carton. */
export const spareParts: Drawing = {
  width: 140,
  height: 128,
  body: `${ground(70, 113, 60)}
    <path d="m22 48 42-16 42 16v48l-42 16-42-16Z" fill="#cbd9ff"/><path d="m22 48 42 16v48L22 96Z" fill="${gradient('#ffffff', '#dce6ff')}"/>
    <path d="m22 48 42-16 42 16-42 16Z" fill="#e9f0ff"/><path d="m41 41 42 16v12l-9 3V60L32 44Z" fill="${orange}" opacity=".85"/>
    <circle cx="100" cy="88" r="25" fill="${blue}"/><circle cx="100" cy="88" r="18.5" fill="#dce6ff"/><circle cx="100" cy="88" r="9.5" fill="#6f95ff"/><circle cx="100" cy="88" r="5.5" fill="#fff"/>
    ${Array.from({ length: 8 }, (_, i) => {
      const angle = (i * Math.PI) / 4
      return `<circle cx="${(100 + 14 * Math.cos(angle)).toFixed(1)}" cy="${(88 + 14 * Math.sin(angle)).toFixed(1)}" r="3.4" fill="#2c53cf"/>`
    }).join('')}`,
}
