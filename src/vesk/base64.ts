export const bytesToBase64 = (bytes: Iterable<number>) =>
  btoa(Array.from(bytes, byte => String.fromCharCode(byte)).join(''))

/** Standard base64 of a text's UTF-8 bytes, the form in which contents travel. */
export const utf8_to_b64 = (text: string) => bytesToBase64(new TextEncoder().encode(text))

/** Throws when the bytes are no UTF-8: half a text is not what somebody wrote. */
export function b64_to_utf8(base64: string) {
  const bytes = Uint8Array.from(atob(base64), character => character.charCodeAt(0))
  return new TextDecoder('utf-8', { fatal: true, ignoreBOM: true }).decode(bytes)
}

/** Base64 as it may stand in an address. */
export const escape = (base64: string) => base64.replaceAll('+', '-').replaceAll('/', '_').replaceAll('=', '')

export const unescape = (base64: string) =>
  base64
    .padEnd(Math.ceil(base64.length / 4) * 4, '=')
    .replaceAll('-', '+')
    .replaceAll('_', '/')
