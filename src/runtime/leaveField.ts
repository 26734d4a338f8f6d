import { isByFinger } from './keys'

/**
 * Ends the word that the keyboard still holds open, and lets the field take its text for complete. Safari leaves no field
 * for a button. Whoever has pressed that by key stays there: he may have to press it again.
 */
export function leaveField() {
  const here = document.activeElement as HTMLElement | null
  if (isByFinger() || here?.matches('input, textarea')) here?.blur()
}
