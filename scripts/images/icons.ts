/*
 * Supplies the inner markup of icons by name, for use within a drawing of 24 by 24 units. Glyphs
 * drawn here come first, then those of the Solar icon set. The markup is painted in
 * `currentColor`, so whoever embeds it sets `color` on an element around it.
 */
import { icons as solar } from '@iconify-json/solar'

/** Glyphs of this trade that the icon set lacks, in its manner: 24 units, a full and a half-strength layer. */
const own: Record<string, string> = {
  wrench:
    '<g transform="rotate(45 12 12)"><rect x="9.7" y="8" width="4.6" height="15" rx="2.3" fill="currentColor" opacity=".5"/>' +
    '<path d="M9.9 1.3v4.4a2.1 2.1 0 0 0 4.2 0V1.3a5.9 5.9 0 1 1-4.2 0Z" fill="currentColor" stroke="currentColor" stroke-width=".9" stroke-linejoin="round"/></g>',
  machine:
    '<path d="M14 3h4a2.5 2.5 0 0 1 2.5 2.500v12.200H14ZM4.5 14.800h8.300v2.900H4.500Z" fill="currentColor" opacity=".5"/>' +
    '<rect x="2.8" y="2.8" width="13.2" height="6.7" rx="2.2" fill="currentColor"/><rect x="2.5" y="18.6" width="19" height="2.9" rx="1.450" fill="currentColor"/>' +
    '<path d="M6.7 9h4.400v2.100l-1.2 1v1.600a1 1 0 0 1-2 0v-1.600l-1.2-1Z" fill="currentColor"/>',
  stamp:
    '<path d="M12 2a4 4 0 0 0-3.3 6.3c.8 1.2 1 2.6.6 3.9L9 13.3h6l-.3-1.1c-.4-1.3-.2-2.7.6-3.9A4 4 0 0 0 12 2Z" fill="currentColor"/>' +
    '<rect x="3.5" y="12.4" width="17" height="5.6" rx="2.2" fill="currentColor" opacity=".5"/>' +
    '<rect x="5" y="19.8" width="14" height="1.9" rx=".95" fill="currentColor"/>',
  engineer:
    '<path d="M7.6 9.8a4.4 4.4 0 0 0 8.8 0" fill="currentColor" opacity=".5"/>' +
    '<path d="M6.9 7.5a5.1 5.1 0 0 1 10.2 0h.6a.95.95 0 0 1 0 1.9H6.3a.95.95 0 0 1 0-1.9h.6Z" fill="currentColor"/>' +
    '<path d="M4 19.6c0-2.6 3.6-4.4 8-4.4s8 1.8 8 4.4c0 1.3-.9 2.2-2.4 2.2H6.4C4.9 21.8 4 20.9 4 19.6Z" fill="currentColor" opacity=".5"/>' +
    '<path d="m12 21.8-1.5-6.5h3L12 21.8Z" fill="currentColor"/>',
  // Outlined: the set's own has no bristles and passes for a bag.
  broom:
    '<path d="M12 2v6.500M7 13.500v-2a3 3 0 0 1 3-3h4a3 3 0 0 1 3 3v2ZM7 13.500 4.800 21.500h14.400L17 13.500M9.700 17.500v4M14.300 17.500v4" ' +
    'fill="none" stroke="currentColor" stroke-width="1.6" stroke-linecap="round" stroke-linejoin="round"/>',
}

type Style = 'bold-duotone' | 'linear' | 'bold'

/** The inside of a 24 unit drawing that takes its colour from `color`. */
export function iconBody(name: string, style: Style = 'bold-duotone') {
  // The own glyphs exist in one form, so `style` makes no difference to them: `wrench` in `linear`
  // is the same as in `bold-duotone`. A name listed above also hides an icon of that name in the
  // set.
  if (own[name]) return own[name]
  const key = `${name}-${style}`
  // The set keeps each style under a key of its own, such as `name-linear`. Some keys are only
  // aliases, which name the parent that holds the markup; one step to that parent is followed. An
  // alias's own changes, such as a rotation, are not applied.
  const body = (solar.icons[key] ?? solar.icons[solar.aliases?.[key]?.parent ?? ''])?.body
  // Fails while drawing, with the full key in the message, so that a misspelt name cannot leave a
  // gap in a picture.
  if (!body) throw new Error(`The icon set has no ${key}`)
  return body
}
