import { Clipboard } from '@capacitor/clipboard'

/** Rejects where the phone keeps its clipboard to itself. */
export const writeClipboard = (text: string) => Clipboard.write({ string: text })
