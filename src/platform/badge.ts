import type { BadgePlugin } from '@capawesome/capacitor-badge'
import { findPlugin } from './findPlugin'

const icon = findPlugin<BadgePlugin>('Badge')

async function setPhoneBadge(count: number) {
  // An iPhone that hasn't asked about notifications yet would ask about the number alone, and never about the rest.
  if ((await icon!.checkPermissions()).display === 'granted') await icon!.set({ count })
}

/** Shows a number on the app's icon where the phone or browser can; 0 removes it. */
export function setAppBadge(count: number) {
  const showing = icon ? setPhoneBadge(count) : navigator.setAppBadge?.(count)
  // Only installed web apps may set a badge; elsewhere the call is refused, which nobody needs to know.
  showing?.catch(() => {})
}
