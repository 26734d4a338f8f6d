/**
 * Ends the word that the keyboard still holds open, and lets the field take its text for complete. Safari leaves no field
 * for a button.
 */
export const leaveField = () => (document.activeElement as HTMLElement | null)?.blur()
