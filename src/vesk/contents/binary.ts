import { b64_to_utf8, utf8_to_b64 } from '../base64'
import { parseLongs, stringifyLongs } from '../long'

/** A record as `binaryContent`. The named members are 64-bit integers, and stand there without quotes. */
export const toBinary = (record: object, ...longs: string[]) => utf8_to_b64(stringifyLongs(record, ...longs))

/**
 * The record in a `binaryContent`; the named members become `bigint`. Some peers leave bytes behind its last brace.
 * Throws where there is none.
 */
export function fromBinary<T>(binaryContent = '', ...longs: string[]) {
  const text = b64_to_utf8(binaryContent)
  return parseLongs(text.slice(0, text.lastIndexOf('}') + 1), ...longs) as T
}
