import { b64_to_utf8, utf8_to_b64 } from '../base64'
import { type Long, longValue, parseLongs, stringifyLongs, stringValue } from '../long'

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

/** A message's uid, the only thing that some contents hold. */
export const uidToBinary = (messageUid: Long) => utf8_to_b64(stringValue(messageUid))

export function uidFromBinary(binaryContent = '') {
  const text = b64_to_utf8(binaryContent)
  if (!text) throw new Error('no message uid')
  return longValue(text)
}
